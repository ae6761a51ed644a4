import { action, observable } from 'mobx';
import type { AuthStore } from '../Auth/AuthStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** A video from another site, watched together. */
export class Broadcast {
  // Nothing is broadcast yet.
  @observable accessor isStartedByMe = false;
  readonly canStopBroadcast: boolean = false;
  readonly isStarting: boolean = false;
  readonly isStopping: boolean = false;
  readonly hasBroadcastSlot: boolean = false;
  /** The link and the key with which the video comes in. */
  readonly hasInfo: boolean = false;
  @observable accessor isBroadcastInfoDlgVisible = false;
  /** The key of the text that tells why it does not run. */
  @observable accessor error: string | null = null;
  /** Only an owner of the room can start it, and none is here. */
  @observable accessor hasNoOwnerInRoomNotice = false;

  constructor(
    readonly room: RoomStore,
    readonly authStore: AuthStore,
  ) {}

  async startBroadcast() {}
  async stopBroadcast() {}

  @action setIsBroadcastInfoDlgVisible(isVisible: boolean) {
    this.isBroadcastInfoDlgVisible = isVisible;
  }

  @action resetError() {
    this.error = null;
    this.hasNoOwnerInRoomNotice = false;
  }
}
