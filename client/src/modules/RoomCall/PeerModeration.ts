import type { RoomStore } from '../Room/RoomStore.ts';

/** What a moderator does with the other participants. */
export class PeerModeration {
  constructor(readonly room: RoomStore) {}
}
