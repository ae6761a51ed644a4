/*
 * Connects the breakout store to the root store and hands out one instance at a time. The atom
 * ties observers to the instance: `getInstance` reports a read, `dispose` reports a change, and
 * whoever observed the old store runs again and gets a new one.
 */
import { createAtom, untracked } from 'mobx';
import { rootStore } from '../Root/RootStore.ts';
import type { BreakoutRoomParams } from './BreakoutMoves.ts';
import { BreakoutRoomsStore } from './BreakoutRoomsStore.ts';

/** The one store of the breakout rooms, made when somebody first asks for it. */
class BreakoutRoomsHolder {
  private instance: BreakoutRoomsStore | null = null;
  /** Whoever read the store reads its successor after it was disposed. */
  private readonly disposal = createAtom('BreakoutRoomsStore disposal');

  getInstance(): BreakoutRoomsStore {
    this.disposal.reportObserved();
    // Creation reads observables. Untracked, they don't become dependencies of the observer that
    // happened to ask first.
    this.instance ??= untracked(createBreakoutRoomsStore);
    return this.instance;
  }

  dispose() {
    this.instance?.dispose();
    this.instance = null;
    // Comes last, since observers may run at once and must find the instance gone.
    this.disposal.reportChanged();
  }
}

export const breakoutRoomsStore = new BreakoutRoomsHolder();

function createBreakoutRoomsStore() {
  const { roomStore, pelQuintApiClient } = rootStore;
  return new BreakoutRoomsStore({
    roomApi: pelQuintApiClient.room,
    getPeers: () => roomStore.participantPeers,
    getRoomParams,
    isInCall: () => roomStore.isRoomInfoLoaded && roomStore.isRoomJoined,
    getAccessLinkId: (roomId) => roomStore.accessLinks.getAccessLinkId({ roomId }),
  });
}

function getRoomParams(): BreakoutRoomParams | null {
  const { participantStore, roomStore } = rootStore;
  const { id: roomId, spaceId, roomAlias, parentRoomId, breakoutRooms, roomCall } = roomStore;
  const { id: participantId, canModerateRoom } = participantStore;
  // A partly loaded room counts as none, so the store never sees params with some of these values
  // absent.
  if (!roomId || !spaceId || !roomAlias || !participantId || !breakoutRooms || !roomCall) return null;
  return {
    roomId,
    spaceId,
    roomAlias,
    participantId,
    isModeratorRoomRole: canModerateRoom,
    breakoutRooms,
    moderator: roomCall.moderation,
    parentRoomId: parentRoomId ?? undefined,
  };
}
