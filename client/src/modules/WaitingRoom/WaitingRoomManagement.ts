import { observable } from 'mobx';
import type { RoomStore } from '../Room/RoomStore.ts';

/** The people who wait to be let in. */
export class WaitingRoomManagement {
  /** How the people who wait are announced. */
  @observable accessor waitingSnackbarState: 'initial' | 'one-waiting-snackbar' | 'crowd-waiting-snackbar' = 'initial';

  constructor(readonly room: RoomStore) {}

  // Nobody is listed yet.
  readonly waitingUsers: readonly object[] = [];
}
