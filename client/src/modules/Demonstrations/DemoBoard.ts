import type { AuthStore } from '../Auth/AuthStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** An online whiteboard in a tile. */
export class DemoBoard {
  // No board opens yet.
  readonly isStartedByMe: boolean = false;
  readonly slot: { readonly slotId: string } | null = null;

  constructor(
    readonly room: RoomStore,
    readonly authStore: AuthStore,
  ) {}

  async stopBoard() {}
}
