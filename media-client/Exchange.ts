import type { CapturedTrack } from './CapturedTrack.ts';
import type { ChannelPeer } from './ChannelPeer.ts';
import { PairConnection } from './PairConnection.ts';
import type { Notice, Signal } from './protocol.ts';
import { RemoteTrack } from './RemoteTrack.ts';
import type { Signaling } from './Signaling.ts';
import { MediaClientError, type TransportTimeoutReason } from './types.ts';

export interface ExchangeListener {
  findPeer(peerId: string): ChannelPeer | undefined;
  /** The own published track of a producer. */
  findSource(producerId: string): CapturedTrack | undefined;
  /** Nobody is reached. Told once, until somebody is reached again. */
  transportTimedOut(reason: TransportTimeoutReason): void;
  transportRestored(): void;
}

interface Subscription {
  peer: ChannelPeer;
  producerId: string;
  isMuted: boolean;
  track?: RemoteTrack;
  arrival: Promise<void>;
  settle(error?: Error): void;
}

interface Pair {
  peer: ChannelPeer;
  connection: PairConnection;
  timer?: ReturnType<typeof setTimeout>;
}

const connectTimeoutMs = 15_000;
/** Generous, since a busy machine that connects to many people at once takes its time; what can't work ends earlier. */
const arrivalTimeoutMs = 30_000;

/** What goes to and comes from other people: one connection for each, made when the first track is wanted. */
export class Exchange {
  readonly pairs = new Map<string, Pair>();
  private readonly subscriptions = new Map<string, Subscription>();
  private myId = '';
  private configuration: RTCConfiguration = {};
  private isBlocked = false;

  constructor(
    private readonly signaling: Signaling,
    private readonly listener: ExchangeListener,
  ) {}

  open(myId: string, configuration: RTCConfiguration) {
    this.myId = myId;
    this.configuration = configuration;
  }

  get receivedTracks(): { peer: ChannelPeer; track: RemoteTrack }[] {
    return [...this.subscriptions.values()].flatMap(({ peer, track }) => (track ? [{ peer, track }] : []));
  }

  async subscribe(peer: ChannelPeer, producerId: string, isMuted: boolean) {
    const running = this.find(producerId);
    if (running) return running[1].arrival;

    const consumerId = crypto.randomUUID();
    const subscription = createSubscription(peer, producerId, isMuted);
    this.subscriptions.set(consumerId, subscription);
    try {
      await this.signaling.request('subscribe', { consumerId, producerId, isMuted });
      await subscription.arrival;
    } catch (error) {
      subscription.settle(error as Error);
      this.subscriptions.delete(consumerId);
      this.signaling.request('unsubscribe', { consumerId }).catch(() => {});
      throw error;
    }
  }

  async unsubscribe(producerId: string) {
    const [consumerId, subscription] = this.find(producerId) ?? [];
    if (!consumerId || !subscription) return;
    await this.signaling.request('unsubscribe', { consumerId });
    this.end(consumerId, subscription);
  }

  apply(notice: Notice) {
    switch (notice.type) {
      case 'signal':
        return this.receive(notice.from, notice.signal);
      case 'consumer-added': {
        const { consumerId, producerId, ...delivery } = notice.consumer;
        const source = this.listener.findSource(producerId);
        const receiver = this.listener.findPeer(notice.peerId);
        if (source && receiver) this.pairWith(receiver).send(consumerId, source, delivery);
        return;
      }
      case 'consumer-changed':
        void this.pairs
          .get(notice.peerId)
          ?.connection.changeDelivery(notice.consumerId, notice.delivery)
          .catch(reportError);
        return;
      case 'consumer-removed':
        return this.pairs.get(notice.peerId)?.connection.stopSending(notice.consumerId);
    }
  }

  producerChanged(peer: ChannelPeer, producerId: string) {
    const producer = peer.producer(producerId);
    if (producer) this.find(producerId)?.[1].track?.setProducer(producer);
  }

  producerGone(producerId: string) {
    const [consumerId, subscription] = this.find(producerId) ?? [];
    if (consumerId && subscription) this.end(consumerId, subscription);
  }

  peerLeft(peer: ChannelPeer) {
    for (const [consumerId, subscription] of this.subscriptions) {
      if (subscription.peer === peer) this.end(consumerId, subscription);
    }
    const pair = this.pairs.get(peer.id);
    if (pair) closePair(pair);
    this.pairs.delete(peer.id);
  }

  async refresh(source: CapturedTrack) {
    await Promise.all([...this.pairs.values()].map(({ connection }) => connection.refresh(source)));
  }

  stopSource(source: CapturedTrack) {
    for (const { connection } of this.pairs.values()) connection.stopSource(source);
  }

  /** A network that was changed under the signalling socket has broken the paths too; their own alarm comes late. */
  repair() {
    for (const { connection } of this.pairs.values()) if (isBroken(connection)) connection.restart();
  }

  restartIce() {
    for (const { connection } of this.pairs.values()) connection.restart();
  }

  /** The new policy holds for connections to come and, from their next start, for the present ones. */
  setPolicy(iceTransportPolicy: RTCIceTransportPolicy) {
    this.configuration = { ...this.configuration, iceTransportPolicy };
    for (const { connection } of this.pairs.values()) connection.connection.setConfiguration(this.configuration);
    this.restartIce();
  }

  close() {
    for (const [consumerId, subscription] of this.subscriptions) this.end(consumerId, subscription);
    for (const pair of this.pairs.values()) closePair(pair);
    this.pairs.clear();
    this.isBlocked = false;
  }

  private find(producerId: string) {
    return [...this.subscriptions].find(([, subscription]) => subscription.producerId === producerId);
  }

  private end(consumerId: string, { peer, track, settle }: Subscription) {
    this.subscriptions.delete(consumerId);
    settle(new MediaClientError('not_found', 'The track is gone'));
    if (!track) return;
    track.observer.emit('track-end');
    peer.observer.emit('track-end', track);
  }

  private receive(from: string, signal: Signal) {
    if (signal.type === 'layer')
      return this.subscriptions.get(signal.consumerId)?.track?.setReceivedLayer(signal.layer);
    const peer = this.listener.findPeer(from);
    if (peer) this.pairWith(peer).receive(signal);
  }

  private signal({ id: to, visit }: ChannelPeer, signal: Signal) {
    this.signaling.post({ to, visit, signal });
  }

  private pairWith(peer: ChannelPeer): PairConnection {
    const known = this.pairs.get(peer.id);
    if (known) return known.connection;

    const connection = new PairConnection(this.configuration, this.myId < peer.id, {
      signal: (signal) => this.signal(peer, signal),
      trackArrived: (consumerId, transceiver) => this.trackArrived(consumerId, transceiver),
      // Not sooner: a page that is slow to answer is no fault of the network.
      connecting: () => this.awaitConnection(pair),
      disconnected: async () => {
        await this.signaling.check();
        // Without the service nothing is agreed upon: it is made up for when that is back.
        if (!this.signaling.isLost && isBroken(connection)) connection.restart();
      },
      connected: () => {
        stopWaiting(pair);
        if (!this.isBlocked) return;
        this.isBlocked = false;
        this.listener.transportRestored();
      },
      failed: () => {
        connection.restart();
        this.awaitConnection(pair);
      },
    });
    const pair: Pair = { peer, connection };
    this.pairs.set(peer.id, pair);
    return connection;
  }

  private awaitConnection(pair: Pair) {
    if (!this.isNeeded(pair)) return;
    pair.timer ??= setTimeout(() => {
      stopWaiting(pair);
      if (!this.isNeeded(pair)) return;
      const { connection } = pair.connection;
      const isPathFound = ['connected', 'completed'].includes(connection.iceConnectionState);
      const isAnybodyReached = [...this.pairs.values()].some(
        (other) => other.connection.connection.connectionState === 'connected',
      );
      // Whatever is in the way may go away.
      pair.connection.restart();
      this.awaitConnection(pair);
      // When somebody else is reached, the fault is at the other end: a new join of this client would not help. And no
      // path is agreed upon while the service can't be reached.
      if (isAnybodyReached || this.signaling.isLost || this.isBlocked) return;
      this.isBlocked = true;
      this.listener.transportTimedOut(isPathFound ? 'dtls' : 'ice');
    }, connectTimeoutMs);
  }

  /** Without a track to carry no path is looked for, and none is missing. */
  private isNeeded({ peer, connection }: Pair) {
    return connection.isSending || [...this.subscriptions.values()].some((subscription) => subscription.peer === peer);
  }

  private trackArrived(consumerId: string, { receiver }: RTCRtpTransceiver) {
    const subscription = this.subscriptions.get(consumerId);
    if (!subscription || subscription.track) return;
    const { peer, producerId, isMuted } = subscription;
    const producer = peer.producer(producerId);
    if (!producer) return;

    const track = new RemoteTrack(consumerId, producer, receiver, isMuted, {
      changeDelivery: (id, change) => this.signaling.request('changeConsumer', { consumerId: id, ...change }),
      signal: (signal) => this.signal(peer, signal),
      pausedHere: ({ isPaused, label }) => peer.observer.emit(isPaused ? 'track-paused' : 'track-resumed', { label }),
    });
    subscription.track = track;
    peer.observer.emit('track-start', track);
    subscription.settle();
  }
}

const isBroken = ({ connection }: PairConnection) => ['disconnected', 'failed'].includes(connection.connectionState);

function closePair(pair: Pair) {
  stopWaiting(pair);
  pair.connection.close();
}

function stopWaiting(pair: Pair) {
  clearTimeout(pair.timer);
  pair.timer = undefined;
}

function createSubscription(peer: ChannelPeer, producerId: string, isMuted: boolean): Subscription {
  let settle!: Subscription['settle'];
  const arrival = new Promise<void>((resolve, reject) => {
    const timer = setTimeout(
      () => reject(new MediaClientError('timeout', 'The track did not arrive')),
      arrivalTimeoutMs,
    );
    settle = (error) => {
      clearTimeout(timer);
      if (error) reject(error);
      else resolve();
    };
  });
  // Whoever subscribed hears of a failure through the request; this keeps it from being reported twice.
  arrival.catch(() => {});
  return { peer, producerId, isMuted, arrival, settle };
}
