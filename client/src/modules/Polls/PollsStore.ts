import type { RoomStore } from '../Room/RoomStore.ts';
import type { UserStore } from '../User/UserStore.ts';

/** The polls of the room. */
export class PollsStore {
  constructor(
    readonly room: RoomStore,
    readonly userStore: UserStore,
  ) {}

  // Nobody asks anything yet.
  readonly currentPoll: { readonly id: unknown } | null = null;
}
