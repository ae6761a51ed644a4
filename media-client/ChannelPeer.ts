/*
 * Keeps what is known of one participant and tells listeners when it changes. Requests go the
 * other way: they are handed to the client with this peer or its id, and change nothing here by
 * themselves. New state comes in through the setters, which store it before they emit, so a
 * handler already reads the new values. Hidden producers are kept and can be looked up, but are
 * left out of the publications and cause no events.
 */
import { Emitter } from './Emitter.ts';
import type { PeerState, ProducerState } from './protocol.ts';
import type { AppData, MediaPeer, MediaPeerEvents, Producer, Publication, TrackLabel } from './types.ts';

/** What a peer asks of the client that it belongs to. */
export interface PeerRequests {
  subscribe(peer: ChannelPeer, producerId: string, isMuted: boolean): Promise<void>;
  unsubscribe(peer: ChannelPeer, producerId: string): Promise<void>;
  setPermission(peerId: string, label: TrackLabel, isAllowed: boolean): Promise<void>;
}

/** One participant as the signalling service describes it. */
export class ChannelPeer implements MediaPeer {
  readonly observer = new Emitter<MediaPeerEvents>();
  readonly id: string;
  readonly visit: string;
  readonly role: MediaPeer['role'];
  appData: AppData;
  producePermissions: TrackLabel[];
  private known: ReadonlyMap<string, ProducerState>;

  constructor(
    state: PeerState,
    readonly isMe: boolean,
    private readonly requests: PeerRequests,
  ) {
    this.id = state.id;
    this.visit = state.visit;
    this.role = state.role;
    this.appData = state.appData;
    this.producePermissions = state.permissions;
    this.known = new Map(state.producers.map((producer) => [producer.id, producer]));
  }

  get producers(): Producer[] {
    return [...this.known.values()].map(({ id, kind, label, paused }) => ({ id, kind, label, paused }));
  }

  get publishedMedia(): Publication[] {
    return [...this.known.values()].filter(({ isHidden }) => !isHidden).map(publicationOf);
  }

  /**
   * Also finds hidden producers. Exchange looks here when a track arrives and drops the arrival if
   * the id is unknown, so the producer has to be set before its media comes.
   */
  producer(producerId: string): ProducerState | undefined {
    return this.known.get(producerId);
  }

  subscribe(producerId: string, isMuted = false) {
    return this.requests.subscribe(this, producerId, isMuted);
  }

  unsubscribe(producerId: string) {
    return this.requests.unsubscribe(this, producerId);
  }

  addProducePermission(label: TrackLabel) {
    return this.requests.setPermission(this.id, label, true);
  }

  removeProducePermission(label: TrackLabel) {
    return this.requests.setPermission(this.id, label, false);
  }

  setAppData(appData: AppData) {
    this.appData = appData;
    this.observer.emit('app-data-updated', appData);
  }

  setPermissions(labels: TrackLabel[]) {
    this.producePermissions = labels;
    this.observer.emit('produce-permissions-changed', { labels });
  }

  /** Takes a new, changed or unchanged producer and says what is different. */
  setProducer(producer: ProducerState) {
    const before = this.known.get(producer.id);
    // The same id replaces the entry, so a repeated producer is not listed twice.
    this.known = new Map(this.known).set(producer.id, producer);
    const publication = publicationOf(producer);
    if (!before) {
      if (!producer.isHidden) this.observer.emit('media-published', publication);
      return;
    }
    // From here on only a flip of `paused` counts: false to true emits the two paused events, true
    // again emits nothing.
    if (before.isHidden || producer.isHidden || before.paused === producer.paused) return;
    const { label, paused } = producer;
    this.observer.emit(paused ? 'publisher-paused' : 'publisher-resumed', publication);
    // Exchange emits these two names on this observer as well, when a received track is paused on
    // this side.
    this.observer.emit(paused ? 'track-paused' : 'track-resumed', { label });
  }

  removeProducer(producerId: string) {
    const producer = this.known.get(producerId);
    // A second removal of the same id ends here, without another event.
    if (!producer) return;
    this.known = new Map([...this.known].filter(([id]) => id !== producerId));
    if (!producer.isHidden) this.observer.emit('media-unpublished', publicationOf(producer));
  }
}

/**
 * Drops `isHidden`, so callers have to check it themselves before they pass the result on.
 */
const publicationOf = ({ id, publishedAt, kind, label, paused }: ProducerState): Publication => ({
  producerId: id,
  publishedAt,
  kind,
  label,
  paused,
});
