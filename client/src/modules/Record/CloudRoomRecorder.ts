import { isAxiosError } from 'axios';
import { action, computed, observable } from 'mobx';
import type { ApiErrorDetails } from '../Api/apiErrors.ts';
import type { ApiFailure, ApiResult } from '../Api/catchApiErrors.ts';
import type { RecordApi } from '../Api/families/RecordApi.ts';
import { lock } from '../Api/lock.ts';
import type { CloudRecord } from '../Api/records.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { CallState } from '../OutsideData/activeCall.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { RecordEvent } from '#shared/busEvents.ts';
import { logger } from '../Telemetry/logger.ts';
import { ended, isNextState, RecordCommonState, RecordState, toCommonState } from './RecordState.ts';

/**
 * Has the service record the room, and follows what it does. A command changes no state here: the service tells of the
 * change, in events of the room, with the data of a join or when the current record is loaded.
 */
export class CloudRoomRecorder {
  /** The record that was last taken whole. */
  currentRecord: RunningRecord | null = null;
  /** Of the record that is followed. */
  @observable accessor currentRecordId: string | undefined;
  @observable accessor status: RecordState = RecordState.Idle;
  /** A command is on its way. */
  @observable accessor isBusy = false;
  /** A command was accepted, and what it changes is not known yet. */
  @observable accessor isAwaitingNewStatus = false;
  @observable accessor startedAt: number | undefined;
  @observable accessor createdAt: number | undefined;
  /** In milliseconds, as the service last told it. */
  @observable accessor duration: number | undefined;
  /** On the recorder's own page: the tokens with which it joins the call. */
  @observable accessor signalingToken: string | undefined;
  @observable accessor centrifugeToken: string | undefined;
  @observable accessor fetchedAt: number | undefined;
  @observable accessor error: string | null = null;
  /** The key of the text that tells why the last command failed. */
  @observable accessor errorText: string | null = null;
  @observable accessor lastFetchAttemptAt = 0;
  @observable accessor lastStatusUpdateAt = 0;
  private statusChanges = 0;

  constructor(readonly recordApiClient: RecordApi) {
    eventBus.register(this);
  }

  @computed get commonState() {
    return toCommonState(this.status);
  }
  @computed get isReady() {
    return this.commonState === RecordCommonState.Idle;
  }
  @computed get isActive() {
    return !this.isReady;
  }
  @computed get isRecording() {
    return this.status === RecordState.Recording;
  }
  get hasCurrentRecord() {
    return this.currentRecord !== null;
  }
  /** The service has said at least once whether the room is recorded. */
  @computed get initialized() {
    // The update comes with every record that is taken.
    return this.lastFetchAttemptAt !== 0 || this.lastStatusUpdateAt !== 0;
  }

  @lock()
  async startRecord(room: RoomAddress) {
    const { statusChanges } = this;
    this.resetError();
    const { error, errorDetails } = await this.recordApiClient.start(room);
    if (error !== undefined) {
      await this.handleStartRecordError({ error, errorDetails, payload: room });
      return;
    }
    this.awaitNewStatus(statusChanges);
    eventBus.post(RecordEvent.RecordStart, room);
  }

  @lock()
  async pauseRecord(room: RoomAddress) {
    const failure = ['Record: Failed to pause room record', 'records.failedToPauseRecording'] as const;
    await this.command(() => this.recordApiClient.pause(room), ...failure, RecordState.Paused);
  }

  @lock()
  async resumeRecord(room: RoomAddress) {
    const failure = ['Record: Failed to resume room record', 'records.failedToResumeRecording'] as const;
    await this.command(() => this.recordApiClient.resume(room), ...failure, RecordState.Recording);
  }

  @lock()
  async stopRecord(room: RoomAddress) {
    const failure = ['Record: Failed to stop room record', 'records.failedToStopRecording'] as const;
    const isAccepted = await this.command(() => this.recordApiClient.stop(room), ...failure);
    if (isAccepted) eventBus.post(RecordEvent.RecordStop, room);
  }

  /**
   * What the service records in the room now. With `force` the answer counts even when newer events have come, unless
   * they brought another status.
   */
  async loadCurrentRecord(room: RoomAddress, force = false): Promise<CloudRecord | null> {
    if (!this.isAwaitingNewStatus && !force) this.reset();
    const { lastStatusUpdateAt, status } = this;
    const { data, error, errorDetails } = await this.recordApiClient.getCurrentRecord(room);
    this.setLastFetchAttemptAt(Date.now());

    if (error !== undefined) {
      const isNone = errorDetails?.status === 404 || errorDetails?.errorCode === RecordErrorCode.NotFound;
      if (!isNone) {
        const errorText = 'records.failedToLoadRecording';
        this.handleError('Record: failed to load current record', { error, errorDetails, errorText });
      }
      return null;
    }
    const isOutdated = force ? status !== this.status : lastStatusUpdateAt !== this.lastStatusUpdateAt;
    if (!data?.id || isOutdated) return null;
    this.setCurrentRecord(data);
    return data;
  }

  @action setCurrentRecord(record: RunningRecord | null | undefined) {
    if (!record) {
      this.reset();
      return;
    }
    this.setRecordState({ ...record, recordState: record.state });
    this.fetchedAt = Date.now();
    this.currentRecord = record;
  }

  /** For the recorder's page. Neither the secret nor the tokens may get into a log. */
  async checkSecret(page: RoomAddress & { secret: string; recordId: string }): Promise<boolean> {
    try {
      const { signalingToken, centrifugeToken } = await this.recordApiClient.checkSecret(page);
      this.setTokens(signalingToken, centrifugeToken);
      return true;
    } catch (failure) {
      if (!isAxiosError(failure) || failure.response?.status !== 403) {
        const context = { case: 'checkSecret', error: failure, recordId: this.currentRecordId };
        logger.error('Record: Failed to check record secret', context);
      }
      return false;
    }
  }

  @subscribe(RoomEvent.RecordState)
  handleRoomRecord({ payload }: BusEvent<typeof RoomEvent.RecordState>) {
    const { id, recordState, createdAt, startedAt } = payload;
    logger.info('Room record: state changed', { id, recordState, createdAt, startedAt });
    if (!recordState) {
      logger.error('Record: no record state', { case: 'handleRoomRecord', id });
      return;
    }
    const { currentRecordId } = this;
    const update = { ...payload, recordState };
    if (!currentRecordId) this.setRecordState(update);
    else if (id !== currentRecordId) {
      if (this.shouldReplaceCurrentState(update)) this.setRecordState(update);
    } else if (this.shouldUpdateCurrentState(update)) this.setRecordState(update);
    else logger.info('Room record: ignore another record', { id, recordState, startedAt, currentRecordId });
  }

  /** The state of the call as a whole: it counts, whatever was known. */
  @subscribe(RoomEvent.ActiveCallState)
  handleActiveCallStateUpdate({ payload }: BusEvent<typeof RoomEvent.ActiveCallState>) {
    if (payload.activeRecord === undefined) return;
    this.setCurrentRecord(payload.activeRecord);
    this.setLastStatusUpdateAt(Date.now());
  }

  /** Another record takes the place of the one that is followed only when it is newer. */
  shouldReplaceCurrentState({ createdAt }: RecordUpdate): boolean {
    if (this.createdAt === undefined) return true;
    const time = toTime(createdAt);
    return time !== undefined && time > this.createdAt;
  }

  shouldUpdateCurrentState({ recordState }: RecordUpdate): boolean {
    return isNextState(this.status, recordState);
  }

  @action setRecordState({ id, recordState, createdAt, startedAt, duration }: RecordUpdate) {
    this.currentRecordId = id;
    this.startedAt = toTime(startedAt);
    this.createdAt = toTime(createdAt);
    this.setStatus(recordState);
    this.duration = duration ?? undefined;
    this.lastStatusUpdateAt = Date.now();
  }

  @action setStatus(status: RecordState) {
    if (status === this.status) return;
    this.isAwaitingNewStatus = false;
    this.statusChanges += 1;
    this.status = status;
  }

  /** Forgets the record. The tokens stay, and so does that the service was heard from. */
  @action reset() {
    this.currentRecord = null;
    this.currentRecordId = undefined;
    this.setStatus(RecordState.Idle);
    this.isBusy = false;
    this.startedAt = undefined;
    this.duration = undefined;
    this.fetchedAt = undefined;
    this.isAwaitingNewStatus = false;
    this.resetError();
  }

  @action resetError() {
    this.error = null;
    this.errorText = null;
  }

  @action handleError(message: string, { error, errorDetails, errorText }: RecorderFailure) {
    const context = errorDetails ? { error: errorDetails.originalError, errorDetails } : { error };
    logger.error(message, { case: 'CloudRoomRecorder', ...context });
    this.error = error;
    this.errorText = errorText ?? null;
  }

  async handleStartRecordError({ error, errorDetails, payload }: ApiFailure & { payload: RoomAddress }) {
    if (errorDetails?.errorCode !== RecordErrorCode.AlreadyRecording) {
      const errorText = 'records.failedToStartRecording';
      this.handleError('Record: Failed to start room record', { error, errorDetails, errorText });
      return;
    }
    // Somebody else was faster. The load begins with a clean recorder, so the failure is kept after that.
    const loading = this.loadCurrentRecord(payload);
    this.handleError('Record: Failed to start room record, already recording', { error, errorDetails });
    await loading;
  }

  @action private setTokens(signalingToken: string, centrifugeToken: string) {
    this.signalingToken = signalingToken;
    this.centrifugeToken = centrifugeToken;
  }
  @action private setLastFetchAttemptAt(time: number) {
    this.lastFetchAttemptAt = time;
  }
  @action private setLastStatusUpdateAt(time: number) {
    this.lastStatusUpdateAt = time;
  }

  /** Answers whether the service took the command. */
  private async command(
    send: () => Promise<ApiResult>,
    failure: string,
    errorText: string,
    wanted?: RecordState,
  ): Promise<boolean> {
    const { statusChanges } = this;
    this.resetError();
    const { error, errorDetails } = await send();
    // A colleague may have done the same just then, or ended the recording: that is told anyhow, and is no failure.
    const isDoneMeanwhile = statusChanges !== this.statusChanges && (this.status === wanted || ended.has(this.status));
    if (error === undefined) this.awaitNewStatus(statusChanges);
    else if (!isDoneMeanwhile) this.handleError(failure, { error, errorDetails, errorText });
    return error === undefined;
  }

  /**
   * The event of the change may be faster than the answer to the command, and a colleague may have undone it by then: then
   * there is nothing to wait for.
   */
  @action private awaitNewStatus(changesBefore: number) {
    if (this.statusChanges === changesBefore) this.isAwaitingNewStatus = true;
  }
}

/** What the service says of a failed command, where that needs an answer of its own. */
export const RecordErrorCode = {
  AlreadyRecording: 'already_recording',
  NotFound: 'record_not_found',
} as const;
export type RecordErrorCode = (typeof RecordErrorCode)[keyof typeof RecordErrorCode];

/** As much of it as every report of the service has. */
type RunningRecord = NonNullable<CallState['activeRecord']>;

interface RoomAddress {
  roomId: string;
  spaceId: string;
}

type DateValue = string | number | null | undefined;

/** The payload of the event of the room. */
export interface RecordUpdate {
  id: string;
  recordState: RecordState;
  createdAt?: DateValue;
  startedAt?: DateValue;
  duration?: number | null;
}

interface RecorderFailure {
  error: string;
  errorDetails?: ApiErrorDetails;
  errorText?: string;
}

/** In milliseconds; nothing for what is no date. */
function toTime(date: DateValue): number | undefined {
  if (!date) return undefined;
  const time = new Date(date).getTime();
  return Number.isNaN(time) ? undefined : time;
}
