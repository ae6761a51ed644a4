import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { UiStore } from '../Ui/UiStore.ts';
import type { UserStore } from '../User/UserStore.ts';

/** The tiles of the call. */
export class GridStore {
  constructor(
    readonly room: RoomStore,
    readonly participantStore: ParticipantStore,
    readonly getUiStore: () => UiStore,
    readonly userStore: UserStore,
  ) {}
}
