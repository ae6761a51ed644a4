import { action, computed, observable, reaction, when } from 'mobx';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { CloudRoomRecorder } from '../Record/CloudRoomRecorder.ts';
import { RoomRole } from '#shared/roles.ts';
import { sleep } from '#shared/timing.ts';
import { logger } from '../Telemetry/logger.ts';
import type { RoomStore } from './RoomStore.ts';

/**
 * Brings the stores in step with the room on the service: with every new realtime connection the service sends the
 * state of the call; when it does not, the state is loaded.
 */
export class RoomStateSync {
  @observable accessor state: 'notSynced' | 'syncing' | 'synced' = 'notSynced';
  /** The own role that the stores have heard of last. */
  private toldRole: RoomRole | undefined;
  private readonly stopFollowingRole: () => void;

  constructor(
    readonly room: RoomStore,
    readonly recorder: CloudRoomRecorder,
  ) {
    eventBus.register(this);
    this.stopFollowingRole = reaction(
      () => this.room.myPeer?.appData.roleInRoom,
      (role) => role && void this.tellOwnRole(role),
      { name: 'RoomStateSync own role' },
    );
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

  @subscribe(RoomEvent.UpdateTemporaryRoleForParticipant)
  handleUpdateTemporaryRoleForParticipant({ payload }: BusEvent<typeof RoomEvent.UpdateTemporaryRoleForParticipant>) {
    const { participantId, role, originalRoomRole } = payload;
    if (participantId === this.room.myPeer?.peerId) this.toldRole = role ?? originalRoomRole ?? undefined;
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
    this.stopFollowingRole();
    eventBus.unregister(this);
  }

  /** The call always knows who has which role. When no event tells of a new one, it came while the line was lost. */
  private async tellOwnRole(role: RoomRole) {
    this.toldRole ??= role;
    if (this.toldRole === role) return;
    await sleep(WAIT_FOR_ROLE_MS);
    const { myPeer } = this.room;
    if (this.toldRole === role || myPeer?.appData.roleInRoom !== role) return;
    // These two are only ever given. The peer's own word for it may be older than its role when it has joined again.
    const isGiven = role === RoomRole.CoModerator || role === RoomRole.Speaker;
    eventBus.post(RoomEvent.UpdateTemporaryRoleForParticipant, {
      participantId: myPeer.peerId,
      role: isGiven ? role : null,
      originalRoomRole: role,
    });
  }

  @action private setState(state: typeof this.state) {
    this.state = state;
  }
}

const WAIT_FOR_STATE_MS = 5000;
const WAIT_FOR_ROLE_MS = 3000;
