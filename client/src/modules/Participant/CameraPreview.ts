import { action, observableRef } from 'mobx';
import type { LocalTrack, MediaClient } from '#media-client/types.ts';
import { getCaptureErrorText } from '../Devices/captureErrors.ts';
import type { DeviceStore } from '../Devices/DeviceStore.ts';
import { isPermissionError } from '#shared/browserSupport.ts';
import { isChromeUserAgent, isHeadlessChrome, isSafari } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { logger } from '../Telemetry/logger.ts';
import { rum, RumMeasurementId } from '../Telemetry/rum.ts';
import type { UserSettings } from '../User/UserSettings.ts';
import { getLargestFrameRate } from '../VideoConfig/encodings.ts';
import type { VideoConfigStore } from '../VideoConfig/VideoConfigStore.ts';
import { DeviceOperations } from './DeviceOperations.ts';
import { discardTrack } from './ownTracks.ts';
import { ParticipantProfile } from './ParticipantProfile.ts';

/** How the camera is captured, and the preview of it that only the person sees. */
export abstract class CameraPreview extends ParticipantProfile {
  @observableRef accessor cameraPreviewTrack: LocalTrack | undefined;

  abstract readonly client: MediaClient;
  abstract readonly deviceStore: DeviceStore;
  abstract readonly videoConfigStore: VideoConfigStore;
  abstract readonly userSettings: UserSettings;
  protected readonly cameraOperations = new DeviceOperations();

  /** Something is being done with the camera or its preview. */
  get isEnableVideoLock() {
    return this.cameraOperations.isBusy;
  }
  get cameraTrackDefaultConstrains(): MediaTrackConstraints {
    return this.constrainCapture(this.videoConfigStore.videoConfig.cameraConfig.options);
  }
  get cameraPreviewTrackConstrains(): MediaTrackConstraints {
    const { cameraPreviewConfig, cameraConfig } = this.videoConfigStore.videoConfig;
    return this.constrainCapture((cameraPreviewConfig ?? cameraConfig).options);
  }
  get isVisualEffectsAvailable() {
    return !isHeadlessChrome() && !isMobileDevice && (isChromeUserAgent() || isSafari());
  }
  get isVisualEffectsEnabled() {
    return this.isVisualEffectsAvailable;
  }

  createCameraPreviewTrack(): Promise<LocalTrack | null> {
    return this.cameraOperations.run(async () => {
      if (this.cameraPreviewTrack) return this.cameraPreviewTrack;
      const { deviceStore, userSettings } = this;
      const context = { ...this.describeCamera(), case: 'createCameraPreviewTrack' };
      if (!deviceStore.canAccessVideoDevice) {
        const error = 'No access to video devices';
        logger.warn('Failed to create camera preview track', { ...context, error });
        return null;
      }
      let track: LocalTrack | undefined;
      try {
        track = await this.captureCamera(this.cameraPreviewTrackConstrains, true);
        if (userSettings.hasEffects) await track.applyEffects(userSettings.effects!);
        this.setCameraPreviewTrack(track);
        deviceStore.resetCameraError();
        if (rum.isActive(RumMeasurementId.EffectsPanelOpen)) rum.stopMeasurement(RumMeasurementId.EffectsPanelOpen);
        return track;
      } catch (error) {
        if (track) await this.discardCamera(track, 'createCameraPreviewTrack');
        const message = getCaptureErrorText(error);
        if (isPermissionError(message)) {
          logger.warn('Camera: Access denied while creating camera preview track', { ...context, error });
        } else logger.error('Camera: Failed to create camera preview track', { ...context, error });
        deviceStore.setCameraError(message);
        if (rum.isActive(RumMeasurementId.EffectsPanelOpen)) rum.cancelMeasurement(RumMeasurementId.EffectsPanelOpen);
        return null;
      }
    });
  }

  async toggleCameraPreview() {
    if (this.cameraPreviewTrack) await this.deleteCameraPreviewTrack();
    else await this.deviceStore.createCameraPreview();
  }

  deleteCameraPreviewTrack(): Promise<void> {
    return this.cameraOperations.run(async () => {
      const track = this.cameraPreviewTrack;
      if (!track) return;
      this.setCameraPreviewTrack(undefined);
      await this.discardCamera(track, 'deleteCameraPreviewTrack');
    });
  }

  @action setCameraPreviewTrack(track: LocalTrack | undefined) {
    this.cameraPreviewTrack = track;
  }

  protected captureCamera(constraints: MediaTrackConstraints, isPreview: boolean) {
    return this.client.createCameraVideoTrack({
      video: { ...constraints, deviceId: { exact: this.deviceStore.currentVideoDeviceId } },
      encoderConfig: this.videoConfigStore.cameraEncoderConfig,
      stopTrackOnPause: true,
      effects: this.isVisualEffectsEnabled,
      ...(isPreview && { isPreview }),
    });
  }

  protected discardCamera(track: LocalTrack, caseName: string) {
    const complaint = complaints[caseName] ?? 'Camera: Failed to delete camera track';
    return discardTrack(this.client, track, complaint, { case: caseName });
  }

  private constrainCapture({ width, height }: { width: number; height: number }): MediaTrackConstraints {
    const frameRate = getLargestFrameRate(this.videoConfigStore.cameraEncoderConfig.encodings);
    return { width: { ideal: width }, height: { ideal: height }, frameRate: { ideal: frameRate } };
  }

  private describeCamera() {
    const devices = this.deviceStore.availableVideoDevicesLocal.map(({ deviceId, label }) => ({ id: deviceId, label }));
    return { devices, deviceId: this.deviceStore.currentVideoDeviceId, peerId: this.client.id };
  }
}

const complaints: Partial<Record<string, string>> = {
  enableVideo: 'Camera: Failed to cleanup unpublished camera track',
  handleCameraTrackEnded: 'Camera: Failed to handleCameraTrackEnded',
};
