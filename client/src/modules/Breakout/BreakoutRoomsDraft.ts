import { action, computed, observable, observableRef } from 'mobx';
import { randomUuid } from '#shared/identifiers.ts';
import { BreakoutRoomsLimit } from '#shared/rooms.ts';
import { DistributionManager } from './DistributionManager.ts';
import { findLeastFilled } from './distributions.ts';

export interface DraftRoom {
  /** The service's id once the room exists there. */
  readonly roomId: string;
  /** Absent while the room exists only here. */
  readonly alias?: string;
  readonly participantIds: readonly string[];
}

/** The moderator's list of breakout rooms and of who goes where. A participant is in one room at most. */
export class BreakoutRoomsDraft {
  /** In the order in which they are shown. A change brings new records. */
  @observableRef accessor breakoutRooms: readonly DraftRoom[] = [];
  @observable accessor maxRoomsLimit: number = BreakoutRoomsLimit.MaxRooms;
  readonly defaultRoomsCount = 6;
  readonly distributionManager = new DistributionManager(this);

  /** The id of everybody's room. */
  @computed get participantsRoom(): ReadonlyMap<string, string> {
    return new Map(
      this.breakoutRooms.flatMap(({ roomId, participantIds }) => participantIds.map((id) => [id, roomId])),
    );
  }
  get hasAnyParticipants() {
    return this.participantsRoom.size > 0;
  }

  /** The same ids every time: people find their places in them again. */
  @action createDefaultBreakoutRooms(parentRoomId: string) {
    this.setRooms(
      Array.from({ length: this.defaultRoomsCount }, (_, index) => createRoom(`${parentRoomId}/${index + 1}`)),
    );
  }

  /**
   * Takes over the service's rooms. Rooms that exist only here follow them, except those that stood for the service's
   * rooms until the first time.
   */
  @action mergeBreakoutRooms(rooms: readonly DraftRoom[]) {
    const keepsOwn = rooms.length === 0 || this.breakoutRooms.some(({ alias }) => alias);
    this.setRooms([...rooms, ...(keepsOwn ? this.findNotCreatedRooms() : [])]);
  }

  /** Gives the rooms that existed only here what the service calls them now. */
  @action updateBreakoutRooms(created: readonly { id: string; alias: string }[]) {
    const own = this.findNotCreatedRooms();
    if (own.length !== created.length) throw new Error('Update rooms data invalid');
    this.setRooms(
      this.breakoutRooms.map((room) => {
        const match = created[own.indexOf(room)];
        return match ? { ...room, roomId: match.id, alias: match.alias } : room;
      }),
    );
  }

  findBreakoutRoom(roomId: string | undefined): DraftRoom | null {
    return this.breakoutRooms.find((room) => room.roomId === roomId) ?? null;
  }
  findNotCreatedRooms(): DraftRoom[] {
    return this.breakoutRooms.filter(({ alias }) => !alias);
  }
  /** The last one when nobody is in it, else the one with the fewest people. */
  findRoomToDelete(): DraftRoom | null {
    const last = this.breakoutRooms.at(-1);
    return (last?.participantIds.length ? findLeastFilled(this.breakoutRooms) : last) ?? null;
  }

  @action addBreakoutRoom() {
    if (this.breakoutRooms.length >= this.maxRoomsLimit) throw new Error('Too many breakout rooms');
    this.setRooms([...this.breakoutRooms, createRoom(randomUuid())]);
  }
  @action deleteBreakoutRoom(roomId: string) {
    if (this.breakoutRooms.length <= BreakoutRoomsLimit.MinRooms) throw new Error('Too few breakout rooms');
    this.requireRoom(roomId);
    this.setRooms(this.breakoutRooms.filter((room) => room.roomId !== roomId));
  }

  /** Nobody is in any room then. */
  @action resetBreakoutRooms() {
    this.setRooms(this.breakoutRooms.map((room) => ({ ...room, participantIds: [] })));
  }
  @action setParticipants(roomId: string, participantIds: readonly string[]) {
    this.requireRoom(roomId);
    this.setRooms(this.breakoutRooms.map((room) => (room.roomId === roomId ? { ...room, participantIds } : room)));
  }
  @action removeParticipant(participantId: string) {
    const room = this.findBreakoutRoom(this.participantsRoom.get(participantId));
    if (!room) return;
    const others = room.participantIds.filter((id) => id !== participantId);
    this.setParticipants(room.roomId, others);
  }
  @action moveParticipant(roomId: string, participantId: string) {
    this.requireRoom(roomId);
    this.removeParticipant(participantId);
    this.setParticipants(roomId, [...this.requireRoom(roomId).participantIds, participantId]);
  }

  @action setRooms(rooms: readonly DraftRoom[]) {
    this.breakoutRooms = rooms;
  }
  @action setMaxRoomsLimit(limit: number) {
    this.maxRoomsLimit = limit;
  }

  private requireRoom(roomId: string): DraftRoom {
    const room = this.findBreakoutRoom(roomId);
    if (!room) throw new Error('Room not found');
    return room;
  }
}

const createRoom = (roomId: string): DraftRoom => ({ roomId, participantIds: [] });
