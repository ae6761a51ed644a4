import type { AuthStore } from '../Auth/AuthStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** A web page in a tile. */
export class EmbeddedContent {
  readonly isStartedByMe: boolean = false;

  constructor(
    readonly room: RoomStore,
    readonly authStore: AuthStore,
  ) {}

  // No page opens yet.
  async stopEmbeddedContent() {}
}
