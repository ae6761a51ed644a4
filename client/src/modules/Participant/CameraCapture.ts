import { openAfterClosing } from '#media-client/devices.ts';
import { isAnyEffectSet } from '#media-client/effectsKit.ts';
import type { LocalTrack } from '#media-client/types.ts';
import { t } from '#locales/i18n.ts';
import { isChromeUserAgent, isHeadlessChrome, isSafari } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { getLocalStorageItem, removeLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { showErrorNotice } from '#ui-kit/toasts.tsx';
import { EffectsSDKLoadState } from '../Effects/EffectsSDKStore.ts';
import { getLargestFrameRate } from '../VideoConfig/encodings.ts';
import type { DeviceOperations } from './DeviceOperations.ts';
import { discardTrack } from './ownTracks.ts';
import type { ParticipantStore } from './ParticipantStore.ts';

/** Local storage: the person was warned in a browser that has no effects. */
const WARNED_KEY = 'zk_no_effects_warned';

/** How the camera is opened, for the others and for the preview: in which size, and with which effects. */
export class CameraCapture {
  /** The person knows that the others will see the room, since what hides it could not be had. */
  isWarned = false;

  constructor(
    private readonly participant: ParticipantStore,
    private readonly operations: DeviceOperations,
  ) {
    participant.client.observer.on('effects-enabled', () => {
      // Whoever was hidden again expects to stay so.
      this.isWarned = false;
      removeLocalStorageItem(WARNED_KEY);
    });
  }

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

  open({ isPreview }: { isPreview: boolean }, isOver: () => boolean): Promise<LocalTrack> {
    const { client, deviceStore, videoConfigStore } = this.participant;
    const constraints = isPreview ? this.cameraPreviewTrackConstrains : this.cameraTrackDefaultConstrains;
    const create = () =>
      client.createCameraVideoTrack({
        video: { ...constraints, deviceId: { exact: deviceStore.currentVideoDeviceId } },
        encoderConfig: videoConfigStore.cameraEncoderConfig,
        stopTrackOnPause: true,
        effects: this.isVisualEffectsAvailable,
        ...(isPreview && { isPreview }),
      });
    return this.openPatiently(create, isOver);
  }

  /** For every way to open a camera: a slow phone may still be closing the one before it. Computers open several. */
  openPatiently<Opened>(open: () => Promise<Opened>, isOver: () => boolean): Promise<Opened> {
    return isMobileDevice ? openAfterClosing(open, isOver) : open();
  }

  /**
   * Puts the saved effects on a picture that nobody sees yet. When they can't be had, the person hears of it before the
   * others see the room. At a second try the kit has been waited for already.
   */
  async enableCameraEffects(track: LocalTrack, isCalledOff: () => boolean, waitsForKit = true) {
    if (!this.isVisualEffectsAvailable) return;
    const { userSettings, rootStore } = this.participant;
    const { effectsSDK } = rootStore.roomStore;
    await userSettings.whenLoaded();
    if (!isAnyEffectSet(userSettings.effects)) return;
    if (waitsForKit && !this.isWarned) await effectsSDK.waitForKit(isCalledOff);
    if (isCalledOff()) return;
    const effects = userSettings.effects!;
    await track.applyEffects(effects);
    // A paused track begins with them when it resumes.
    const hasEffects = track.isPaused ? effectsSDK.isLoaded : track.isEffectsProcessing;
    if (hasEffects || isCalledOff()) return;
    showErrorNotice(t('errors.effectsSdkNotLoaded'), { toastId: 'video-effects-unavailable' });
    if (!hidesRoom(effects) || this.isWarned) return;
    if (effectsSDK.state === EffectsSDKLoadState.Failed) {
      // Such a browser has none in the next call either: people would turn the camera on twice in each.
      if (getLocalStorageItem(WARNED_KEY)) return;
      setLocalStorageItem(WARNED_KEY, true);
    }
    this.stayOff();
  }

  /** Whoever turns the camera on after this knows what the others see. */
  private stayOff() {
    this.isWarned = true;
    this.operations.callOff();
    this.participant.deviceStore.setShouldEnableCameraAfterJoin(false);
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

const hidesRoom = ({ blur, background, backgroundColor }: Record<string, unknown>) =>
  isAnyEffectSet({ blur, background, backgroundColor });

const complaints: Partial<Record<string, string>> = {
  enableVideo: 'Camera: Failed to cleanup unpublished camera track',
  handleCameraTrackEnded: 'Camera: Failed to handleCameraTrackEnded',
};
