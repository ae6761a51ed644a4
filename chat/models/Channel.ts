import { action, computed, observable, observableRef, observableShallow } from 'mobx';
import { type BusEvent, eventBus, subscribe } from '#modules/Bus/eventBus.ts';
import { MessageDrafts } from '../drafts/MessageDrafts.ts';
import { ChannelPolls } from './ChannelPolls.ts';
import { type ChatUser, toChatUser } from './ChatUser.ts';
import { inListingOrder } from './listing.ts';
import { Message } from './Message.ts';
import { PinnedMessage } from './PinnedMessage.ts';
import {
  type ChannelRecord,
  type ChannelSettings,
  type ChannelType,
  type MessageRecord,
  MessageType,
  type PinnedRecord,
} from './records.ts';
import type { Root } from './Root.ts';

/** Messages from before this moment count as read. */
const packageLoadedAt = Date.now();

/** A conversation: of a room, of an event, or of two people. */
export class Channel extends ChannelPolls {
  readonly id: string;
  readonly name: string;
  readonly externalId: string;
  readonly type: ChannelType;
  readonly messages = observable.map<string, Message>({}, { deep: false });
  readonly drafts = new MessageDrafts(this);

  /** Members of a direct conversation. */
  @observableShallow accessor directUsersOnly: ChatUser[] = [];
  /** In the order of the back end; the last one is shown. */
  @observableShallow accessor pinnedMessages: PinnedMessage[] = [];
  @observableRef accessor settings: ChannelSettings | undefined;
  /** Messages after this moment (in ms since the epoch) are hidden: a replay has not come to them. -1 shows all. */
  @observable accessor timeLimit = -1;
  /** The channel's screen has what it needs. */
  @observable accessor loaded = false;
  @observable accessor lastReadTimestamp = packageLoadedAt;
  @observable accessor unreadMessagesCount = 0;
  /** Slow mode holds the next message back. */
  @observable accessor isSubmitDelayed = false;
  @observable accessor submitAttemptTime = 0;

  constructor(
    readonly root: Root,
    { id, name, externalId, type, settings, users = [] }: ChannelRecord,
  ) {
    super();
    this.id = String(id);
    this.name = name ?? '';
    this.externalId = externalId ?? '';
    this.type = type;
    this.settings = settings;
    this.directUsersOnly = users.map(toChatUser);
    eventBus.register(this);
  }

  dispose() {
    eventBus.unregister(this);
  }

  /** Oldest first, up to the time limit. */
  @computed get sortedMessages(): Message[] {
    const messages = inListingOrder(this.messages).toSorted((a, b) => a.time - b.time);
    return this.timeLimit > 0 ? messages.filter(({ time }) => time <= this.timeLimit) : messages;
  }

  @computed get lastMessage() {
    return this.sortedMessages.findLast(({ type }) => type !== MessageType.System);
  }

  get messagesCount() {
    return this.messages.size;
  }

  get lastPinnedMessage() {
    return this.pinnedMessages.at(-1);
  }

  /** The pin of a message. */
  getPinnedMessageIdByMessageId(messageId: string | number) {
    return this.pinnedMessages.find((pin) => String(pin.messageId) === String(messageId))?.id;
  }

  /** Where the message stands in `sortedMessages`; -1 when it is not there. */
  findMessageIdx(messageId: number) {
    return this.sortedMessages.findIndex(({ id }) => Number(id) === messageId);
  }

  /** The last of the messages that one person wrote in a row, from a position of `sortedMessages` on. */
  findLastMessageForUser(startIndex: number) {
    const messages = this.sortedMessages;
    return messages.find((message, index) => index >= startIndex && messages[index + 1]?.user !== message.user);
  }

  /** Merges messages by their ids and answers how many are new. */
  @action addMessages(records: MessageRecord[]): number {
    const isOnScreen = this.isOnScreen();
    let added = 0;
    let unread = 0;
    for (const record of records) {
      if (record.type === MessageType.System && !record.meta) continue;
      // What the back end has now takes the place of what the author's own page showed.
      if (record.randomId && record.randomId !== record.id) this.drafts.dropDraft(record.randomId);
      const message = new Message(record, this.root.chat);
      const key = String(record.id);
      if (!this.messages.has(key)) {
        added += 1;
        if (!isOnScreen && message.time > this.lastReadTimestamp) unread += 1;
      }
      this.messages.set(key, message);
    }
    this.unreadMessagesCount += unread;
    return added;
  }

  @action deleteMessages(ids: (string | number)[]) {
    let unread = 0;
    for (const id of ids.map(String)) {
      const message = this.messages.get(id);
      if (message && message.time > this.lastReadTimestamp) unread += 1;
      this.messages.delete(id);
    }
    this.unreadMessagesCount = Math.max(0, this.unreadMessagesCount - unread);
  }

  @action cleanAllMessages() {
    this.messages.clear();
    this.unreadMessagesCount = 0;
  }

  @action setPinnedMessages(records: PinnedRecord[]) {
    this.pinnedMessages = records.map((record) => new PinnedMessage(record, this.root.chat));
  }

  /** Everything up to now has been seen. */
  @action markRead() {
    this.lastReadTimestamp = Date.now();
    this.unreadMessagesCount = 0;
  }

  /** Messages of a recorded event. */
  @subscribe('chat.messages')
  addMessagesFromEvent({ payload: records }: BusEvent<'chat.messages'>) {
    this.addMessages(records);
    const ids = records.map(({ id }) => id);
    eventBus.post('chat.messages.response', ids);
  }

  @subscribe('chat.setTimeLine')
  @action
  onTimeLimitReceived({ payload }: BusEvent<'chat.setTimeLine'>) {
    this.timeLimit = payload;
  }

  @action setDirectUsersOnly(users: ChatUser[]) {
    this.directUsersOnly = users;
  }
  @action setSettings(settings: ChannelSettings) {
    this.settings = settings;
  }
  @action setLoaded(loaded: boolean) {
    this.loaded = loaded;
  }
  @action setLastReadTimestamp(timestamp: number) {
    this.lastReadTimestamp = timestamp;
  }
  @action setUnreadMessagesCount(count: number) {
    this.unreadMessagesCount = count;
  }
  @action setIsSubmitDelayed(isDelayed: boolean) {
    this.isSubmitDelayed = isDelayed;
  }
  @action setSubmitAttemptTime(time: number) {
    this.submitAttemptTime = time;
  }

  private isOnScreen() {
    const { ui, currentChannel } = this.root;
    return ui.isVisible && currentChannel === this && ui.route.includes('channels');
  }
}
