/*
 * Maps each request type to the room store calls that approve or reject one request or the whole
 * group. The buttons look up their handlers by type and pass the room and, for a single request,
 * its `waitId`. What that id means differs by type: a drawer, a controller or an entry of the
 * waiting room.
 */
import type { RoomStore } from '#modules/Room/RoomStore.ts';
import { RequestGroupType } from './requestGroups.ts';

/**
 * Results are `unknown` because the stores return different things and the buttons discard them.
 */
interface Answers {
  approve(room: RoomStore, waitId: string): unknown;
  reject(room: RoomStore, waitId: string): unknown;
  approveAll(room: RoomStore): unknown;
  rejectAll(room: RoomStore): unknown;
}

/** What the buttons beside a request and those of its whole group do. */
export const requestAnswers: Record<RequestGroupType, Answers> = {
  [RequestGroupType.RemoteDrawing]: {
    // The drawings are looked up at the press, so all those waiting from this drawer are answered
    // together. If none is left, an empty list is passed on.
    approve: (room, drawerId) => room.remoteDrawing.acceptDrawingRequestFor(drawingsOf(room, drawerId)),
    reject: (room, drawerId) => rejectDrawing(room, drawingsOf(room, drawerId)),
    approveAll: ({ remoteDrawing }) => remoteDrawing.acceptDrawingRequestFor(remoteDrawing.waitingForRemoteDrawing),
    rejectAll: (room) => rejectDrawing(room, room.remoteDrawing.waitingForRemoteDrawing),
  },
  // Another may ask by the time of the press: the answer is for the one on the card.
  [RequestGroupType.RemoteControl]: {
    // If the card shows 'a' but the controller is 'b' by then, the comparison gives false and
    // nothing is accepted. The group buttons below carry no id and answer whoever is asking at
    // that moment.
    approve: ({ remoteControl }, id) => remoteControl.controllerId === id && remoteControl.acceptControl(),
    reject: (room, id) => room.remoteControl.controllerId === id && rejectControl(room),
    approveAll: ({ remoteControl }) => remoteControl.acceptControl(),
    rejectAll: (room) => rejectControl(room),
  },
  [RequestGroupType.WaitingRoom]: {
    approve: ({ waitingRoomManagement }, id) => waitingRoomManagement.allowParticipantEnterRoom(id),
    reject: ({ waitingRoomManagement }, id) => waitingRoomManagement.declineParticipantEnterRoom(id),
    approveAll: ({ waitingRoomManagement }) => waitingRoomManagement.allowEverybodyEnterRoom(),
    rejectAll: ({ waitingRoomManagement }) => waitingRoomManagement.declineEverybodyEnterRoom(),
  },
};

type Drawings = RoomStore['remoteDrawing']['waitingForRemoteDrawing'];

const drawingsOf = ({ remoteDrawing }: RoomStore, wanted: string) =>
  remoteDrawing.waitingForRemoteDrawing.filter(({ drawerId }) => drawerId === wanted);

const rejectDrawing = ({ remoteDrawing }: RoomStore, drawings: Drawings) =>
  remoteDrawing.rejectDrawingRequestFor(drawings, 'user_reject');

function rejectControl({ remoteControl }: RoomStore) {
  const { controllerId, controlledId } = remoteControl;
  // Both ids are needed for the call; with either one missing, rejecting does nothing.
  if (controllerId && controlledId) return remoteControl.rejectControl(controllerId, controlledId, 'user_reject');
  return undefined;
}
