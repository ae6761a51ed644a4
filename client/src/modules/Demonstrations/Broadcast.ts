import type { AuthStore } from '../Auth/AuthStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** A video from another site, watched together. */
export class Broadcast {
  // Nothing is broadcast yet.
  readonly isStartedByMe: boolean = false;

  constructor(
    readonly room: RoomStore,
    readonly authStore: AuthStore,
  ) {}

  async stopBroadcast() {}
}
