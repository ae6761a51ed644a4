import { computed } from 'mobx';
import type { RoomStore } from './RoomStore.ts';

/** Reactions that participants send to everybody. */
export class RoomReactions {
  constructor(readonly room: RoomStore) {}

  /** The room allows at least one kind. */
  @computed get isReactionsAllowed() {
    return Object.values(this.room.reactionSettings ?? {}).some(Boolean);
  }
}
