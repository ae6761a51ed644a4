import type { AuthStore } from '../Auth/AuthStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { DemoSlotType } from '../Shared/ui.ts';

/** An online whiteboard in a tile. */
export class DemoBoard {
  // No board opens yet.
  readonly isStartedByMe: boolean = false;
  readonly canStartBoard: boolean = false;
  readonly canStopBoard: boolean = false;
  readonly isStopping: boolean = false;
  /** Of the service whose board it is. */
  readonly boardName: string = '';
  readonly boardType: typeof DemoSlotType.MiroBoard | typeof DemoSlotType.Microboard = DemoSlotType.Microboard;
  readonly slot: { readonly slotId: string } | null = null;

  constructor(
    readonly room: RoomStore,
    readonly authStore: AuthStore,
  ) {}

  async openBoard() {}
  async stopBoard() {}
}
