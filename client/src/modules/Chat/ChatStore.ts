import type { AuthStore } from '../Auth/AuthStore.ts';
import type { EventStore } from '../Event/EventStore.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { UserStore } from '../User/UserStore.ts';

/** The client's side of the chat. */
export class ChatStore {
  constructor(
    readonly room: RoomStore,
    readonly userStore: UserStore,
    readonly participantStore: ParticipantStore,
    readonly eventStore: EventStore,
    readonly authStore: AuthStore,
  ) {}

  // Not built yet: the room already tells it what it must know.
  setChatApplicationId(_applicationId: string) {}
  closeChatInPopupWindow() {}
  /** Whether the chat could be opened in a window of its own. */
  async openInPopupWindowAndWaitReady(): Promise<boolean> {
    return false;
  }
  reset() {}
}
