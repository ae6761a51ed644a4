import type { RoomStore } from '../Room/RoomStore.ts';

/** The access links of the current room and the one that this person came with. */
export class RoomAccessLinks {
  constructor(
    readonly room: RoomStore,
  ) {}
}
