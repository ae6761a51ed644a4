import { action, computed, observable, observableRef, runInAction, when } from 'mobx';
import type { ApiFailure, ApiResult } from '../Api/catchApiErrors.ts';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { RecordEvent } from '#shared/busEvents.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { logger } from '../Telemetry/logger.ts';
import { RecordState } from './RecordState.ts';
import type { RecordStore } from './RecordStore.ts';

/**
 * Has the service send the call on to another service. The address there is remembered for the call; the stream key, a
 * secret, stays in the memory of the page and leaves it only with the request to start.
 */
export class RecordBroadcast {
  @observable accessor error: string | null = null;
  /** The key of the text that tells why it does not start or stop. */
  @observable accessor errorText: string | null = null;
  @observable accessor isBusy = false;
  @observable accessor status: BroadcastStatus = RecordState.Idle;
  /** The last one broke off, and none has been asked for since. */
  @observable accessor hasFailed = false;
  @observableRef accessor broadcastInfo: RecordBroadcastInfo | null = null;
  @observableRef accessor savedSettings: SettingsOfCall | null = null;
  /** This client has asked for it, be it that it has yet to start. */
  @observable accessor isMine = false;
  readonly localStorageKey = 'zk-record-broadcast';

  constructor(
    readonly room: Pick<RoomStore, 'id' | 'spaceId' | 'calls'>,
    readonly recorder: Pick<RecordStore, 'isRecording' | 'cloudRoomRecorder'>,
    readonly participant: Pick<ParticipantStore, 'canUseRecordBroadcasting'>,
  ) {
    eventBus.register(this);
  }

  @computed get isReady() {
    return this.status === RecordState.Idle || this.status === RecordState.Stopped;
  }
  @computed get isStarted() {
    return this.status === RecordState.Recording;
  }
  @computed get isStartedByMe() {
    return this.isStarted && this.isMine;
  }
  @computed get canStart() {
    return !this.isBusy && this.isReady;
  }
  @computed get canStop() {
    return !this.isBusy && this.isStarted;
  }
  @computed get hasSavedSettings() {
    return Boolean(this.savedSettings?.rtmpUrl && this.savedSettings.rtmpSecret);
  }

  /** Ends a running recording first, and starts nothing when that does not end in time or the person moves meanwhile. */
  @lock()
  async startBroadcast(rtmpUrl: string, rtmpSecret: string) {
    this.resetError();
    this.setIsMine(false);
    runInAction(() => (this.hasFailed = false));
    const { id: roomId, spaceId } = this.room;
    if (this.recorder.isRecording && roomId && spaceId) {
      const { cloudRoomRecorder } = this.recorder;
      await cloudRoomRecorder.stopRecord({ roomId, spaceId });
      try {
        await when(() => cloudRoomRecorder.isReady, { timeout: WAIT_FOR_END_MS });
        await when(() => this.isReady, { timeout: WAIT_FOR_END_MS });
        // The talk of a group is not meant for those outside.
        if (this.room.id !== roomId) throw new Error('Moved to another room');
      } catch (error) {
        logger.error('RecordBroadcast: no start after the recording', { case: 'startBroadcast', error });
        runInAction(() => (this.errorText = START_ERROR));
        return;
      }
    }
    eventBus.post(RecordEvent.RecordBroadcastStart, { roomId, spaceId, rtmpUrl });
    const { status } = this;
    this.setIsMine(true);
    const { error } = await this.request('startBroadcast', (address) =>
      pelQuintApiClient.recordBroadcast.start({ ...address, rtmpUrl, rtmpSecret }),
    );
    // It may have broken off before the answer: then nothing more comes. Nor need it where one was running before.
    if (error === undefined && (!this.isMine || status === RecordState.Recording)) return;
    if (error !== undefined) this.setIsMine(false);
    this.expectChange(status, error, START_ERROR);
  }

  @lock()
  async stopBroadcast() {
    this.resetError();
    const { status } = this;
    const { error } = await this.request('stopBroadcast', (address) => pelQuintApiClient.recordBroadcast.stop(address));
    this.expectChange(status, error, 'records.broadcast.stopError');
  }

  @lock()
  async loadCurrentBroadcastInfo() {
    if (!this.participant.canUseRecordBroadcasting) return;
    const { data } = await this.request('loadCurrentBroadcastInfo', (address) =>
      pelQuintApiClient.recordBroadcast.getCurrent(address),
    );
    if (data) this.setBroadcastInfo(data);
  }

  async startBroadcastWithSavedSettings() {
    const { savedSettings } = this;
    if (!savedSettings || !this.hasSavedSettings) throw new Error('No broadcast settings');
    await this.startBroadcast(savedSettings.rtmpUrl, savedSettings.rtmpSecret);
  }

  /** Throws outside a call. */
  @action saveBroadcastSettingsForActiveCall({ rtmpUrl, rtmpSecret }: RecordBroadcastSettings) {
    const { callId } = this.room.calls;
    if (!callId) {
      logger.error('RecordBroadcast: No active call', { case: 'saveBroadcastSettingsForActiveCall' });
      throw new Error('No active call');
    }
    this.remember({ callId, rtmpUrl });
    this.savedSettings = { callId, rtmpUrl, rtmpSecret };
  }

  @action setBroadcastInfo(info: RecordBroadcastInfo) {
    this.begin();
    this.broadcastInfo = info;
    this.savedSettings = this.loadSettings(info.callId);
  }

  @subscribe(RoomEvent.RoomStreaming)
  @action
  handleRoomStreaming({ payload: { recordState } }: BusEvent<typeof RoomEvent.RoomStreaming>) {
    logger.info('RecordBroadcast: state changed', { recordState });
    if (recordState === RecordState.Recording) this.begin();
    if (!endStates.has(recordState)) return;
    this.isMine = false;
    if (recordState === RecordState.Failed) this.hasFailed = true;
    this.status = RecordState.Stopped;
  }

  @subscribe(RoomEvent.ActiveCallState)
  handleActiveCallStateUpdate({ payload }: BusEvent<typeof RoomEvent.ActiveCallState>) {
    if (payload.activeStreaming) this.setBroadcastInfo(payload.activeStreaming);
    else if (payload.activeStreaming === null) this.reset();
  }

  @action resetError() {
    this.error = null;
    this.errorText = null;
  }

  @action reset() {
    this.resetError();
    this.broadcastInfo = null;
    this.status = RecordState.Idle;
    this.savedSettings = null;
    this.isMine = false;
    this.isBusy = false;
  }

  dispose() {
    this.reset();
  }

  private async request<Answer extends object>(
    name: string,
    send: (address: { roomId: string; spaceId: string }) => Promise<ApiResult<Answer>>,
  ): Promise<ApiResult<Answer>> {
    const { id: roomId, spaceId } = this.room;
    if (!roomId || !spaceId) {
      const error = 'RecordBroadcast: roomId and spaceId are required';
      logger.error(error, { case: name });
      return { error } as ApiFailure & { [Field in keyof Answer]?: undefined };
    }
    const answer = await send({ roomId, spaceId });
    const { error, errorDetails } = answer as ApiFailure;
    if (error !== undefined && errorDetails?.errorCode !== RecordBroadcastErrorCode.NotFound) {
      // The text alone: the request that hangs on the details holds the stream key.
      logger.error('RecordBroadcast: request error', { case: name, error });
      runInAction(() => (this.error = error));
    }
    return answer;
  }

  @action private begin() {
    this.status = RecordState.Recording;
    this.hasFailed = false;
  }

  /** The event of the change may be faster than the answer to the request: then nothing is pending any more. */
  @action private expectChange(previous: BroadcastStatus, error: string | undefined, errorText: string) {
    if (error !== undefined) this.errorText = errorText;
    else if (this.status === previous) this.status = RecordState.Pending;
  }

  @action private setIsMine(isMine: boolean) {
    this.isMine = isMine;
  }

  /** The address comes back after a reload, the key does not. */
  private loadSettings(callId: string): SettingsOfCall | null {
    const stored = getLocalStorageItem<Partial<SettingsOfCall>>(this.localStorageKey);
    // A key that got into the storage some time ago does not stay there.
    if (stored?.rtmpSecret) this.remember({ callId: stored.callId, rtmpUrl: stored.rtmpUrl });
    if (!stored || stored.callId !== callId) return null;
    const known = this.savedSettings?.callId === callId ? this.savedSettings.rtmpSecret : '';
    return { callId, rtmpUrl: stored.rtmpUrl ?? '', rtmpSecret: known || (stored.rtmpSecret ?? '') };
  }

  private remember(settings: Partial<Omit<SettingsOfCall, 'rtmpSecret'>>) {
    setLocalStorageItem(this.localStorageKey, settings);
  }
}

export interface RecordBroadcastSettings {
  rtmpUrl: string;
  /** The stream key. */
  rtmpSecret: string;
}

/** The running restream, as the service describes it. */
export interface RecordBroadcastInfo {
  callId: string;
  [field: string]: unknown;
}

export const RecordBroadcastErrorCode = {
  /** Nothing is being sent on. */
  NotFound: 'active_rtmp_streaming_not_found',
} as const;
export type RecordBroadcastErrorCode = (typeof RecordBroadcastErrorCode)[keyof typeof RecordBroadcastErrorCode];

type BroadcastStatus = 'idle' | 'pending' | 'recording' | 'stopped';

interface SettingsOfCall extends RecordBroadcastSettings {
  callId: string;
}

const WAIT_FOR_END_MS = 5000;
const START_ERROR = 'records.broadcast.startError';

const endStates = new Set<RecordState>([
  RecordState.Paused,
  RecordState.Stopped,
  RecordState.Failed,
  RecordState.Deleted,
  RecordState.Aborted,
]);
