import type { AuthStore } from '../Auth/AuthStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { DemonstrationType } from './DemonstrationType.ts';

export type BoardType = typeof DemonstrationType.Miro | typeof DemonstrationType.Microboard;

/** An online whiteboard in a tile. */
export class DemoBoard {
  // No board opens yet.
  readonly isStartedByMe: boolean = false;
  readonly canStartBoard: boolean = false;
  readonly canStopBoard: boolean = false;
  readonly isStopping: boolean = false;
  /** Of the service whose board it is. */
  readonly boardName: string = '';
  readonly slot: { readonly slotId: string } | null = null;
  readonly error: 'room.demo.boardStartError' | 'errors.boardPickerError' | null = null;

  constructor(
    readonly room: RoomStore,
    readonly authStore: AuthStore,
    readonly boardType: BoardType,
  ) {}

  async openBoard() {}
  async stopBoard() {}
  resetError() {}
  dispose() {}
}
