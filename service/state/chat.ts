import type {
  AttachmentRecord,
  ChannelRecord,
  ChannelSettings,
  MessageRecord,
  UserRecord,
} from '#chat/models/records.ts';
import { isRoomModeratorRole, type RoomRole } from '#shared/roles.ts';
import { subjectOf } from './access.ts';
import { Refusal } from '../http/module.ts';
import type { Realtime } from './realtime.ts';

/** The text chat: who writes in which channel, and what was written. Everybody in a channel hears of every change. */
export class Chats {
  private readonly people = new Map<string, ChatPerson>();
  private readonly channels = new Map<number, ChatChannel>();
  private lastId = 0;

  constructor(private readonly realtime: Realtime) {}

  /** Whoever has this subject in their tokens. */
  person(subject: string): ChatPerson {
    const known = this.people.get(subject);
    if (known) return known;
    const person: ChatPerson = {
      id: this.nextId(),
      displayName: '',
      username: '',
      avatarUrl: null,
      roles: new Map(),
      mutedIn: new Set(),
    };
    this.people.set(subject, person);
    return person;
  }

  personById(id: unknown): ChatPerson | undefined {
    return [...this.people.values()].find((person) => person.id === Number(id));
  }

  /** The channel of a room or an event; the first who comes opens it. */
  channelOf(externalId: string, name: string): ChatChannel {
    return this.channelByExternalId(externalId) ?? this.open({ type: 'public', externalId, name });
  }

  channelByExternalId(externalId: string | undefined) {
    return [...this.channels.values()].find((channel) => channel.externalId === externalId);
  }

  /** A channel that the person belongs to. */
  channelFor(person: ChatPerson, id: unknown): ChatChannel {
    const channel = this.channels.get(Number(id));
    if (!channel) throw new Refusal(404, { code: 'channel_not_found' });
    if (!channel.members.has(person)) throw new Refusal(403, { code: 'forbidden' });
    return channel;
  }

  /** With a visit, only those that can be opened there. */
  channelsOf(person: ChatPerson, visit?: ChatVisit) {
    return [...this.channels.values()].filter((channel) => channel.members.has(person) && isShown(channel, visit));
  }

  join(person: ChatPerson, channel: ChatChannel) {
    if (!channel.members.has(person)) {
      channel.members.add(person);
      this.publish(channel, 'user-connected', { user: this.userRecord(person, channel) });
    }
    this.subscribe(person, channel);
  }

  /** A tab of theirs that is in another room hears nothing of it. */
  subscribe(person: ChatPerson, channel: ChatChannel) {
    const isFor = (visit: unknown) => isShown(channel, visit as ChatVisit | undefined);
    this.realtime.subscribe(realtimeUserOf(person), socketChannelOf(channel), isFor);
  }

  /** The conversation of two people who meet in the same room. */
  openDirect(one: ChatPerson, other: ChatPerson, parent: ChatChannel): ChatChannel {
    if (one === other) throw new Refusal(400, { code: 'bad_request' });
    if (!parent.members.has(one) || !parent.members.has(other)) throw new Refusal(403, { code: 'forbidden' });
    if (parent.settings.moderatorStartsDirectsOnly && !isModerator(one, parent)) {
      throw new Refusal(403, { code: 'forbidden' });
    }
    const known = this.channelsOf(one).find(
      ({ type, parentExternalId, members }) =>
        type === 'direct' && parentExternalId === parent.externalId && members.has(other),
    );
    if (known) return known;
    const name = [one, other].map(({ displayName }) => displayName).join(', ');
    const channel = this.open({ type: 'direct', name, parentExternalId: parent.externalId });
    for (const person of [one, other]) this.join(person, channel);
    return channel;
  }

  /** Two participants of a room's call begin to talk alone; the first one's chat in the given tab shows it. */
  startDirect(room: { id: string; name: string }, participants: { person: string; name: string }[], tabId: string) {
    const parent = this.channelOf(room.id, room.name);
    const [one, other] = participants.map(({ person: participant, name }) => {
      const person = this.person(subjectOf(participant));
      // Somebody who has not opened the chat yet has no name there.
      person.displayName ||= name;
      this.join(person, parent);
      return person;
    });
    const channel = this.openDirect(one!, other!, parent);
    const { id, users, messages } = this.channelRecord(channel);
    this.publish(channel, 'trigger-direct-ui-redirect', { tabId, id, messages, users });
    return id;
  }

  write(person: ChatPerson, channel: ChatChannel, { text, randomId, attachments }: NewMessage): MessageRecord {
    this.refuseSilenced(person, channel, attachments);
    const message = {
      id: this.nextId(),
      randomId: randomId ?? null,
      text: channel.settings.disallowLinks && !isModerator(person, channel) ? withoutLinks(text) : text,
      type: 'user' as const,
      createdAt: new Date().toISOString(),
      userId: person.id,
      attachments: attachments ?? [],
    };
    channel.messages.push(message);
    const event = channel.type === 'direct' ? 'direct-message' : 'message';
    this.publish(channel, event, { channelId: channel.id, message });
    return message;
  }

  /** The channel settings that hold back people who don't lead it. */
  refuseSilenced(person: ChatPerson, channel: ChatChannel, attachments?: unknown) {
    if (isModerator(person, channel)) return;
    const { moderatorSendsMessagesOnly, moderatorAttachmentsOnly, slowModeInSecs } = channel.settings;
    const isForbidden =
      person.mutedIn.has(placeOf(channel)) || moderatorSendsMessagesOnly || (attachments && moderatorAttachmentsOnly);
    if (isForbidden) throw new Refusal(403, { code: 'forbidden' });

    const previous = channel.messages.findLast(({ userId }) => userId === person.id);
    const isTooEarly = previous && Date.now() - Date.parse(previous.createdAt) < slowModeInSecs * 1000;
    if (isTooEarly) throw new Refusal(429, { code: 'slow_mode' });
  }

  /** A message in a channel that the person leads. */
  messageFor(person: ChatPerson, messageId: unknown) {
    const id = Number(messageId);
    const channel = [...this.channels.values()].find(({ messages }) => messages.some((message) => message.id === id));
    if (!channel) throw new Refusal(404, { code: 'message_not_found' });
    refuseOrdinary(person, channel);
    return { channel, message: channel.messages.find((message) => message.id === id)! };
  }

  deleteMessages(channel: ChatChannel, ids: number[]) {
    channel.messages = channel.messages.filter(({ id }) => !ids.includes(Number(id)));
    this.publish(channel, 'delete-messages', { channelId: channel.id, ids });
    this.changePins(channel, ({ messageId }) => !ids.includes(messageId));
  }

  clean(channel: ChatChannel) {
    channel.messages = [];
    this.publish(channel, 'clean-channel-messages', { channelId: channel.id });
    this.changePins(channel, () => false);
  }

  pin(channel: ChatChannel, messageId: number) {
    channel.pins = [...channel.pins.filter((pin) => pin.messageId !== messageId), { id: this.nextId(), messageId }];
    this.publish(channel, 'message-pinned', { channelId: channel.id });
  }

  unpin(person: ChatPerson, pinId: unknown) {
    const channel = [...this.channels.values()].find(({ pins }) => pins.some(({ id }) => id === Number(pinId)));
    if (!channel) throw new Refusal(404, { code: 'not_found' });
    refuseOrdinary(person, channel);
    this.changePins(channel, ({ id }) => id !== Number(pinId));
  }

  changeSettings(channel: ChatChannel, settings: ChannelSettings) {
    channel.settings = settings;
    this.publish(channel, 'user-update-channel-settings', { channelId: channel.id, settings });
  }

  mute(person: ChatPerson, channel: ChatChannel, isMuted: boolean) {
    if (isMuted) person.mutedIn.add(channel.externalId);
    else person.mutedIn.delete(channel.externalId);
    this.publish(channel, isMuted ? 'user-muted' : 'user-unmuted', { userId: person.id });
  }

  changeProfile(person: ChatPerson, fields: Partial<Pick<ChatPerson, 'displayName' | 'avatarUrl'>>) {
    Object.assign(person, fields);
    for (const channel of this.channelsOf(person)) {
      this.publish(channel, 'user-update-profile', { userId: person.id, ...fields });
    }
  }

  /** Somebody leads the room now, or no longer does. */
  changeRole(subject: string, externalId: string, role: RoomRole) {
    const person = this.people.get(subject);
    const channel = this.channelByExternalId(externalId);
    if (!person || !channel) return;
    person.roles.set(externalId, chatRoleOf(role));
    this.publish(channel, 'user-update-profile', { userId: person.id, role: chatRoleOf(role) });
  }

  publish(channel: ChatChannel, event: string, payload: unknown) {
    this.realtime.publish(socketChannelOf(channel), { event, payload });
  }

  connectionToken(person: ChatPerson, visit: ChatVisit | undefined) {
    return this.realtime.connectionToken({
      user: realtimeUserOf(person),
      info: visit,
      channels: this.channelsOf(person, visit).map(socketChannelOf),
    });
  }

  /** `latest` is how many messages come with it. */
  channelRecord(channel: ChatChannel, latest = pageSize): ChannelRecord {
    const { id, name, type, externalId, settings, messages, members } = channel;
    const users = type === 'direct' ? [...members].map((person) => this.userRecord(person, channel)) : undefined;
    const polls = type === 'public' ? { polls: [] } : {};
    return { id, name, type, externalId, settings, messages: messages.slice(-latest), users, ...polls };
  }

  /** How somebody appears in a channel: roles and mutes are its own. */
  userRecord(person: ChatPerson, channel?: ChatChannel): UserRecord {
    const { id, displayName, username, avatarUrl, roles, mutedIn } = person;
    const place = channel && placeOf(channel);
    const role = (place && roles.get(place)) ?? 'user';
    return { id, displayName, username, avatarUrl, role, isMuted: place !== undefined && mutedIn.has(place) };
  }

  private changePins(channel: ChatChannel, isKept: (pin: Pin) => boolean) {
    const pins = channel.pins.filter(isKept);
    if (pins.length === channel.pins.length) return;
    channel.pins = pins;
    this.publish(channel, 'message-pinned', { channelId: channel.id });
  }

  private open(fields: Pick<ChatChannel, 'type' | 'name' | 'parentExternalId'> & { externalId?: string }): ChatChannel {
    const id = this.nextId();
    const channel: ChatChannel = {
      id,
      externalId: `direct-${id}`,
      settings: { ...openSettings },
      members: new Set(),
      messages: [],
      pins: [],
      createdAt: new Date().toISOString(),
      ...fields,
    };
    this.channels.set(id, channel);
    return channel;
  }

  private nextId() {
    this.lastId += 1;
    return this.lastId;
  }
}

export interface ChatPerson {
  id: number;
  displayName: string;
  username: string;
  avatarUrl: string | null;
  /** By the external id of the room's or event's channel. */
  roles: Map<string, 'moderator' | 'user'>;
  /** External ids of channels. */
  mutedIn: Set<string>;
}

export interface ChatChannel {
  id: number;
  type: 'public' | 'direct';
  name: string;
  externalId: string;
  /** The channel of the room in which a direct conversation began. */
  parentExternalId?: string;
  settings: ChannelSettings;
  members: Set<ChatPerson>;
  messages: MessageRecord[];
  pins: Pin[];
  createdAt: string;
}

/** The room or event that a chat was opened for. */
export interface ChatVisit {
  externalId: string;
  /** The main room of a breakout room. */
  parentExternalId?: string;
}

interface Pin {
  id: number;
  messageId: number;
}

interface NewMessage {
  text: string;
  randomId?: string;
  attachments?: AttachmentRecord[];
}

export const pageSize = 30;

const openSettings: ChannelSettings = {
  slowModeInSecs: 0,
  disallowLinks: false,
  disallowPreviews: false,
  moderatorAttachmentsOnly: false,
  moderatorSendsMessagesOnly: false,
  moderatorStartsDirectsOnly: false,
};

export const chatRoleOf = (role: unknown) =>
  role === 'moderator' || isRoomModeratorRole(role as RoomRole) ? 'moderator' : 'user';

/** Who leads a room leads the direct conversations that began in it, too. */
const placeOf = ({ externalId, parentExternalId }: ChatChannel) => parentExternalId ?? externalId;

/** The room's own channel and its direct conversations; those of a main room go on in its breakout rooms. */
const isShown = (channel: ChatChannel, visit: ChatVisit | undefined) =>
  !visit ||
  placeOf(channel) === visit.externalId ||
  (channel.type === 'direct' && placeOf(channel) === visit.parentExternalId);

export const isModerator = (person: ChatPerson, channel: ChatChannel) =>
  person.roles.get(placeOf(channel)) === 'moderator';

export function refuseOrdinary(person: ChatPerson, channel: ChatChannel) {
  if (!channel.members.has(person) || !isModerator(person, channel)) throw new Refusal(403, { code: 'forbidden' });
}

export const realtimeUserOf = ({ id }: ChatPerson) => `chat-${id}`;
export const socketChannelOf = ({ id }: ChatChannel) => `channel_${id}`;

/** The chat shows its own words in the place of a link. */
const withoutLinks = (text: string) => text.replace(/(https?:\/\/|www\.)\S+/gi, '{{system.linkRemoved}}');
