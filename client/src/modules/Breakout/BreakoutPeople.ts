import { action, compareShallow, computed, observable, observableRef } from 'mobx';
import type { BreakoutRoom } from '../Api/families/RoomApi.ts';
import type { Peer } from '../Peers/Peer.ts';
import { BreakoutSessionState } from '#shared/rooms.ts';
import { BreakoutRoomsDraft, type DraftRoom } from './BreakoutRoomsDraft.ts';
import { BreakoutRoomsLocalStorage, type RememberedRoom } from './BreakoutRoomsLocalStorage.ts';
import { fillByCount, shuffle, spreadEvenly } from './distributions.ts';

/** Somebody in the parent room, who has a peer then, or in one of its breakout rooms. */
export interface BreakoutParticipant {
  readonly id: string;
  readonly name: string;
  readonly image?: string | null;
  readonly clientUniqueId?: string;
  readonly peer?: Peer;
}

export interface BreakoutRoomGroup {
  room: DraftRoom;
  participants: BreakoutParticipant[];
}

/** Who is in the parent room and in its breakout rooms, and how the moderator distributes them. */
export abstract class BreakoutPeople {
  @observable accessor sessionState: BreakoutSessionState = BreakoutSessionState.Initializing;
  @observableRef accessor peerParticipants: ReadonlyMap<string, BreakoutParticipant> = new Map();
  @observableRef accessor breakoutRoomParticipants: ReadonlyMap<string, BreakoutParticipant> = new Map();
  /** Where people go again when they come back: as the last session had it, or the moderator since. */
  @observableRef accessor lastSessionRooms: RememberedRoom[] | null;
  readonly store = new BreakoutRoomsDraft();
  protected readonly localStorage = new BreakoutRoomsLocalStorage();

  constructor() {
    this.lastSessionRooms = this.localStorage.getData().rooms ?? null;
  }

  @computed get participants(): ReadonlyMap<string, BreakoutParticipant> {
    return new Map([...this.breakoutRoomParticipants, ...this.peerParticipants]);
  }
  @computed get participantGroups(): BreakoutRoomGroup[] {
    return this.store.breakoutRooms.map((room) => ({
      room,
      participants: room.participantIds.flatMap((id) => this.participants.get(id) ?? []),
    }));
  }
  /** During a session everybody who stayed in the parent room. */
  @computed get unassignedParticipants(): BreakoutParticipant[] {
    if (this.sessionState === BreakoutSessionState.Started) return [...this.peerParticipants.values()];
    return [...this.participants.values()].filter(({ id }) => !this.store.participantsRoom.has(id));
  }
  @computed({ equals: compareShallow }) get participantsToDistribute(): string[] {
    return this.filterAdminsFromIds(this.unassignedParticipants.map(({ id }) => id));
  }
  /** Moderators first and this one before the others, then as they came; people in breakout rooms follow. */
  @computed get sortedParticipants(): BreakoutParticipant[] {
    const rank = ({ peer }: BreakoutParticipant) => {
      if (!peer?.isModerator) return 2;
      return peer.isMe ? 0 : 1;
    };
    const arrival = ({ peer }: BreakoutParticipant) => peer?.loginDate.getTime() ?? Number.MAX_SAFE_INTEGER;
    return [...this.participants.values()].toSorted((a, b) => rank(a) - rank(b) || arrival(a) - arrival(b));
  }

  findParticipantBreakoutRoom(participantId: string): DraftRoom | null {
    return this.store.findBreakoutRoom(this.store.participantsRoom.get(participantId));
  }

  @action setSessionState(state: BreakoutSessionState) {
    this.sessionState = state;
  }

  @action setPeers(peers: readonly Peer[]) {
    if (this.sessionState === BreakoutSessionState.Initializing) return;
    const people = peers.filter(({ appData }) => !appData.isScreensharingPeer);
    this.peerParticipants = new Map(people.map((peer) => [peer.peerId, participantOf(peer)]));
    this.forgetReturned();
    this.distributeParticipants();
  }

  /** Takes over where the service sees people. Without a session the rooms that it sees empty stay as planned. */
  @action protected updateBreakoutRooms(items: readonly BreakoutRoom[]) {
    const isStarted = this.sessionState === BreakoutSessionState.Started;
    const seen = items.map(({ participants = [] }) => withoutDoubles(participants));
    const listed = new Map(seen.flat().map((participant) => [participant.id, participant]));
    // Until the service has rooms, those of the draft stand for them.
    const { breakoutRooms: drafted } = this.store;
    const isFirstTime = drafted.every(({ alias }) => !alias);
    const plannedFor = (roomId: string, index: number) => {
      const room = isFirstTime ? drafted[index] : this.store.findBreakoutRoom(roomId);
      return room?.participantIds.filter((id) => !listed.has(id)) ?? [];
    };

    this.breakoutRoomParticipants = listed;
    this.store.mergeBreakoutRooms(
      items.map(({ id: roomId, alias }, index) => {
        const participantIds = seen[index]!.map(({ id }) => id);
        return {
          roomId,
          alias,
          participantIds: participantIds.length || isStarted ? participantIds : plannedFor(roomId, index),
        };
      }),
    );
    this.forgetReturned();
    if (isStarted) this.persistLastSessionRoomsSnapshot();
    else this.distributeParticipants();
  }

  /**
   * Spreads those who have no room, or all who have one when `isShuffle`. A count of 0 spreads them evenly. With too few
   * rooms for the count nobody moves, and the distribution waits for the moderator's decision.
   */
  @action distribute(countPerRoom: number, isShuffle = false, withPending = false) {
    const { store } = this;
    const { distributionManager: manager } = store;
    const participantIds = this.getParticipantIdsForDistribution(isShuffle, withPending);

    const isInsufficient =
      countPerRoom > 0 && Math.ceil(participantIds.length / countPerRoom) > store.breakoutRooms.length;
    manager.setInsufficientRooms(isInsufficient);
    if (isInsufficient) {
      manager.setDistributionParams(participantIds, countPerRoom);
      return;
    }
    if (isShuffle || manager.pendingDistributionParticipants.length) store.resetBreakoutRooms();
    const order = shuffle(participantIds);
    store.setRooms(
      countPerRoom ? fillByCount(store.breakoutRooms, order, countPerRoom) : spreadEvenly(store.breakoutRooms, order),
    );
    manager.setDistributionParams([], 0);
    this.persistLastSessionRoomsSnapshot();
  }

  /** Another parent room has rooms and a session of its own. */
  @action protected forgetRooms() {
    this.sessionState = BreakoutSessionState.Initializing;
    this.breakoutRoomParticipants = new Map();
    this.store.setRooms([]);
  }

  @action resetLastSessionRooms() {
    this.lastSessionRooms = null;
    this.localStorage.updateData({ rooms: undefined, breakoutRoom: undefined });
  }

  @action protected persistLastSessionRoomsSnapshot() {
    const rooms = this.participantGroups.map(({ room, participants }) => ({
      roomId: room.roomId,
      clientUniqueIds: participants.flatMap((participant) => clientUniqueIdOf(participant) || []),
    }));
    this.lastSessionRooms = rooms;
    this.localStorage.updateData({ rooms });
  }

  /** Puts those who came back into the rooms where they were. */
  @action protected distributeParticipants() {
    const { lastSessionRooms, store } = this;
    if (!lastSessionRooms || this.sessionState !== BreakoutSessionState.Stopped) return;
    const assigned = new Set(store.participantsRoom.keys());
    const peers = [...this.peerParticipants.values()];
    for (const { roomId, clientUniqueIds } of lastSessionRooms) {
      const room = store.findBreakoutRoom(roomId);
      if (!room) continue;
      const returned = clientUniqueIds
        .flatMap((wanted) => peers.filter((participant) => clientUniqueIdOf(participant) === wanted))
        .map(({ id }) => id)
        // One browser may have several participants, each of which has its place once.
        .filter((id) => !assigned.has(id) && assigned.add(id));
      if (returned.length) store.setParticipants(roomId, [...room.participantIds, ...returned]);
    }
  }

  private getParticipantIdsForDistribution(isShuffle: boolean, withPending: boolean): readonly string[] {
    const { breakoutRoomsParticipantIds: assigned, pendingDistributionParticipants: pending } =
      this.store.distributionManager;
    if (isShuffle) return this.filterAdminsFromIds(assigned);
    if (withPending) return this.filterAdminsFromIds([...new Set([...assigned, ...pending])]);
    return pending.length ? this.filterAdminsFromIds(pending) : this.participantsToDistribute;
  }

  private filterAdminsFromIds(participantIds: readonly string[]): string[] {
    const { isAllAdminsInDistribution } = this.store.distributionManager;
    return participantIds.filter(
      (id) => isAllAdminsInDistribution || !this.participants.get(id)?.peer?.isPrivilegedForDistribution,
    );
  }

  /** The service may still list somebody in a breakout room who is here again. */
  private forgetReturned() {
    const present = new Set([...this.peerParticipants.values()].map(clientUniqueIdOf));
    const returned = [...this.breakoutRoomParticipants.values()].filter(
      ({ clientUniqueId }) => clientUniqueId && present.has(clientUniqueId),
    );
    if (!returned.length) return;
    const ids = new Set(returned.map(({ id }) => id));
    this.breakoutRoomParticipants = new Map([...this.breakoutRoomParticipants].filter(([id]) => !ids.has(id)));
    for (const id of ids) this.store.removeParticipant(id);
  }
}

/** Reads the peer at every access: a new name shows at once. */
function participantOf(peer: Peer): BreakoutParticipant {
  return {
    id: peer.peerId,
    get name() {
      return peer.name ?? '';
    },
    get image() {
      return peer.image;
    },
    peer,
  };
}

const clientUniqueIdOf = ({ clientUniqueId, peer }: BreakoutParticipant) =>
  clientUniqueId || peer?.appData.clientUniqueId;

/** The service lists somebody who joined anew twice for a while. */
function withoutDoubles(participants: NonNullable<BreakoutRoom['participants']>): BreakoutParticipant[] {
  const byBrowser = new Map<string, BreakoutParticipant>();
  for (const { id, name, clientUniqueId } of participants) {
    const key = clientUniqueId || id;
    if (!byBrowser.has(key)) byBrowser.set(key, { id, name, clientUniqueId });
  }
  return [...byBrowser.values()];
}
