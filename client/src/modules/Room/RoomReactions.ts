import type { RoomStore } from './RoomStore.ts';

/** Reactions that participants send to everybody. */
export class RoomReactions {
  constructor(readonly room: RoomStore) {}
}
