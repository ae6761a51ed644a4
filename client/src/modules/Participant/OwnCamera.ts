import { action, observable, observableRef, runInAction } from 'mobx';
import { openDevices } from '#media-client/devices.ts';
import type { LocalTrack, MediaClientError, PublishOptions } from '#media-client/types.ts';
import { getErrorText, isVideoFrameGcError } from '../Api/apiErrors.ts';
import { getCaptureErrorText, logCaptureFailure } from '../Devices/captureErrors.ts';
import { findCameraFacing } from '../Devices/facingCameras.ts';
import { t } from '#locales/i18n.ts';
import { TrackLabel, TrackToggleSource } from '#shared/media.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { setLocalStorageItem } from '#shared/storage.ts';
import { throttle } from '#shared/timing.ts';
import { showErrorNotice } from '#ui-kit/toasts.tsx';
import { logger } from '../Telemetry/logger.ts';
import { DeviceChangeReason, rum, RumMeasurementId, RumReason } from '../Telemetry/rum.ts';
import { CameraCapture } from './CameraCapture.ts';
import { CameraPreview } from './CameraPreview.ts';
import { DeviceOperations } from './DeviceOperations.ts';
import { checkExpectedTrackState, setContentHint, watchForEnd } from './ownTracks.ts';
import type { ParticipantStore } from './ParticipantStore.ts';

/**
 * The own camera. Turned off, it stays published but its capture ends, so that its light goes off; turned on again, it is
 * the same publication.
 */
export class OwnCamera {
  @observable accessor isVideoDisabled = true;
  /** Set once it is published. */
  @observableRef accessor cameraTrack: LocalTrack | undefined;
  readonly preview: CameraPreview;
  /** Something is being done with the camera or its preview while they are busy. */
  readonly operations: DeviceOperations;
  private readonly capture: CameraCapture;

  constructor(private readonly participant: ParticipantStore) {
    this.operations = new DeviceOperations({
      isOn: () => !this.isVideoDisabled,
      remember: (isOn) => participant.deviceStore.setShouldEnableCameraAfterJoin(isOn),
    });
    this.capture = new CameraCapture(participant, this.operations);
    this.preview = new CameraPreview(participant, this.capture, this.operations);
  }

  /** Of quick clicks the first and the last count. The callback hears whether its click did what it should. */
  readonly toggleCamera = throttle(async (callback?: (isDone: boolean) => void) => {
    const isDone = await this.toggleCameraWithoutThrottle();
    callback?.(isDone);
  }, 500);

  /** Whether the camera was turned on by this. */
  async enableVideo(source: TrackToggleSource): Promise<boolean> {
    if (!this.peer?.hasCameraPermission) return false;
    const isWish = source !== TrackToggleSource.JoinAuto;
    return this.operations.switch(true, isWish, (isCalledOff) => this.turnCameraOn(isWish, isCalledOff));
  }

  /**
   * With the camera on that side of the phone, chosen before anybody sees what another one looks at. Where none is found,
   * the one that was chosen goes on.
   */
  async enableVideoFacing(facingMode: string): Promise<boolean> {
    if (!this.peer?.hasCameraPermission) return false;
    let isOver = () => false;
    try {
      const deviceId = await this.operations.run((isCalledOff) => {
        const { cameraTrack } = this;
        isOver = () => isCalledOff() || this.cameraTrack !== cameraTrack;
        const open: typeof openDevices = (wanted) => this.capture.openPatiently(() => openDevices(wanted), isOver);
        return findCameraFacing(this.deviceStore, facingMode, open);
      });
      // The search takes a while: the call may have been left, or a moderator may have turned the camera off.
      if (isOver()) return false;
      if (deviceId) await this.deviceStore.setCurrentVideoDevice(deviceId);
    } catch (error) {
      // One press asks the person once.
      this.takeFailure(error);
      return false;
    }
    return this.enableVideo(TrackToggleSource.Button);
  }

  /** Waits for whatever is being done with the camera; afterwards the camera is off, also when false is answered. */
  disableVideo(): Promise<boolean> {
    return this.operations.switch(false, true, () => this.turnCameraOff());
  }

  /** False when it failed and the person has yet to hear why. */
  async toggleCameraWithoutThrottle(): Promise<boolean> {
    const isOn = this.operations.willBeOn;
    if (isOn) {
      logger.info('Toggle video in room', { on: isOn });
      return this.disableVideo();
    }
    if (this.participant.wasJustTurnedOff(TrackLabel.Camera)) return true;
    if (!this.peer?.hasCameraPermission) return false;
    if (!this.deviceStore.canAccessVideoDevice) {
      const message = 'Skip toggling video because has no access to video devices';
      logger.info(message, { participantId: this.participant.id });
      return false;
    }
    logger.info('Toggle video in room', { on: isOn });
    const { availableVideoDevicesLocal, currentVideoDeviceId } = this.deviceStore;
    const camera = availableVideoDevicesLocal.find(({ deviceId }) => deviceId === currentVideoDeviceId);
    rum.startMeasurement(RumMeasurementId.CameraEnable, {
      clientUniqueId: this.participant.clientUniqueId,
      deviceLabel: camera?.label ?? 'unknown',
    });
    const wasWarned = this.capture.isWarned;
    return (await this.enableVideo(TrackToggleSource.Button)) || (!wasWarned && this.capture.isWarned);
  }

  async disableCameraWithLock(): Promise<boolean> {
    // A camera that is being published anew only looks off.
    return this.isVideoDisabled && !this.operations.isBusy ? true : this.disableVideo();
  }

  /** For a camera that may not be used any more. */
  deleteCameraTrack(): Promise<void> {
    return this.operations.run(() => this.dropCamera('deleteCameraTrack'));
  }

  /** The next time the camera goes on it is captured and published anew. */
  unPublishCameraTrack(): Promise<void> {
    return this.operations.run(() => this.unpublishCamera());
  }

  /** Captures and publishes the camera anew, as the video configuration is now. A camera that is off stays off. */
  republishCameraTrack(): Promise<void> {
    return this.operations.run(async (isCalledOff) => {
      const wasOn = !this.isVideoDisabled;
      try {
        await this.unpublishCamera();
        if (wasOn) await this.publishNewCameraTrack(isCalledOff);
      } catch (error) {
        const context = { peerId: this.client.id, case: 'republishCameraTrack', error };
        logger.error('Camera: Failed to republish camera track', context);
        this.takeFailure(error);
      }
    });
  }

  /**
   * Goes on with another camera; false when it can't be had, and the picture goes on as it was. One that was turned off
   * meanwhile takes the new device when it goes on again.
   */
  replaceCameraTrack(deviceId: string): Promise<boolean> {
    return this.operations.run(async () => {
      const track = this.cameraTrack;
      if (!track) return true;
      if (this.isVideoDisabled) {
        await this.unpublishCamera();
        return true;
      }
      try {
        // The track carries its effects over: nobody sees a picture without them.
        // A computer opens several cameras: one that is busy there would only cost the person their picture.
        await track.changeDevice(deviceId, this.capture.cameraTrackDefaultConstrains, isMobileDevice);
        this.deviceStore.resetCameraError();
        return true;
      } catch (error) {
        if (this.cameraTrack !== track) return true;
        const context = { error, deviceId, peerId: this.client.id, case: 'replaceCameraTrack' };
        logger.error('Camera: Failed to replace camera track', context);
        showErrorNotice(t('errors.failedToEnableCamera'), { toastId: 'camera-change-failed' });
        return false;
      }
    });
  }

  /** Turns the effects off for good. */
  async disableVideoEffects() {
    try {
      await this.disableCameraEffects();
      this.participant.userSettings.setEffects({});
    } catch (error) {
      logger.error('Camera: Failed to disable video effects', { error });
    }
  }

  @action setIsVideoDisabled(value: boolean) {
    this.isVideoDisabled = value;
    setLocalStorageItem('videoDisabled', value);
  }
  @action setCameraTrack(track: LocalTrack | undefined) {
    this.cameraTrack = track;
  }

  /** The call is over. */
  @action reset() {
    this.operations.callOff();
    this.cameraTrack = undefined;
    this.isVideoDisabled = true;
  }

  private get peer() {
    return this.participant.peer;
  }
  private get client() {
    return this.participant.client;
  }
  private get deviceStore() {
    return this.participant.deviceStore;
  }
  private getVideoTrackPublishParams(): PublishOptions {
    return this.participant.rootStore.roomStore.isWebinar ? { keyFrameRequestDelay: 3000 } : {};
  }

  private async turnCameraOn(isWish: boolean, isCalledOff: () => boolean): Promise<boolean> {
    if (!this.peer?.hasCameraPermission || !this.isVideoDisabled || isCalledOff()) return false;
    try {
      const track = this.cameraTrack;
      if (!track?.isPublished) return await this.publishNewCameraTrack(isCalledOff);
      const isReady = await this.enableCameraEffectsOnResume(track, isCalledOff);
      // A moderator may have turned the camera off.
      if (isCalledOff() || this.cameraTrack !== track) return false;
      return await (isReady ? this.resumeVideo(isCalledOff) : this.captureAnew(isCalledOff));
    } catch (error) {
      logCaptureFailure('Camera: Failed to enable video', { error, peerId: this.client.id, case: 'enableVideo' });
      rum.cancelMeasurement(RumMeasurementId.CameraEnable, { reason: RumReason.EnableFailed });
      this.takeFailure(error);
      // Later the person does not expect it any more.
      if (isWish) this.deviceStore.setShouldEnableCameraAfterJoin(false);
      this.setIsVideoDisabled(true);
      return false;
    }
  }

  private takeFailure(error: unknown) {
    if (!this.operations.blameLine(error)) this.deviceStore.setCameraError(getCaptureErrorText(error));
  }

  private async turnCameraOff(): Promise<boolean> {
    try {
      if (this.cameraTrack?.isPublished) await this.pauseVideo(this.cameraTrack);
      else await this.unpublishCamera();
      return true;
    } catch (error) {
      logger.error('Camera: Failed to disable video', { error, peerId: this.client.id, case: 'disableVideo' });
      await this.dropCamera('disableVideo');
      return false;
    }
  }

  private async pauseVideo(track: LocalTrack) {
    await this.suppressCameraEffects(track, 'pauseVideo');
    await track.pause();
    this.markCamera(false);
    void checkExpectedTrackState(track, 'disabled', this.peer);
  }

  private async resumeVideo(isCalledOff: () => boolean): Promise<boolean> {
    const track = this.cameraTrack;
    if (!track) return false;
    try {
      await this.capture.openPatiently(
        () => track.resume(),
        () => isCalledOff() || !this.operations.willBeOn || this.cameraTrack !== track,
      );
      if (this.cameraTrack !== track) throw new Error('The track was closed meanwhile');
      rum.updateMeasurementMetadata(RumMeasurementId.CameraEnable, { action: DeviceChangeReason.Resume });
      this.markCamera(true);
      void checkExpectedTrackState(track, 'enabled', this.peer);
      return true;
    } catch (error) {
      const isWanted = this.cameraTrack === track;
      if (isWanted && (error as MediaClientError).errorCode === 'effects_failed') return this.captureAnew(isCalledOff);
      rum.cancelMeasurement(RumMeasurementId.CameraEnable, { reason: RumReason.ResumeFailed });
      // The call was left, or a moderator turned the camera off.
      if (!isWanted) return false;
      logger.error('Camera: Failed to resume camera track', { error, peerId: this.client.id, case: 'resumeVideo' });
      // The capture may have begun before the failure.
      await track.pause().catch(() => this.dropCamera('resumeVideo'));
      return false;
    }
  }

  /** For a paused track that does not go on with its effects: a fresh capture may. */
  private async captureAnew(isCalledOff: () => boolean): Promise<boolean> {
    await this.unpublishCamera();
    return this.publishNewCameraTrack(isCalledOff, false);
  }

  /** False when it was called off meanwhile. */
  private async publishNewCameraTrack(isCalledOff: () => boolean, waitsForKit?: boolean): Promise<boolean> {
    let track: LocalTrack | undefined;
    try {
      track = await this.createCameraTrack(isCalledOff, waitsForKit);
      if (!isCalledOff()) await track.publish(this.getVideoTrackPublishParams());
      if (isCalledOff()) throw new Error('It was called off');
    } catch (error) {
      if (track) await this.capture.discard(track, 'enableVideo');
      this.setCameraTrack(undefined);
      rum.cancelMeasurement(RumMeasurementId.CameraEnable, { reason: RumReason.PublishFailed });
      if (isCalledOff()) return false;

      logCaptureFailure('Camera: Failed to publish camera track', {
        error,
        peerId: this.client.id,
        case: 'enableVideo',
      });
      throw error;
    }
    rum.updateMeasurementMetadata(RumMeasurementId.CameraEnable, { action: DeviceChangeReason.Publish });
    this.setCameraTrack(track);
    this.markCamera(true);
    void this.peer?.setIsNoCam(false);
    void checkExpectedTrackState(track, 'enabled', this.peer);
    return true;
  }

  private async createCameraTrack(isCalledOff: () => boolean, waitsForKit?: boolean): Promise<LocalTrack> {
    if (this.cameraTrack) return this.cameraTrack;
    const track = await this.capture.open({ isPreview: false }, () => isCalledOff() || !this.operations.willBeOn);
    setContentHint(track, 'motion');
    watchForEnd(track, () => void this.handleCameraTrackEnded(track));
    this.deviceStore.resetCameraError();
    try {
      await this.capture.enableCameraEffects(track, isCalledOff, waitsForKit);
    } catch (error) {
      await this.capture.discard(track, 'createCameraTrack');
      throw error;
    }
    return track;
  }

  /** The camera was unplugged or taken away: it does not come back by itself, on no other device either. */
  private async handleCameraTrackEnded(track: LocalTrack) {
    if (this.cameraTrack && this.cameraTrack !== track) return;
    this.markCamera(false);
    this.deviceStore.setShouldEnableCameraAfterJoin(false);
    await this.operations.run(async () => {
      if (this.cameraTrack === track) await this.dropCamera('handleCameraTrackEnded');
    });
  }

  private async unpublishCamera() {
    const track = this.cameraTrack;
    if (!track) return this.setIsVideoDisabled(true);
    await this.suppressCameraEffects(track, 'unPublishCameraTrack');
    try {
      await track.unpublish();
    } catch (error) {
      const context = { error, peerId: this.client.id, case: 'unPublishCameraTrack' };
      logger.error('Camera: Failed to unPublish camera track', context);
    }
    track.mediaStreamTrack.stop();
    runInAction(() => {
      this.setCameraTrack(undefined);
      this.markCamera(false);
    });
  }

  private async dropCamera(caseName: string) {
    const track = this.cameraTrack;
    runInAction(() => {
      this.setCameraTrack(undefined);
      this.markCamera(false);
    });
    if (track) await this.capture.discard(track, caseName);
  }

  private markCamera(isOn: boolean) {
    this.setIsVideoDisabled(!isOn);
    this.participant.rootStore.metrics.trackCameraInUse(isOn);
  }

  /**
   * Before the camera is on: nobody sees the room without its background, not even for a moment. False when the paused
   * track takes no effects, as some media clients have it: a fresh capture may.
   */
  private async enableCameraEffectsOnResume(track: LocalTrack, isCalledOff: () => boolean): Promise<boolean> {
    try {
      await this.capture.enableCameraEffects(track, isCalledOff);
      return true;
    } catch (error) {
      const context = { error, peerId: this.client.id, case: 'enableVideo' };
      logger.warn('Failed to enable effects on resume', context);
      return false;
    }
  }

  private async disableCameraEffects() {
    if (this.cameraTrack && !this.cameraTrack.isPaused) await this.cameraTrack.disableEffects();
  }

  /** Effects that fail must not keep the camera on. */
  private async suppressCameraEffects(track: LocalTrack, caseName: string) {
    // Dark first: nobody sees the room that they hid.
    track.mediaStreamTrack.enabled = false;
    try {
      await this.disableCameraEffects();
    } catch (error) {
      if (!isVideoFrameGcError(getErrorText(error))) {
        logger.debug(`${caseName}: suppress disableCameraEffects error`, { error });
      }
    }
  }
}
