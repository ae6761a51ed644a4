import { randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { ChannelState, Delivery, Notice, PeerState, ProducerState, Subscription } from '#media-client/protocol.ts';
import type { AppData, PeerRole, TrackLabel } from '#media-client/types.ts';
import { MediaRefusal } from './refusal.ts';

/** Everybody in the call of one room. */
export class Channel {
  /** Called when somebody came (true) or left. */
  onChange?: (member: Member, hasCome: boolean) => void;
  readonly members = new Map<string, Member>();
  /** The last visit of everybody who is no longer here. Who was lost comes back to it. */
  readonly gone = new Map<string, Member>();
  private readonly consumers = new Map<string, { receiverId: string; publisherId: string; delivery: Delivery }>();

  /** A participant who is in already is replaced: the earlier page is out. */
  join(admission: MemberFields, appData: AppData, socket?: WebSocket): Member {
    const earlier = this.members.get(admission.participantId);
    earlier?.disconnect();
    const member = new Member(this, admission, appData, socket);
    this.tellAll({ type: 'peer-joined', peer: member.state() });
    this.members.set(member.id, member);
    this.gone.delete(member.id);
    this.onChange?.(member, true);
    return member;
  }

  /** Raises a refusal for somebody who is not there. */
  find(participantId: string): Member {
    const member = this.members.get(participantId);
    if (!member) throw new MediaRefusal('not_found');
    return member;
  }

  memberOfSession(session: string): Member[] {
    return [...this.members.values(), ...this.gone.values()].filter((member) => member.session === session);
  }

  state(): ChannelState {
    return { peers: [...this.members.values()].map((member) => member.state()) };
  }

  tellAll(notice: Notice) {
    const text = JSON.stringify(notice);
    for (const member of this.members.values()) member.send(text);
  }

  subscribe(receiver: Member, { consumerId, producerId, isMuted }: Subscription) {
    const publisher = [...this.members.values()].find((member) => member.producers.has(producerId));
    const isOffered = publisher && publisher !== receiver && !publisher.producers.get(producerId)?.isHidden;
    if (!isOffered || this.consumers.has(consumerId)) throw new MediaRefusal('not_found');
    const delivery = { isMuted, layer: 0 };
    this.consumers.set(consumerId, { receiverId: receiver.id, publisherId: publisher.id, delivery });
    publisher.tell({
      type: 'consumer-added',
      peerId: receiver.id,
      consumer: { consumerId, producerId, ...delivery },
    });
  }

  changeConsumer(receiver: Member, consumerId: string, change: Partial<Delivery>) {
    const consumer = this.consumers.get(consumerId);
    if (consumer?.receiverId !== receiver.id) throw new MediaRefusal('not_found');
    consumer.delivery = { ...consumer.delivery, ...change };
    const notice = { type: 'consumer-changed', peerId: receiver.id, consumerId, delivery: consumer.delivery } as const;
    this.members.get(consumer.publisherId)?.tell(notice);
  }

  unsubscribe(receiver: Member, consumerId: string) {
    const consumer = this.consumers.get(consumerId);
    if (consumer?.receiverId !== receiver.id) return;
    this.consumers.delete(consumerId);
    this.members.get(consumer.publisherId)?.tell({ type: 'consumer-removed', peerId: receiver.id, consumerId });
  }

  remove(member: Member) {
    if (!member.isPresent) return;
    this.members.delete(member.id);
    this.gone.set(member.id, member);
    for (const [consumerId, { receiverId, publisherId }] of this.consumers) {
      if (receiverId === member.id || publisherId === member.id) this.consumers.delete(consumerId);
    }
    this.tellAll({ type: 'peer-left', peerId: member.id });
    this.onChange?.(member, false);
  }

  close() {
    for (const member of this.members.values()) member.leave();
  }
}

/** The record with the marks that the service gave: its own of them count for nothing. */
export function withMarks(
  written: AppData,
  { userId, roleInRoom, isBroadcaster, isScreensharingPeer }: Marks,
): AppData {
  return { ...written, userId, roleInRoom, isBroadcaster, isScreensharingPeer };
}

/** Who a participant is to everybody. */
export interface Marks {
  /** Of the account. Guests have none. */
  userId?: unknown;
  roleInRoom?: unknown;
  isBroadcaster?: unknown;
  isScreensharingPeer?: unknown;
}

export interface MemberFields {
  participantId: string;
  role: PeerRole;
  producePermissions: TrackLabel[];
  isModerator: boolean;
}

/** Who has missed more notices than this joins anew. */
const keptNotices = 2000;

/** One participant. A simulated one has no socket and publishes nothing. */
export class Member {
  readonly id: string;
  readonly session = randomUUID();
  readonly visit = randomUUID();
  isModerator: boolean;
  lastSignalNumber = 0;
  readonly producers = new Map<string, ProducerState>();
  private readonly role: PeerRole;
  private permissions: Set<TrackLabel>;
  private graceTimer?: NodeJS.Timeout;
  private readonly latestNotices: string[] = [];
  private noticeCount = 0;
  private activityTimer?: NodeJS.Timeout;
  private isSentOut = false;

  constructor(
    readonly channel: Channel,
    { participantId, role, producePermissions, isModerator }: MemberFields,
    private appData: AppData,
    public socket?: WebSocket,
  ) {
    this.id = participantId;
    this.role = role;
    this.isModerator = isModerator;
    this.permissions = new Set(producePermissions);
  }

  /** False once it has left, was sent out or was replaced by another page. */
  get isPresent() {
    return this.channel.members.get(this.id) === this;
  }

  /** It sees and hears the call, and nobody counts it among the people there. */
  get isRecorder() {
    return Boolean(this.appData.isBroadcaster);
  }

  state(): PeerState {
    const { id, visit, role, appData } = this;
    return { id, visit, role, appData, permissions: [...this.permissions], producers: [...this.producers.values()] };
  }

  tell(notice: Notice) {
    this.send(JSON.stringify(notice));
  }

  /** What a participant misses while its network is lost is told when it is back. */
  send(text: string) {
    if (!this.socket && !this.graceTimer) return;
    this.noticeCount += 1;
    if (this.latestNotices.push(text) > keptNotices) this.latestNotices.shift();
    this.socket?.send(text);
  }

  /** Keeps the place of a participant whose socket broke. */
  wait(graceMs: number) {
    this.socket = undefined;
    this.graceTimer = setTimeout(() => this.leave(), graceMs);
  }

  resume(socket: WebSocket, heard: number) {
    if (this.isSentOut) throw new MediaRefusal('sent_out');
    const firstMissed = this.latestNotices.length - (this.noticeCount - heard);
    if (firstMissed < 0) {
      this.leave();
      throw new MediaRefusal('not_joined');
    }
    // Also who joins anew goes by what was decided about them until their place was given up.
    for (const text of this.latestNotices.slice(firstMissed)) socket.send(text);
    if (!this.isPresent) throw new MediaRefusal('not_joined');
    this.socket?.terminate();
    clearTimeout(this.graceTimer);
    this.graceTimer = undefined;
    this.socket = socket;
  }

  leave() {
    clearTimeout(this.graceTimer);
    clearTimeout(this.activityTimer);
    // Only who was lost may ask for them yet.
    if (this.socket) this.latestNotices.length = 0;
    this.channel.remove(this);
  }

  /** Some fields change what a moderator decides: `channel(id).find(participantId).updateAppData({ isOutOfScreen })`. */
  updateAppData(fields: AppData) {
    this.setAppData({ ...this.appData, ...fields });
  }

  /** What a client wrote, for itself or as a moderator for another. What the service alone decides stays as it is. */
  takeAppData(written: AppData) {
    this.setAppData(withMarks(written, this.appData));
  }

  private setAppData(appData: AppData) {
    this.appData = appData;
    this.channel.tellAll({ type: 'app-data', peerId: this.id, appData });
  }

  setPermission(label: TrackLabel, isAllowed: boolean) {
    const labels = new Set(this.permissions);
    if (isAllowed) labels.add(label);
    else labels.delete(label);
    this.setPermissions([...labels]);
  }

  setPermissions(labels: TrackLabel[]) {
    this.permissions = new Set(labels);
    this.channel.tellAll({ type: 'permissions', peerId: this.id, labels });
  }

  publish(fields: Omit<ProducerState, 'id' | 'publishedAt'>): string {
    if (!this.permissions.has(fields.label)) throw new MediaRefusal('not_permitted');
    const producer = { ...fields, id: randomUUID(), publishedAt: Date.now() };
    this.producers.set(producer.id, producer);
    this.channel.tellAll({ type: 'published', peerId: this.id, producer });
    return producer.id;
  }

  unpublish(producerId: string) {
    if (!this.producers.delete(producerId)) return;
    this.channel.tellAll({ type: 'unpublished', peerId: this.id, producerId });
  }

  changeProducer(producerId: string, change: Partial<ProducerState>) {
    const producer = this.producers.get(producerId);
    if (!producer) throw new MediaRefusal('not_found');
    if (producer.paused && change.paused === false && !this.permissions.has(producer.label)) {
      throw new MediaRefusal('not_permitted');
    }
    const changed = { ...producer, ...change };
    this.producers.set(producerId, changed);
    this.channel.tellAll({ type: 'producer-changed', peerId: this.id, producer: changed });
  }

  /** Switches devices off from outside: the participant is told, and everybody sees the track go. */
  closeTracks(labels: readonly TrackLabel[]) {
    for (const { id, label } of this.producers.values()) {
      if (!labels.includes(label)) continue;
      this.tell({ type: 'track-closed', label });
      this.unpublish(id);
    }
  }

  /** Who can't be told, or is gone already, learns it when they come back. */
  disconnect() {
    this.isSentOut = true;
    if (!this.isPresent) return;
    this.tell({ type: 'disconnected' });
    this.leave();
  }

  /** Asks whether somebody is still there; without an answer in time the client leaves. */
  askForActivity(time: number) {
    clearTimeout(this.activityTimer);
    this.tell({ type: 'activity-required', time });
    this.activityTimer = setTimeout(() => this.expireActivity(), time);
  }

  confirmActivity() {
    clearTimeout(this.activityTimer);
    this.tell({ type: 'activity-acquired' });
  }

  expireActivity() {
    clearTimeout(this.activityTimer);
    this.tell({ type: 'activity-expired' });
  }
}
