import { action, observable, observableRef } from 'mobx';

/** What of a channel outlives a new start of the chat: what somebody is writing there, and what they have read. */
export class ChannelMemory {
  /** Half written. */
  @observable accessor text = '';
  /** Chosen for the next message. */
  @observableRef accessor file: File | null = null;
  /** Text and file are on their way, and stand in the input until they have arrived. */
  @observable accessor isSendingFile = false;
  /** When the newest message was written that they have seen, in ms since the epoch by the clock of the back end. */
  lastReadTimestamp = 0;

  /** A message has gone out. Its words and file leave the input, unless something else stands there by now. */
  @action release(text: string, file: File | null) {
    if (this.text !== text || this.file !== file) return;
    this.text = '';
    this.file = null;
  }

  @action setText(text: string) {
    this.text = text;
  }
  @action setFile(file: File | null) {
    this.file = file;
  }
  @action setSendingFile(isSending: boolean) {
    this.isSendingFile = isSending;
  }
}
