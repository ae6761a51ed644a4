import type { RoomStore } from '../Room/RoomStore.ts';

/** The people who wait to be let in. */
export class WaitingRoomManagement {
  constructor(readonly room: RoomStore) {}
}
