import { ChannelPeer, type PeerRequests } from './ChannelPeer.ts';
import type { ChannelState, Notice, PeerState } from './protocol.ts';

/** What changes in the roster that others must act on, before the peers themselves tell of it. */
export interface RosterListener {
  peerJoined(peer: ChannelPeer): void;
  peerLeft(peer: ChannelPeer): void;
  /** The producer paused, resumed or changed its layers. */
  producerChanged(peer: ChannelPeer, producerId: string): void;
  /** The producer is no longer on offer. */
  producerGone(peer: ChannelPeer, producerId: string): void;
  permissionsChanged(peer: ChannelPeer): void;
  /** Something was told of a peer that nobody has heard of. */
  strangerNoticed(type: string, peerId: string): void;
}

/** Who is in the channel, kept up to date from the service's notices. */
export class Roster {
  private peers = new Map<string, ChannelPeer>();

  constructor(
    private readonly requests: PeerRequests,
    private readonly listener: RosterListener,
  ) {}

  get all(): ChannelPeer[] {
    return [...this.peers.values()];
  }

  get me(): ChannelPeer | undefined {
    return this.all.find(({ isMe }) => isMe);
  }

  find(peerId: string) {
    return this.peers.get(peerId);
  }

  open({ peers }: ChannelState, myId: string) {
    this.peers = new Map(peers.map((peer) => [peer.id, new ChannelPeer(peer, peer.id === myId, this.requests)]));
  }

  clear() {
    this.peers.clear();
  }

  /**
   * Brings the roster to the service's state. People who came meanwhile are added without a word, since whoever asked
   * for the state reads the whole list after it; everything else is told as if it happened now.
   */
  sync({ peers }: ChannelState) {
    const present = new Set(peers.map(({ id }) => id));
    for (const peer of this.all) if (!present.has(peer.id)) this.remove(peer.id);
    for (const state of peers) {
      const peer = this.peers.get(state.id);
      if (peer) this.update(peer, state);
      else this.peers.set(state.id, new ChannelPeer(state, false, this.requests));
    }
  }

  apply(notice: Notice) {
    if (notice.type === 'peer-joined') return this.add(notice.peer);
    if (notice.type === 'peer-left') return this.remove(notice.peerId);
    if (!isAboutPeer(notice)) return;

    const peer = this.peers.get(notice.peerId);
    if (!peer) return this.listener.strangerNoticed(notice.type, notice.peerId);
    switch (notice.type) {
      case 'app-data':
        return peer.setAppData(notice.appData);
      case 'permissions':
        return this.setPermissions(peer, notice.labels);
      case 'published':
        return peer.setProducer(notice.producer);
      case 'producer-changed':
        return this.changeProducer(peer, notice.producer);
      case 'unpublished':
        return this.removeProducer(peer, notice.producerId);
    }
  }

  /** The peer comes first, without its publications; each of them is told after it. */
  private add(state: PeerState) {
    const peer = new ChannelPeer({ ...state, producers: [] }, false, this.requests);
    this.peers.set(peer.id, peer);
    this.listener.peerJoined(peer);
    for (const producer of state.producers) peer.setProducer(producer);
  }

  private remove(peerId: string) {
    const peer = this.peers.get(peerId);
    if (!peer) return;
    this.peers.delete(peerId);
    this.listener.peerLeft(peer);
  }

  private update(peer: ChannelPeer, state: PeerState) {
    if (!isEqual(peer.appData, state.appData)) peer.setAppData(state.appData);
    if (!isEqual(peer.producePermissions, state.permissions)) this.setPermissions(peer, state.permissions);
    const offered = new Set(state.producers.map(({ id }) => id));
    for (const { id } of peer.producers) if (!offered.has(id)) this.removeProducer(peer, id);
    for (const producer of state.producers) this.changeProducer(peer, producer);
  }

  private setPermissions(peer: ChannelPeer, labels: PeerState['permissions']) {
    peer.setPermissions(labels);
    this.listener.permissionsChanged(peer);
  }

  private changeProducer(peer: ChannelPeer, producer: PeerState['producers'][number]) {
    peer.setProducer(producer);
    // A producer is hidden from others only.
    if (producer.isHidden && !peer.isMe) this.listener.producerGone(peer, producer.id);
    else this.listener.producerChanged(peer, producer.id);
  }

  private removeProducer(peer: ChannelPeer, producerId: string) {
    this.listener.producerGone(peer, producerId);
    peer.removeProducer(producerId);
  }
}

type NoticeAboutPeer = Extract<
  Notice,
  { type: 'app-data' | 'permissions' | 'published' | 'producer-changed' | 'unpublished' }
>;

const typesAboutPeers = new Set(['app-data', 'permissions', 'published', 'producer-changed', 'unpublished']);
const isAboutPeer = (notice: Notice): notice is NoticeAboutPeer => typesAboutPeers.has(notice.type);

/** Both sides came out of the same JSON, so that equal records have equal texts. */
const isEqual = (left: unknown, right: unknown) => JSON.stringify(left) === JSON.stringify(right);
