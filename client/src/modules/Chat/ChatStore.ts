import { action, observable } from 'mobx';
import type { AuthStore } from '../Auth/AuthStore.ts';
import type { EventStore } from '../Event/EventStore.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { UserStore } from '../User/UserStore.ts';

/** What the chat's sheet on a phone offers: to become larger, to become smaller again, or neither. */
export type ChatVisualState = 'expand' | 'collapse' | 'hidden';

/** The client's side of the chat. */
export class ChatStore {
  @observable accessor chatViewToggleButtonState: ChatVisualState = 'hidden';
  /** A link that somebody pressed in the chat and that opens inside the room. */
  @observable accessor openLinkUrl: string | null = null;
  @observable accessor chatUnreadMsgsCount = 0;
  /** This participant may start a chat with another one alone. */
  @observable accessor isDirectMessageActivateInChat = false;

  constructor(
    readonly room: RoomStore,
    readonly userStore: UserStore,
    readonly participantStore: ParticipantStore,
    readonly eventStore: EventStore,
    readonly authStore: AuthStore,
  ) {}

  @action setChatViewToggleButtonState(state: ChatVisualState) {
    this.chatViewToggleButtonState = state;
  }
  @action closeChatOpenLinkDialog() {
    this.openLinkUrl = null;
  }

  // Not built yet: the room already tells it what it must know.
  updateIsDirectMessageActivateInChat() {}
  setChatApplicationId(_applicationId: string) {}
  closeChatInPopupWindow() {}
  /** Whether the chat could be opened in a window of its own. */
  async openInPopupWindowAndWaitReady(): Promise<boolean> {
    return false;
  }
  reset() {}
}
