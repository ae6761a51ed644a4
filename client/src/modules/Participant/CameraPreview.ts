import { action, observableRef } from 'mobx';
import type { LocalTrack } from '#media-client/types.ts';
import { isPermissionError } from '#shared/browserSupport.ts';
import { getCaptureErrorText } from '../Devices/captureErrors.ts';
import { logger } from '../Telemetry/logger.ts';
import { rum, RumMeasurementId } from '../Telemetry/rum.ts';
import type { CameraCapture } from './CameraCapture.ts';
import type { DeviceOperations } from './DeviceOperations.ts';
import type { ParticipantStore } from './ParticipantStore.ts';

/** The picture of the own camera that only the person sees. It takes its turn with what is done to the camera itself. */
export class CameraPreview {
  @observableRef accessor track: LocalTrack | undefined;
  /** A stop that waits for a camera which is just being opened. */
  private dueStop: object | null = null;

  constructor(
    private readonly participant: ParticipantStore,
    private readonly capture: CameraCapture,
    private readonly operations: DeviceOperations,
  ) {}

  create(): Promise<LocalTrack | null> {
    return this.operations.run(async () => {
      if (this.track) return this.track;
      const { deviceStore, userSettings } = this.participant;
      const context = { ...this.capture.describe(), case: 'createCameraPreviewTrack' };
      if (!deviceStore.canAccessVideoDevice) {
        const error = 'No access to video devices';
        logger.warn('Failed to create camera preview track', { ...context, error });
        return null;
      }
      let track: LocalTrack | undefined;
      let isOver = false;
      try {
        track = await this.capture.open({ isPreview: true }, () => (isOver = this.dueStop !== null));
        if (userSettings.hasEffects) await track.applyEffects(userSettings.effects!);
        this.setTrack(track);
        deviceStore.resetCameraError();
        if (rum.isActive(RumMeasurementId.EffectsPanelOpen)) rum.stopMeasurement(RumMeasurementId.EffectsPanelOpen);
        return track;
      } catch (error) {
        // The screen has closed, perhaps for the call, which opens the camera itself.
        if (isOver) return null;
        if (track) await this.capture.discard(track, 'createCameraPreviewTrack');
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

  delete(): Promise<void> {
    return this.operations.run(async () => {
      const { track } = this;
      if (!track) return;
      this.setTrack(undefined);
      await this.capture.discard(track, 'deleteCameraPreviewTrack');
    });
  }

  /** A screen that shows the preview opens. Whether it inherits the duty to stop it from the screen before. */
  takeOver(): boolean {
    const isDue = this.dueStop !== null;
    this.dueStop = null;
    return isDue;
  }

  /** The screen that has to stop the preview closes. */
  async stop() {
    if (this.operations.isBusy) {
      const stop = {};
      this.dueStop = stop;
      await this.operations.untilSettled();
      if (this.dueStop !== stop) return;
      this.dueStop = null;
    }
    if (this.track) await this.delete();
  }

  @action private setTrack(track: LocalTrack | undefined) {
    this.track = track;
  }
}
