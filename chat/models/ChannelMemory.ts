import { Composer } from '../drafts/Composer.ts';
import type { Root } from './Root.ts';

/** What of a channel outlives a new start of the chat: what somebody is writing there, and what they have read. */
export class ChannelMemory {
  readonly composer: Composer;
  /** When the newest message was written that they have seen, in ms since the epoch by the clock of the back end. */
  lastReadTimestamp = 0;

  constructor(root: Root, channelId: string) {
    this.composer = new Composer(root, channelId);
  }
}
