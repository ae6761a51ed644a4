import { isAnyEffectSet } from '#media-client/effectsKit.ts';
import type { LocalTrack } from '#media-client/types.ts';
import { isChromeUserAgent, isHeadlessChrome, isSafari } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { getLargestFrameRate } from '../VideoConfig/encodings.ts';
import { discardTrack } from './ownTracks.ts';
import type { ParticipantStore } from './ParticipantStore.ts';

/** How the camera is opened, for the others and for the preview: in which size, and with which effects. */
export class CameraCapture {
  constructor(private readonly participant: ParticipantStore) {}

  get cameraTrackDefaultConstrains(): MediaTrackConstraints {
    return this.constrain(this.participant.videoConfigStore.videoConfig.cameraConfig.options);
  }
  get cameraPreviewTrackConstrains(): MediaTrackConstraints {
    const { cameraPreviewConfig, cameraConfig } = this.participant.videoConfigStore.videoConfig;
    return this.constrain((cameraPreviewConfig ?? cameraConfig).options);
  }
  get isVisualEffectsAvailable() {
    return !isHeadlessChrome() && !isMobileDevice && (isChromeUserAgent() || isSafari());
  }

  open({ isPreview }: { isPreview: boolean }): Promise<LocalTrack> {
    const { client, deviceStore, videoConfigStore } = this.participant;
    const constraints = isPreview ? this.cameraPreviewTrackConstrains : this.cameraTrackDefaultConstrains;
    return client.createCameraVideoTrack({
      video: { ...constraints, deviceId: { exact: deviceStore.currentVideoDeviceId } },
      encoderConfig: videoConfigStore.cameraEncoderConfig,
      stopTrackOnPause: true,
      effects: this.isVisualEffectsAvailable,
      ...(isPreview && { isPreview }),
    });
  }

  /**
   * Puts the saved effects on a picture that nobody sees yet. When they can't be had, the person hears of it before the
   * others see the room. At a second try the kit has been waited for already.
   */
  async enableCameraEffects(track: LocalTrack, hasLeft: () => boolean, waitsForKit = true) {
    if (!this.isVisualEffectsAvailable) return;
    const { userSettings, rootStore } = this.participant;
    await userSettings.whenLoaded();
    if (!isAnyEffectSet(userSettings.effects)) return;
    if (waitsForKit) await rootStore.roomStore.effectsSDK.waitForKit(hasLeft);
    if (!hasLeft()) await track.applyEffects(userSettings.effects!);
  }

  discard(track: LocalTrack, caseName: string) {
    const complaint = complaints[caseName] ?? 'Camera: Failed to delete camera track';
    return discardTrack(this.participant.client, track, complaint, { case: caseName });
  }

  describe() {
    const { client, deviceStore } = this.participant;
    const { availableVideoDevicesLocal, currentVideoDeviceId: deviceId } = deviceStore;
    return {
      devices: availableVideoDevicesLocal.map(({ deviceId: id, label }) => ({ id, label })),
      deviceId,
      peerId: client.id,
    };
  }

  private constrain({ width, height }: { width: number; height: number }): MediaTrackConstraints {
    const frameRate = getLargestFrameRate(this.participant.videoConfigStore.cameraEncoderConfig.encodings);
    return { width: { ideal: width }, height: { ideal: height }, frameRate: { ideal: frameRate } };
  }
}

const complaints: Partial<Record<string, string>> = {
  enableVideo: 'Camera: Failed to cleanup unpublished camera track',
  handleCameraTrackEnded: 'Camera: Failed to handleCameraTrackEnded',
};
