import { action, computed, observable, when } from 'mobx';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { CloudRoomRecorder } from '../Record/CloudRoomRecorder.ts';
import { logger } from '../Telemetry/logger.ts';
import type { RoomStore } from './RoomStore.ts';

/**
 * Brings the stores in step with the room on the service: with every new realtime connection the service sends the
 * state of the call; when it does not, the state is loaded.
 */
export class RoomStateSync {
  @observable accessor state: 'notSynced' | 'syncing' | 'synced' = 'notSynced';

  constructor(
    readonly room: RoomStore,
    readonly recorder: CloudRoomRecorder,
  ) {
    eventBus.register(this);
  }

  @computed get isSynced() {
    return this.state === 'synced';
  }

  @subscribe(RoomEvent.RoomCentrifugeConnected)
  handleRoomCentrifugeConnected() {
    this.reset();
    void this.autoSync();
    // The state of the call doesn't tell what was changed in the room's settings while the line was lost.
    if (this.room.isRoomJoined) void this.room.catchUpWithSettings();
  }

  /** The stores that hold the state take it themselves. */
  @subscribe(RoomEvent.ActiveCallState)
  handleActiveCallStateUpdate() {
    this.setState('synced');
  }

  @subscribe(RoomEvent.UpdateRoomSettings)
  handleUpdateRoomSettings({ payload }: BusEvent<typeof RoomEvent.UpdateRoomSettings>) {
    const change = payload.room;
    // During a move the events of the room before it still come.
    const isOfAnotherRoom = change.id && this.room.id && change.id !== this.room.id;
    if (!isOfAnotherRoom) this.room.updateRoom(change);
  }

  @subscribe(RoomEvent.UpdateRoomParticipantsCount)
  handleUpdateRoomParticipantsCount({ payload }: BusEvent<typeof RoomEvent.UpdateRoomParticipantsCount>) {
    const count = payload.participantsCountInRoom;
    if (count !== undefined) this.room.setParticipantsInRoom(count);
    else logger.error('RoomCall: update participants count error, no count');
  }

  async autoSync() {
    if (this.state === 'syncing') return;
    this.setState('syncing');
    try {
      await when(() => this.isSynced, { timeout: WAIT_FOR_STATE_MS });
    } catch {
      logger.warn('Room: Did not receive room state event in time, syncing manually', { case: 'autoSync' });
      await this.manualSync();
    }
  }

  async manualSync() {
    const { room, calls, recordBroadcast } = this.room;
    if (!room) {
      logger.warn('Room: No room info', { case: 'manualSync' });
      return;
    }
    this.setState('syncing');
    await Promise.allSettled([
      this.recorder.loadCurrentRecord({ roomId: room.id, spaceId: room.spaceId }),
      recordBroadcast.loadCurrentBroadcastInfo(),
      calls.fetchActiveCallData(),
    ]);
    this.setState('synced');
  }

  reset() {
    this.setState('notSynced');
  }

  dispose() {
    this.reset();
    eventBus.unregister(this);
  }

  @action private setState(state: typeof this.state) {
    this.state = state;
  }
}

const WAIT_FOR_STATE_MS = 5000;
