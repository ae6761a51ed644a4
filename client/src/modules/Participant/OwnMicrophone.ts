/*
 * Keeps the local participant's microphone track and carries out requests to turn it on, turn it
 * off, change its device or drop it. Requests to switch pass through switchMicrophone into
 * DeviceOperations, which is handed turnMicrophoneOn or turnMicrophoneOff to run. Turning on
 * publishes a captured track or resumes a published one; turning off pauses a published track and
 * drops an unpublished one. The shared state is isAudioDisabled and microphoneTrack, and both can
 * change while a step is awaited. Code that resumes after an await therefore compares
 * microphoneTrack with the track it started with, or asks hasLeft, before it trusts what it knew.
 */
import { action, observable, observableRef, runInAction } from 'mobx';
import type { LocalTrack } from '#media-client/types.ts';
import { t } from '#locales/i18n.ts';
import { getCaptureErrorText, logCaptureFailure } from '../Devices/captureErrors.ts';
import { isPermissionError } from '#shared/browserSupport.ts';
import { TrackLabel, TrackStateReason, TrackToggleSource } from '#shared/media.ts';
import { setLocalStorageItem } from '#shared/storage.ts';
import { dismissToast, showErrorNotice, showWarningNotice } from '#ui-kit/toasts.tsx';
import { logger } from '../Telemetry/logger.ts';
import { rum, RumMeasurementId, RumReason } from '../Telemetry/rum.ts';
import { DeviceOperations } from './DeviceOperations.ts';
import { MicrophoneCapture, microphoneConstraints } from './MicrophoneCapture.ts';
import {
  checkExpectedTrackState,
  describePlatformTrack,
  discardTrack,
  setContentHint,
  watchForEnd,
} from './ownTracks.ts';
import type { ParticipantStore } from './ParticipantStore.ts';

/**
 * Toast id shared by the warning in handleMicrophoneTrackEnded and the dismissal in
 * setIsAudioDisabled, so the warning goes away once the microphone is on again.
 */
const MICROPHONE_LOST = 'microphone-lost';

/** The own microphone. Turned off, it stays published and silent, so that it is heard again at once. */
export class OwnMicrophone {
  /**
   * Change it through setIsAudioDisabled, which also writes the value to local storage and logs
   * the change. It can be true while a track exists, either paused or captured and not yet
   * published.
   */
  @observable accessor isAudioDisabled = true;
  /** May exist before it is published. */
  @observableRef accessor microphoneTrack: LocalTrack | undefined;
  readonly capture: MicrophoneCapture;
  /** Something is being done with the microphone while they are busy. */
  readonly operations: DeviceOperations;

  constructor(private readonly participant: ParticipantStore) {
    this.capture = new MicrophoneCapture(participant);
    // isOn is a function and not a value, so the current state is read at each call.
    this.operations = new DeviceOperations({
      isOn: () => !this.isAudioDisabled,
      remember: (isOn) => participant.deviceStore.setShouldEnableMicrophoneAfterJoin(isOn),
    });
  }

  /** Whether the microphone was turned on by this. */
  enableAudio(source: TrackToggleSource): Promise<boolean> {
    // Resolves to false as well when the microphone was on already, because turnMicrophoneOn then
    // skips the work.
    return this.switchMicrophone(true, source, (hasLeft) => this.turnMicrophoneOn(source, hasLeft));
  }

  /** Waits for whatever is being done with the microphone; afterwards it is off, also when false is answered. */
  disableAudio(source: TrackToggleSource): Promise<boolean> {
    // Nobody hears what is said meanwhile.
    if (this.microphoneTrack) this.microphoneTrack.mediaStreamTrack.enabled = false;
    return this.switchMicrophone(false, source, () => this.turnMicrophoneOff(source));
  }

  async toggleMicrophone(source: TrackToggleSource): Promise<boolean> {
    // Goes by where the pending operations are heading, not by isAudioDisabled: a second press
    // while the microphone is still opening turns it off instead of asking for it twice.
    if (this.operations.willBeOn) return this.disableAudio(source);
    if (this.participant.wasJustTurnedOff(TrackLabel.Microphone)) return true;

    const context = { source, case: 'toggleMicrophone' };
    // The check applies only when there is a peer. Without one the request goes on to enableAudio,
    // and turnMicrophoneOn refuses it for lack of permission.
    if (this.peer && !this.peer.hasAudioStreamingPermission) {
      logger.info('Microphone: toggleMicrophone skipped', { ...context, reason: 'noAudioStreamingPermission' });
      return false;
    }
    if (!this.deviceStore.canAccessAudioDevice) {
      const message = 'Skip toggling audio because has no access to audio devices';
      logger.info(message, { ...context, participantId: this.participant.id });
      return false;
    }
    const { clientUniqueId } = this.participant;
    // Started before the request is queued, so time spent waiting for earlier operations counts
    // too. resumeAudio and publishNewMicrophoneTrack stop it on success and cancel it on failure.
    rum.startMeasurement(RumMeasurementId.MicrophoneEnable, { clientUniqueId, source });
    return this.enableAudio(source);
  }

  /** Null, with the reason in the device store, when there is none to be had. */
  tryToCreateMicrophoneAudioTrack(): Promise<LocalTrack | null> {
    // Opens the microphone without publishing it, and isAudioDisabled stays true. A later
    // enableAudio finds the track through captureMicrophone and publishes that one instead of
    // opening the device again.
    return this.operations.run(async (hasLeft) => {
      const { deviceStore } = this;
      // Described before the attempt, so a failure is logged with the device selection as it stood
      // when opening began.
      const context = { ...this.capture.describe(), case: 'createMicrophoneAudioTrack' };
      if (!deviceStore.canAccessAudioDevice) {
        const [error, micError] = ['No access to audio devices', deviceStore.microphoneError];
        logger.warn('Failed to create audio track', { ...context, error, micError });
        return null;
      }
      try {
        const track = await this.captureMicrophone();
        if (!hasLeft()) return track;
        // captureMicrophone has already stored the track, so returning null alone would leave an
        // open microphone behind after the call was left.
        await this.dropMicrophone(TrackStateReason.Deleted);
        return null;
      } catch (error) {
        const { deviceId: selectedDeviceId, devices: availableAudioDevices } = context;
        logger.debug('Selected audio device:', { selectedDeviceId, availableAudioDevices });
        const message = getCaptureErrorText(error);
        // A refused permission is logged as a warning and anything else as an error; the device
        // store gets the text in both cases.
        if (isPermissionError(message)) {
          logger.warn('Microphone: Access denied while creating audio track', { ...context, error });
        } else logger.error('Microphone: Failed to create audio track', { ...context, error });
        deviceStore.setMicrophoneError(message);
        return null;
      }
    });
  }

  deleteMicrophoneTrack(): Promise<void> {
    return this.operations.run(() => this.dropMicrophone(TrackStateReason.Deleted));
  }

  /**
   * Goes on with another microphone; false when it can't be had, and the one before it is still heard. One that was
   * turned off meanwhile takes the new device when it goes on again.
   */
  replaceMicrophoneTrack(deviceId: string): Promise<boolean> {
    return this.operations.run(async () => {
      const track = this.microphoneTrack;
      // With no track there is nothing to switch over, which counts as success.
      if (!track) return true;
      if (this.isAudioDisabled) {
        // Dropping the silent track avoids opening the new device now. The next enableAudio finds
        // no published track, so it captures and publishes afresh.
        await this.dropMicrophone(TrackStateReason.Deleted);
        return true;
      }
      try {
        // The same LocalTrack changes its device, so microphoneTrack keeps its reference and the
        // handler set by watchForEnd still recognises it.
        await track.changeDevice(deviceId, microphoneConstraints);
        this.deviceStore.resetMicrophoneError();
        return true;
      } catch (error) {
        // The track was dropped or replaced during the change, for instance by reset, so its
        // failure no longer concerns the person and no notice is shown.
        if (this.microphoneTrack !== track) return true;
        const context = { error, deviceId, peerId: this.client.id, case: 'replaceMicrophoneTrack' };
        logger.error('Microphone: Failed to replace microphone track', context);
        showErrorNotice(t('errors.failedToEnableMicrophone'), { toastId: 'microphone-change-failed' });
        return false;
      }
    });
  }

  // They wait for nothing that is being done with the microphone: it goes on meanwhile.
  enableMicNoiseSuppression(): Promise<void> {
    return this.suppressNoise(true);
  }
  disableMicNoiseSuppression(): Promise<void> {
    return this.suppressNoise(false);
  }

  @action setIsAudioDisabled(value: boolean, reason: TrackStateReason) {
    const { isAudioDisabled, microphoneTrack } = this;
    // Only the log depends on a real change, and it comes before the assignment so that the old
    // value can be reported. The toast and the storage below are handled on each call.
    if (value !== isAudioDisabled) {
      logger.info('Microphone: isAudioDisabled changed', {
        from: isAudioDisabled,
        to: value,
        reason,
        ...this.describeTrack(),
        isPublished: microphoneTrack?.isPublished,
        isEnableAudioLock: this.operations.isBusy,
        ...describePlatformTrack(microphoneTrack),
        case: 'setIsAudioDisabled',
      });
    }
    if (!value) dismissToast(MICROPHONE_LOST);
    this.isAudioDisabled = value;
    setLocalStorageItem('audioDisabled', value);
  }
  @action setMicrophoneTrack(track: LocalTrack | undefined) {
    // Only the reference changes; the previous track is not released here. A caller that gives a
    // track up has to pass it to discardTrack itself, as dropMicrophone does.
    this.microphoneTrack = track;
  }

  /** The call is over. */
  @action reset() {
    this.operations.callOff();
    this.setIsAudioDisabled(true, TrackStateReason.StoreReset);
    // Clearing the reference also tells operations still awaiting something that their track is no
    // longer the current one, for example resumeAudio, which then answers false.
    this.microphoneTrack = undefined;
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

  private switchMicrophone(
    isOn: boolean,
    source: TrackToggleSource,
    operation: (hasLeft: () => boolean) => Promise<boolean>,
  ) {
    // Read before the operation runs, since isAudioDisabled will be true afterwards. Losing the
    // permission counts as a wish only if it silenced a microphone that was on.
    const isSilenced = source === TrackToggleSource.PermissionLost && !this.isAudioDisabled;
    // Turning off by one of personSources is a wish anywhere, turning on only inside a call. With
    // no peer, Button with isOn false gives true, while Button with isOn true gives false.
    const isWish = isSilenced || (personSources.has(source) && (!isOn || this.peer !== null));
    return this.operations.switch(isOn, isWish, operation);
  }

  private async suppressNoise(isOn: boolean) {
    const track = this.microphoneTrack;
    // A paused track is left alone. What was chosen in the meantime is applied by
    // restoreNoiseSuppression when the microphone goes on again.
    if (!track || track.isPaused) return;
    await (isOn ? track.enableNoiseSuppression() : track.disableNoiseSuppression());
  }

  private async turnMicrophoneOn(source: TrackToggleSource, hasLeft: () => boolean): Promise<boolean> {
    const { peer, microphoneTrack, isAudioDisabled } = this;
    // Checked when the operation starts, not when it was requested: the call may have been left or
    // the permission withdrawn while it waited.
    const hasMicrophonePermission = Boolean(peer?.hasMicrophonePermission) && !hasLeft();
    if (!hasMicrophonePermission || !isAudioDisabled) {
      // Unmet conditions yield false and are filtered out of the log. With permission granted and
      // the microphone already on, the list is just alreadyEnabled.
      const reasons = [!hasMicrophonePermission && 'noPermission', !isAudioDisabled && 'alreadyEnabled'];
      logger.info('Microphone: enableAudio skipped', {
        source,
        reasons: reasons.filter(Boolean),
        hasMicrophonePermission,
        isAudioDisabled,
        ...this.describeTrack(),
        isPublished: microphoneTrack?.isPublished,
        isEnableAudioLock: this.operations.isBusy,
        case: 'enableAudio',
      });
      return false;
    }

    // A track that was captured but not published takes the publish path too, and
    // captureMicrophone hands that same track back.
    const dest = microphoneTrack?.isPublished ? 'resume' : 'publish';
    const context = { source, dest, case: 'enableAudio' };
    logger.info('Microphone: enableAudio', { ...context, ...this.describeTrack() });
    try {
      if (dest === 'publish') {
        const isPublished = await this.publishNewMicrophoneTrack(hasLeft);
        // The peer is certain to exist here, because hasMicrophonePermission is false without one.
        if (isPublished) void peer!.setIsNoMic(false);
        return isPublished;
      }
      const isResumed = await this.resumeAudio();
      if (isResumed) await this.restoreNoiseSuppression(source);
      return isResumed;
    } catch (error) {
      logCaptureFailure('Microphone: Failed to enable audio', { ...context, error, peerId: this.client.id });
      // An error that blameLine does not claim is shown as a problem of the microphone. A claimed
      // one leaves the device store without a microphone error and instead withdraws the wish to
      // have the microphone on after joining, except when the join itself asked for it.
      if (!this.operations.blameLine(error)) this.deviceStore.setMicrophoneError(getCaptureErrorText(error));
      // Later the person does not expect it any more.
      else if (source !== TrackToggleSource.JoinAuto) this.deviceStore.setShouldEnableMicrophoneAfterJoin(false);
      this.setIsAudioDisabled(true, TrackStateReason.EnableFailed);
      return false;
    }
  }

  private async turnMicrophoneOff(source: TrackToggleSource): Promise<boolean> {
    const track = this.microphoneTrack;
    // Having no track also counts as delete; dropMicrophone then just records that the microphone
    // is off.
    const dest = track?.isPublished ? 'pause' : 'delete';
    const context = { source, dest, case: 'disableAudio' };
    logger.info('Microphone: disableAudio', { ...context, ...this.describeTrack() });
    try {
      if (dest === 'pause') await this.pauseAudio(track!, source);
      else await this.dropMicrophone(TrackStateReason.Deleted);
      return true;
    } catch (error) {
      logger.error('Microphone: Failed to disable audio', { ...context, error, peerId: this.client.id });
      // If pausing failed, the track could still be sending, so it is given up altogether. The
      // answer is false, yet the microphone is off.
      await this.dropMicrophone(TrackStateReason.DisableFailed);
      return false;
    }
  }

  private async pauseAudio(track: LocalTrack, source: TrackToggleSource) {
    // Silence first: what the noise suppression needs to stop must not be heard.
    const isSuppressing = this.capture.isNoiseSuppressionEnabled && !track.isPaused;
    track.mediaStreamTrack.enabled = false;
    if (isSuppressing) {
      try {
        // Has to happen before track.pause(), because suppressNoise skips a paused track. A
        // failure is only logged, so that the pause below still takes place.
        await this.suppressNoise(false);
      } catch (error) {
        const context = { error, source, peerId: this.client.id, case: 'disableAudio' };
        logger.warn('Failed to disable noise suppression on pause', context);
      }
    }
    await track.pause();
    this.setIsAudioDisabled(true, TrackStateReason.Pause);
    void checkExpectedTrackState(track, 'disabled', this.peer);
  }

  private async resumeAudio(): Promise<boolean> {
    // The caller has just seen this track published and nothing was awaited since, so it exists.
    const track = this.microphoneTrack!;
    try {
      await track.resume();
      // Without this check a track given up during the resume would mark the microphone as on. The
      // error lands in the catch below, which cancels the measurement and answers false without
      // logging a failure.
      if (this.microphoneTrack !== track) throw new Error('The track was closed meanwhile');
      rum.stopMeasurement(RumMeasurementId.MicrophoneEnable, { reason: RumReason.Resume });
      this.setIsAudioDisabled(false, TrackStateReason.Resume);
      void checkExpectedTrackState(track, 'enabled', this.peer);
      return true;
    } catch (error) {
      rum.cancelMeasurement(RumMeasurementId.MicrophoneEnable, { reason: RumReason.ResumeFailed });
      // The call was left, or a moderator turned the microphone off.
      if (this.microphoneTrack !== track) return false;
      const context = { error, peerId: this.client.id, case: 'resumeAudio' };
      logger.error('Microphone: Failed to resume microphone track', context);
      // It may be heard already, although the service refused.
      await track.pause().catch(() => this.dropMicrophone(TrackStateReason.EnableFailed));
      return false;
    }
  }

  /** It may have been chosen or dropped while the microphone was off. */
  private async restoreNoiseSuppression(source: TrackToggleSource) {
    try {
      // Passes the present choice either way, so suppression that was switched off during the
      // pause is disabled here. A failure leaves the microphone on and is only logged.
      await this.suppressNoise(this.capture.isNoiseSuppressionEnabled);
    } catch (error) {
      const context = { error, source, peerId: this.client.id, case: 'enableAudio' };
      logger.warn('Failed to enable noise suppression on resume', context);
    }
  }

  /** False when the call was left meanwhile. */
  private async publishNewMicrophoneTrack(hasLeft: () => boolean): Promise<boolean> {
    // Declared outside the try so that the catch can discard a track that was opened but not
    // published.
    let track: LocalTrack | undefined;
    try {
      track = await this.captureMicrophone();
      if (!hasLeft()) {
        // Started but not awaited yet, so that the track can be silenced while publishing is still
        // under way.
        const publishing = track.publish();
        // Turned off while it was opening.
        if (!this.operations.willBeOn) track.mediaStreamTrack.enabled = false;
        await publishing;
      }
      // Covers leaving during the capture as well as during publishing; throwing sends both
      // through the same cleanup.
      if (hasLeft()) throw new Error('The call was left');
    } catch (error) {
      // Cleared before the discard is awaited, otherwise captureMicrophone could hand out a track
      // that is being thrown away.
      this.setMicrophoneTrack(undefined);
      const context = { case: 'enableAudio' };
      if (!hasLeft()) logCaptureFailure('Microphone: Failed to publish microphone track', { error, ...context });
      const complaint = 'Microphone: Failed to cleanup unpublished microphone track';
      if (track) await discardTrack(this.client, track, complaint, context);
      rum.cancelMeasurement(RumMeasurementId.MicrophoneEnable, { reason: RumReason.PublishFailed });
      // Leaving the call is an ordinary false. Other errors go on to turnMicrophoneOn, which
      // decides what the person is told.
      if (hasLeft()) return false;
      throw error;
    }
    this.setIsAudioDisabled(false, TrackStateReason.Publish);
    void checkExpectedTrackState(track, 'enabled', this.peer);
    this.peer?.checkMicrophoneProducers('publishNewMicrophoneTrack', track.producerId);
    rum.stopMeasurement(RumMeasurementId.MicrophoneEnable, { reason: RumReason.Publish });
    return true;
  }

  private async captureMicrophone(): Promise<LocalTrack> {
    // An existing track is reused, so at most one microphone is held here and watchForEnd is set
    // up once per track.
    if (this.microphoneTrack) return this.microphoneTrack;
    this.deviceStore.resetMicrophoneError();
    const track = await this.capture.open();
    setContentHint(track, 'speech');
    // The handler gets this very track, so an end reported late can be told apart from the end of
    // its successor.
    watchForEnd(track, () => void this.handleMicrophoneTrackEnded(track));
    this.setMicrophoneTrack(track);
    return track;
  }

  /** The microphone was unplugged or taken away: the next one is not heard before the person turns it on. */
  private async handleMicrophoneTrackEnded(track: LocalTrack) {
    if (this.microphoneTrack !== track) return;
    // Who goes on speaking or playing doesn't look at the button.
    if (!this.isAudioDisabled)
      showWarningNotice(t('room.microphone.microphoneOffWarning'), { toastId: MICROPHONE_LOST });
    // Done at once and not inside the queued operation, so the button shows the loss even while
    // another operation is running.
    this.setIsAudioDisabled(true, TrackStateReason.MediaStreamTrackEnded);
    this.deviceStore.setShouldEnableMicrophoneAfterJoin(false);
    await this.operations.run(async () => {
      // Asked again because the track may have been dropped or replaced while this waited its
      // turn.
      if (this.microphoneTrack !== track) return;
      // An unpublished track has nothing to pause, so it is dropped; a published one is paused and
      // kept, unless the pause fails.
      if (!track.isPublished) return this.dropMicrophone(TrackStateReason.MediaStreamTrackEnded);
      try {
        await track.pause();
        // An operation that was under way may have turned it on.
        this.setIsAudioDisabled(true, TrackStateReason.MediaStreamTrackEnded);
      } catch {
        await this.dropMicrophone(TrackStateReason.MediaStreamTrackEnded);
      }
    });
  }

  private async dropMicrophone(reason: TrackStateReason) {
    const track = this.microphoneTrack;
    // One action, so observers don't see the track gone while the microphone still counts as on.
    // The flag is set first, which lets its log entry still describe the track.
    runInAction(() => {
      this.setIsAudioDisabled(true, track ? reason : TrackStateReason.DeleteNoTrack);
      this.setMicrophoneTrack(undefined);
    });
    if (!track) return;
    const complaint = 'Microphone: Failed to destroy microphone track';
    // By now microphoneTrack is empty, so a capture that starts during this wait opens a new
    // track.
    await discardTrack(this.client, track, complaint, { peerId: this.client.id, case: 'unPublishMicrophoneTrack' });
  }

  private describeTrack() {
    return { hasTrack: Boolean(this.microphoneTrack), isPaused: this.microphoneTrack?.isPaused };
  }
}

/** What these ask is what the person wants, in the next call too. */
const personSources: ReadonlySet<TrackToggleSource> = new Set([
  TrackToggleSource.Button,
  TrackToggleSource.Hotkey,
  TrackToggleSource.Pip,
  TrackToggleSource.IframeApi,
]);
