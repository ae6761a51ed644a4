/*
 * Collects those waiting for an answer from three parts of the room into groups of one common
 * shape. Each kind knows how to find its requests, and `getRequestGroups` counts them, cuts the
 * list and drops the kinds nobody waits in. The `waitId` set here later comes back to
 * `requestAnswers`, so it must remain the id that the answer needs.
 */
import type { RoomStore } from '#modules/Room/RoomStore.ts';

export const RequestGroupType = {
  RemoteDrawing: 'remote-drawing',
  RemoteControl: 'remote-control',
  WaitingRoom: 'waiting-room',
} as const;
/**
 * The type shares its name with the object above, so one import serves for both the values and the
 * union of them.
 */
export type RequestGroupType = (typeof RequestGroupType)[keyof typeof RequestGroupType];

/** Somebody who waits for an answer. */
export interface UserRequest {
  /** Of the participant, or of the wait at the door. */
  waitId: string;
  name: string;
  image?: string;
  email?: string;
}

type Waiting = Pick<RoomStore, 'peers' | 'remoteDrawing' | 'remoteControl' | 'waitingRoomManagement'>;

interface RequestKind {
  type: RequestGroupType;
  title: 'remoteDrawing.blockTitle' | 'remoteControl.blockTitle' | 'waitingRoom.label';
  find(room: Waiting): readonly UserRequest[];
}

/**
 * The order here is the order of the groups on screen.
 */
const kinds: RequestKind[] = [
  {
    type: RequestGroupType.RemoteDrawing,
    title: 'remoteDrawing.blockTitle',
    find: ({ peers, remoteDrawing }) =>
      remoteDrawing.waitingForRemoteDrawing.map(({ drawerId }) => requestOfPeer(peers, drawerId)),
  },
  {
    type: RequestGroupType.RemoteControl,
    title: 'remoteControl.blockTitle',
    find: ({ peers, remoteControl }) =>
      remoteControl.waitingForRemoteControl.map(({ controllerId }) => requestOfPeer(peers, controllerId)),
  },
  {
    type: RequestGroupType.WaitingRoom,
    title: 'waitingRoom.label',
    find: ({ waitingRoomManagement }) => waitingRoomManagement.waitingUsers,
  },
];

/** So many of a group are drawn; the counter tells of the others. */
const MAX_SHOWN = 300;

/** The groups that have requests. */
export function getRequestGroups(room: Waiting, collapsed: ReadonlySet<RequestGroupType>) {
  return kinds
    .map(({ type, title, find }) => {
      const requests = find(room);
      // Collapsing empties only the drawn list. With 450 waiting, an open group has 300 requests
      // and a collapsed one has none, while the counter is 450 in both. The filter below goes by
      // the counter, so a collapsed group keeps its header.
      const shown = collapsed.has(type) ? [] : requests.slice(0, MAX_SHOWN);
      return { type, title, counter: requests.length, requests: shown };
    })
    .filter(({ counter }) => counter > 0);
}
export type RequestGroupInfo = ReturnType<typeof getRequestGroups>[number];

function requestOfPeer(peers: Waiting['peers'], peerId: string): UserRequest {
  // A peer missing from the map still gets a card under a placeholder name, so the request can be
  // answered.
  const peer = peers.get(peerId);
  return { waitId: peerId, name: peer?.name ?? 'Unknown participant', image: peer?.image ?? '' };
}
