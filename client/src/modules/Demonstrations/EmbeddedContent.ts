import type { AuthStore } from '../Auth/AuthStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** A web page in a tile. */
export class EmbeddedContent {
  readonly isStartedByMe: boolean = false;
  readonly hasSlot: boolean = false;
  readonly canStartEmbeddedContent: boolean = false;
  readonly canStopEmbeddedContent: boolean = false;
  readonly isStarting: boolean = false;
  readonly isStopping: boolean = false;

  constructor(
    readonly room: RoomStore,
    readonly authStore: AuthStore,
  ) {}

  // No page opens yet.
  async stopEmbeddedContent() {}
  openDialog() {}
}
