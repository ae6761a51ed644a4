import { action, computed, observableRef } from 'mobx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { BreakoutRoomsLocalStorage } from '../Breakout/BreakoutRoomsLocalStorage.ts';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { type ActiveCall, type ActiveCallData, type CallState, callStateSchema } from '../OutsideData/activeCall.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { addDiagnostics } from '#shared/diagnostics.ts';
import { readFromOthers } from '#shared/schemas.ts';
import { logger } from '../Telemetry/logger.ts';
import { CallLimit } from './CallLimit.ts';
import type { RoomStore } from './RoomStore.ts';

/** What the service reports of the running call. It keeps the last report after the call. */
export class CallsStore {
  @observableRef accessor activeCall: ActiveCall | null = null;
  @observableRef accessor callData: ActiveCallData | null = null;
  /** Keys of texts. */
  @observableRef accessor errors: readonly string[] = [];
  readonly callLimit: CallLimit;
  private readonly breakoutMemory = new BreakoutRoomsLocalStorage();

  constructor(readonly room: RoomStore) {
    this.callLimit = new CallLimit(this, room);
    eventBus.register(this);
  }

  @computed get callId() {
    return this.activeCall?.id ?? this.callData?.callId;
  }

  /** When the meeting began of which this call is a part: a breakout room's call belongs to that of the main room. */
  get meetingStartedAt(): string | undefined {
    const { parentRoomId, callStartedAt } = this.breakoutMemory.getData();
    const isPart = Boolean(parentRoomId) && parentRoomId === this.room.parentRoomId;
    return (isPart && callStartedAt) || this.activeCall?.startedAt;
  }

  /** Never fails: what went wrong stands in `errors` or in the log. */
  async fetchActiveCallData() {
    const { spaceId, id } = this.room;
    if (!spaceId || !id) return;
    const { data, error } = await pelQuintApiClient.calls.fetchActiveCallData(spaceId, id);
    if (error) this.handleError('calls.callLoadError');
    else this.take(readFromOthers('call state', callStateSchema, data) ?? {}, 'Calls: No active call data');
  }

  @subscribe(RoomEvent.ActiveCallState)
  handleActiveCallStateUpdate({ payload }: BusEvent<typeof RoomEvent.ActiveCallState>) {
    this.take(payload, 'Calls: No active call data in event');
  }

  @action
  @subscribe(RoomEvent.RestrictionsUpdated)
  handleRestrictionsUpdated({ payload }: BusEvent<typeof RoomEvent.RestrictionsUpdated>) {
    if (!this.callData || this.callData.callId !== payload.callId) return;
    this.callData = { ...this.callData, restrictions: payload.restrictions };
  }

  @action setActiveCallData(activeCall: ActiveCall, callData: ActiveCallData) {
    this.activeCall = activeCall;
    this.callData = callData;
    // After an outage there may be no call to ask for until somebody is back in it.
    this.resetError('calls.callLoadError');
    if (!this.room.parentRoomId) this.breakoutMemory.updateData({ callStartedAt: activeCall.startedAt });
    addDiagnostics({ callId: this.callId });
  }

  @action handleError(key: string) {
    this.errors = [...this.errors, key];
  }

  @action resetError(key: string) {
    this.errors = this.errors.filter((error) => error !== key);
  }

  dispose() {
    this.callLimit.dispose();
    eventBus.unregister(this);
  }

  private take({ activeCall, activeCallData }: CallState, failureMessage: string) {
    if (activeCall && activeCallData) this.setActiveCallData(activeCall, activeCallData);
    else logger.warn(failureMessage, { hasCall: Boolean(activeCall), hasCallData: Boolean(activeCallData) });
  }
}
