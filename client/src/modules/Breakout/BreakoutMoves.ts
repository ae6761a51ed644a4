import { action, observable, observableRef } from 'mobx';
import type { BreakoutRoomsSettings } from '../Api/records.ts';
import { eventBus } from '../Bus/eventBus.ts';
import type { PeerModeration } from '../RoomCall/PeerModeration.ts';
import { AppEvent } from '#shared/busEvents.ts';
import { BreakoutMoveReason, BreakoutReturnReason } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';
import type { BreakoutRoomsLocalStorage } from './BreakoutRoomsLocalStorage.ts';

/** The room that this participant is in. */
export interface BreakoutRoomParams {
  roomId: string;
  spaceId: string;
  roomAlias: string;
  participantId: string;
  isModeratorRoomRole: boolean;
  breakoutRooms: BreakoutRoomsSettings;
  moderator: Pick<PeerModeration, 'moveParticipant'>;
  /** Only in a breakout room. */
  parentRoomId?: string;
}

/** Where this participant is, how they came there, and the ways into a breakout room and back. */
export class BreakoutMoves {
  @observableRef accessor room: BreakoutRoomParams | null = null;
  /** Why this participant changed rooms the last time. */
  @observable accessor moveReason: BreakoutMoveReason | BreakoutReturnReason | null = null;

  constructor(
    private readonly localStorage: BreakoutRoomsLocalStorage,
    /** Null while the room is not known, as between two of them. */
    private readonly getRoomParams: () => BreakoutRoomParams | null,
    private readonly isSessionStarted: () => boolean,
  ) {}

  moveToBreakoutRoom(roomId: string, alias: string, reason: BreakoutMoveReason) {
    if (roomId === this.room?.roomId) {
      logger.error('BreakoutRooms: already in breakout room', { case: 'moveToBreakoutRoom', roomId });
      return;
    }
    if (this.isInBreakoutRoom() || !this.isSessionStarted()) return;
    this.localStorage.updateData({ breakoutRoom: { id: roomId, alias } });
    this.setMoveReason(reason);
    logger.info('Breakout room: enter breakout room', { breakoutRoomId: roomId, moveReason: reason });
    void this.moveCurrentParticipant(roomId);
  }

  returnToParentRoom(reason: BreakoutReturnReason) {
    const parentRoomId = this.room?.parentRoomId;
    if (!parentRoomId) return;
    this.resetBreakoutRoom();
    this.setMoveReason(reason);
    logger.info('Breakout room: return to parent room', { parentRoomId, moveReason: reason });
    void this.moveCurrentParticipant(parentRoomId);
  }

  isInBreakoutRoom() {
    return Boolean(this.room?.parentRoomId);
  }
  /** From the parent room, in this browser. */
  isMovedToBreakoutRoom() {
    return this.isInBreakoutRoom() && this.localStorage.getParentRoomId() !== null;
  }
  isMovedToBreakoutRoomBySessionStart() {
    return this.isMovedToBreakoutRoom() && this.moveReason === BreakoutMoveReason.SessionStart;
  }
  isMovedAsModerator() {
    return this.moveReason === BreakoutMoveReason.ModeratorAction;
  }
  isReturnedByUser() {
    return this.moveReason === BreakoutReturnReason.UserAction;
  }
  isReturnedToParentRoomBySessionEnd() {
    return this.moveReason === BreakoutReturnReason.SessionOver;
  }
  shouldOpenBreakoutRoomsPanel() {
    const { room } = this;
    return room?.breakoutRooms.session?.status === 'started' && room.isModeratorRoomRole && !room.parentRoomId;
  }

  /** Looks where this participant is now. The last room stays while there is none. */
  @action syncRoom() {
    const room = this.getRoomParams();
    if (room) this.room = room;
  }
  resetBreakoutRoom() {
    this.localStorage.updateData({ breakoutRoom: undefined });
  }
  resetMoveReason() {
    this.setMoveReason(null);
  }

  /** The call changes rooms when the service tells of the move. */
  private async moveCurrentParticipant(roomId: string) {
    eventBus.post(AppEvent.MovingToRoom, { roomId });
    const room = this.getRoomParams() ?? this.room;
    if (!room) return;
    const { moderator, participantId, spaceId } = room;
    await moderator.moveParticipant({ participantId, spaceId, roomId }, ({ message }) =>
      logger.error('BreakoutRooms: moveCurrentParticipant failed', {
        case: 'moveCurrentParticipant',
        participantId,
        roomId,
        error: message,
      }),
    );
  }

  @action private setMoveReason(reason: typeof this.moveReason) {
    this.moveReason = reason;
  }
}
