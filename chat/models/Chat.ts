import { action, computed, observable, observableRef } from 'mobx';
import { type BusEvent, eventBus, subscribe } from '#modules/Bus/eventBus.ts';
import { fetchUsers } from '../api/users.ts';
import { ChatBusEvent, type HostEventBus, type HostEvents } from '../boundary.ts';
import { chatLogger } from '../ChatLogger.ts';
import { ChunkedQueue } from '../ChunkedQueue.ts';
import { ChatJoinObserver } from '../join/ChatJoinObserver.ts';
import { Channel } from './Channel.ts';
import { ChatUser } from './ChatUser.ts';
import { inListingOrder } from './listing.ts';
import { type ChannelRecord, ChannelType, type PubRecord, type UserRecord } from './records.ts';
import type { Root } from './Root.ts';

/** A public channel that the user may join. */
export interface Pub {
  id: string;
  name: string;
}

/** The channels of the chat and everybody in them. */
export class Chat {
  readonly channels = observable.map<string, Channel>({}, { deep: false });
  readonly pubs = observable.map<string, Pub>({}, { deep: false });
  /** Everybody whom the package has met. */
  readonly users = observable.map<string, ChatUser>({}, { deep: false });

  /** Start of the period whose direct conversations are listed. */
  @observable accessor directChatStartDateISOString: string | null = null;
  /** Links that match one of them are reported to the client, not followed. */
  @observableRef accessor excludedLinkPatterns: readonly RegExp[] = [];
  @observable accessor tabId: string | undefined;
  @observable accessor clientUniqueId: string | undefined;

  readonly joinObserver = new ChatJoinObserver(() => ({ clientUniqueId: this.clientUniqueId, tabId: this.tabId }));
  hostEventBus: HostEventBus | null = null;

  /** Authors who are still unknown. Several of them cause one request. */
  private readonly fetchingQueueUser = new ChunkedQueue<string>({ delayMs: 100, chunkSize: 100 }, (ids) => {
    void fetchUsers(ids).then((users) => this.addUsers(users));
  });

  constructor(private readonly root: Root) {
    eventBus.register(this);
  }

  /** Fetches the users that wait, until the returned function is called. */
  startFetching() {
    return this.fetchingQueueUser.start();
  }

  dispose() {
    eventBus.unregister(this);
    for (const channel of this.channels.values()) channel.dispose();
  }

  @computed get userList() {
    return inListingOrder(this.users);
  }
  @computed get channelsList() {
    return inListingOrder(this.channels);
  }
  @computed get pubsList() {
    return inListingOrder(this.pubs);
  }
  @computed get publicChannelsList() {
    return this.channelsList.filter(({ type }) => type === ChannelType.Public || type === ChannelType.Blank);
  }
  @computed get directChannelsList() {
    return this.channelsList.filter(({ type }) => type === ChannelType.Direct);
  }

  /** The user of an id. Somebody unknown is called "Loading..." until the back end has told who it is. */
  @action createUserRef(id: string | number): ChatUser {
    const key = String(id);
    const known = this.users.get(key);
    if (known) return known;
    const placeholder = new ChatUser({ id, displayName: 'Loading...' });
    this.users.set(key, placeholder);
    this.fetchingQueueUser.add(key);
    return placeholder;
  }

  @action addUsers(records: UserRecord[] | null | undefined) {
    for (const record of records ?? []) {
      const known = this.users.get(String(record.id));
      if (known) known.replace(record);
      else this.users.set(String(record.id), new ChatUser(record));
    }
  }

  /** Users of a recorded event. */
  @subscribe('chat.users')
  addUsersFromEvent({ payload: records }: BusEvent<'chat.users'>) {
    this.addUsers(records);
    const ids = records.map(({ id }) => id);
    eventBus.post('chat.users.response', ids);
  }

  /** An empty name or role changes nothing; an empty picture takes the old one away. */
  @action updateUser(fields: {
    userId: string | number;
    displayName?: string;
    avatarUrl?: string | null;
    role?: string;
  }) {
    const user = this.users.get(String(fields.userId));
    if (!user) return;
    if (fields.displayName) user.displayName = fields.displayName;
    if (fields.role) user.role = fields.role;
    if (fields.avatarUrl !== undefined) user.avatarUrl = fields.avatarUrl;
  }

  mute(userId: string | number) {
    this.users.get(String(userId))?.setIsMuted(true);
  }
  unmute(userId: string | number) {
    this.users.get(String(userId))?.setIsMuted(false);
  }

  @action addChannels(records: ChannelRecord[]) {
    for (const record of records) {
      const channel = new Channel(this.root, record);
      this.channels.get(channel.id)?.dispose();
      this.channels.set(channel.id, channel);

      if (record.type === ChannelType.Direct) this.addUsers(record.users);
      channel.addOlderMessages(record.messages ?? []);
      if (record.type !== ChannelType.Public) continue;
      for (const poll of record.polls ?? []) channel.startPoll(channel.addPoll(poll));
    }
  }

  @action addPubs(records: PubRecord[]) {
    for (const { id, name } of records) this.pubs.set(String(id), { id: String(id), name });
  }

  setHostEventBus(hostEventBus: HostEventBus) {
    this.hostEventBus = hostEventBus;
  }

  /** Tells the client how many messages are unread in all channels. */
  sendUnreadMsgCount(count: number) {
    const { currentChannel } = this.root;
    const readChannelId = currentChannel?.isOnScreen ? currentChannel.id : undefined;
    this.hostEventBus?.emit(ChatBusEvent.UpdateUnreadMsgCount, { count, readChannelId });
  }

  /** Each call adds one more listener. */
  initResetUnreadMsgCountEventListener(listener: (read: HostEvents['chatResetUnreadMsgCount']) => void) {
    this.hostEventBus?.on(ChatBusEvent.ResetUnreadMsgCount, listener);
  }

  @action setDirectChatStartDateISOString(date: string | null) {
    this.directChatStartDateISOString = date;
  }
  @action setExcludedLinkPatterns(patterns: string[]) {
    this.excludedLinkPatterns = patterns.flatMap((pattern) => {
      try {
        return [new RegExp(pattern, 'i')];
      } catch (error) {
        chatLogger.warn('Invalid excluded link pattern', { error, pattern, case: 'excludedLinkPatterns' });
        return [];
      }
    });
  }
  @action setTabId(tabId: string | undefined) {
    this.tabId = tabId;
  }
  @action setClientUniqueId(clientUniqueId: string | undefined) {
    this.clientUniqueId = clientUniqueId;
  }
}
