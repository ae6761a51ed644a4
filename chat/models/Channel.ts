import { action, computed, observable, observableRef, observableShallow } from 'mobx';
import { type BusEvent, eventBus, subscribe } from '#modules/Bus/eventBus.ts';
import { MessageDrafts } from '../drafts/MessageDrafts.ts';
import type { ChannelMemory } from './ChannelMemory.ts';
import { ChannelPolls } from './ChannelPolls.ts';
import { type ChatUser, toChatUser } from './ChatUser.ts';
import { inListingOrder } from './listing.ts';
import { Message } from './Message.ts';
import { PinnedMessage } from './PinnedMessage.ts';
import {
  type ChannelRecord,
  type ChannelSettings,
  ChannelType,
  type MessageRecord,
  MessageType,
  type PinnedRecord,
} from './records.ts';
import type { Root } from './Root.ts';

/** A conversation: of a room, of an event, or of two people. */
export class Channel extends ChannelPolls {
  readonly id: string;
  readonly name: string;
  readonly externalId: string;
  readonly type: ChannelType;
  readonly drafts = new MessageDrafts(this);
  readonly memory: ChannelMemory;

  /** A new map with each change: thousands may come at once. */
  @observableRef accessor messages: ReadonlyMap<string, Message> = new Map();
  /** Members of a direct conversation. */
  @observableShallow accessor directUsersOnly: ChatUser[] = [];
  /** In the order of the back end; the last one is shown. */
  @observableShallow accessor pinnedMessages: PinnedMessage[] = [];
  @observableRef accessor settings: ChannelSettings | undefined;
  /** Where the replay of a recorded event stands, in ms since the epoch: its later messages are hidden. -1 shows all. */
  @observable accessor timeLimit = -1;
  /**
   * Since then every message of the back end is here, in ms since the epoch. Recorded ones from before wait for the rest,
   * or whoever scrolls up reads them alone.
   */
  @observable accessor loadedSince = Infinity;
  /** The channel's screen has what it needs. */
  @observable accessor loaded = false;
  @observable accessor unreadMessagesCount = 0;
  /** Slow mode holds the next message back. */
  @observable accessor isSubmitDelayed = false;
  @observable accessor submitAttemptTime = 0;

  constructor(
    readonly root: Root,
    { id, name, externalId, type, settings, users }: ChannelRecord,
  ) {
    super();
    this.id = String(id);
    this.name = name ?? '';
    this.externalId = externalId ?? '';
    this.type = type;
    this.settings = settings;
    this.directUsersOnly = (users ?? []).map(toChatUser);
    this.memory = root.memoryOf(this.id);
    eventBus.register(this);
  }

  dispose() {
    eventBus.unregister(this);
  }

  /** Oldest first, without what a replay has not come to, and what waits for messages that are still to be loaded. */
  @computed get sortedMessages(): Message[] {
    const { loadedSince, lastReplayedTime } = this;
    return this.allSorted.filter(
      ({ isReplayed, time }) => !isReplayed || (time >= loadedSince && time <= lastReplayedTime),
    );
  }

  /** The numbers of all messages that the back end has, oldest first. */
  @computed get messageNumbers(): number[] {
    return this.allSorted.flatMap(({ number }) => number ?? []);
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

  /** Somebody is reading it. */
  get isOnScreen() {
    const { ui, currentChannel } = this.root;
    return ui.isVisible && currentChannel === this && ui.route.includes('channels');
  }

  /** The pin of a message. */
  getPinnedMessageIdByMessageId(messageId: string | number) {
    return this.pinnedMessages.find((pin) => String(pin.messageId) === String(messageId))?.id;
  }

  /** Where the message stands in `sortedMessages`; -1 when it is not there. */
  findMessageIdx(messageId: number) {
    return this.sortedMessages.findIndex(({ id }) => Number(id) === messageId);
  }

  /** Merges messages by their ids and answers how many are new. */
  @action addMessages(records: MessageRecord[], isReplayed = false): number {
    // What the back end has now takes the place of what the author's own page showed.
    for (const { id, randomId } of records) if (randomId && randomId !== id) this.drafts.dropDraft(randomId);

    const { isOnScreen } = this;
    const messages = new Map(this.messages);
    let added = 0;
    let unread = 0;
    for (const record of records) {
      if (record.type === MessageType.System && !record.meta?.data) continue;
      const message = new Message(record, this.root.chat, isReplayed);
      const key = String(record.id);
      if (!messages.has(key)) {
        added += 1;
        if (!isOnScreen && this.isUnread(message)) unread += 1;
      }
      messages.set(key, message);
    }
    this.messages = messages;
    if (isOnScreen) this.rememberRead();
    this.unreadMessagesCount += unread;
    return added;
  }

  /** Adds the last messages from before those that are here, and answers how many are new: 0 means that it has all. */
  @action addOlderMessages(records: MessageRecord[]): number {
    const added = this.addMessages(records);
    const times = records.map(({ createdAt }) => Date.parse(createdAt));
    this.loadedSince = added ? Math.min(this.loadedSince, ...times) : 0;
    return added;
  }

  /**
   * Shows what this person has just sent though the line is lost. It counts as on its way until the line is back: what
   * others wrote before it has yet to come.
   */
  addSentMessage(record: MessageRecord) {
    const id = String(record.id);
    this.addMessages([{ ...record, id, randomId: id }]);
  }

  @action deleteMessages(ids: (string | number)[]) {
    const messages = new Map(this.messages);
    let unread = 0;
    for (const id of ids.map(String)) {
      const message = messages.get(id);
      if (message && this.isUnread(message)) unread += 1;
      messages.delete(id);
    }
    this.messages = messages;
    this.unreadMessagesCount = Math.max(0, this.unreadMessagesCount - unread);
  }

  /** Those of a recorded event stay: they belong to its film, and whoever comes later has them too. */
  @action cleanAllMessages() {
    this.messages = new Map([...this.messages].filter(([, { isReplayed }]) => isReplayed));
    this.loadedSince = 0;
    this.unreadMessagesCount = 0;
  }

  @action setPinnedMessages(records: PinnedRecord[]) {
    this.pinnedMessages = records.map((record) => new PinnedMessage(record, this.root.chat));
  }

  /** Everything that is shown has been seen. */
  @action markRead() {
    this.rememberRead();
    this.unreadMessagesCount = 0;
  }

  /** Messages of a recorded event. They were written to everybody. */
  @subscribe('chat.messages')
  addMessagesFromEvent({ payload: records }: BusEvent<'chat.messages'>) {
    if (this.type === ChannelType.Direct) return;
    this.addMessages(records, true);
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
  @action setUnreadMessagesCount(count: number) {
    this.unreadMessagesCount = count;
  }
  @action setIsSubmitDelayed(isDelayed: boolean) {
    this.isSubmitDelayed = isDelayed;
  }
  @action setSubmitAttemptTime(time: number) {
    this.submitAttemptTime = time;
  }

  @computed private get allSorted(): Message[] {
    return inListingOrder(this.messages).toSorted((a, b) => a.time - b.time);
  }

  /** A number of its own: a replay moves the limit several times a second, and mostly nothing new shows. */
  @computed private get lastReplayedTime() {
    const { allSorted, timeLimit } = this;
    if (timeLimit <= 0) return Infinity;
    return allSorted.findLast(({ isReplayed, time }) => isReplayed && time <= timeLimit)?.time ?? 0;
  }

  /** Nobody has to read their own words, nor what was written to others when the event was recorded. */
  private isUnread({ time, user, isReplayed }: Message) {
    const { auth, historyEnd } = this.root;
    if (isReplayed) return false;
    return time > Math.max(historyEnd, this.memory.lastReadTimestamp) && (!user || user.id !== auth.me?.id);
  }

  /** This computer's own clock says nothing here: it may be minutes ahead. Nor does a replay, which people wind on. */
  private rememberRead() {
    const newest = this.sortedMessages.findLast(({ id, randomId, isReplayed }) => id !== randomId && !isReplayed);
    this.memory.lastReadTimestamp = Math.max(this.memory.lastReadTimestamp, newest?.time ?? 0);
  }
}
