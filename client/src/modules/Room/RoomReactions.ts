import { computed } from 'mobx';
import type { RoomStore } from './RoomStore.ts';

/** Reactions that participants send to everybody. */
export class RoomReactions {
  constructor(readonly room: RoomStore) {}

  /** The room allows at least one kind. An event has no room that could forbid them. */
  @computed get isReactionsAllowed() {
    if (this.room.rootStore.eventStore.event) return true;
    return Object.values(this.room.reactionSettings ?? {}).some(Boolean);
  }
}
