import type { Delivery, ProducerState, Signal } from './protocol.ts';
import type { Encoding, MediaKind, TrackLabel } from './types.ts';

/** What a pair needs of the track that it sends. */
export interface OutgoingSource {
  readonly label: TrackLabel;
  readonly mediaStreamTrack: MediaStreamTrack;
  /** False while it is paused or not permitted. */
  readonly isSending: boolean;
  getEncodings(): Encoding[];
  getPreferredCodec(): string | undefined;
}

export interface PairListener {
  signal(signal: Signal): void;
  /** A track that the other side sends for one of this client's subscriptions. */
  trackArrived(consumerId: string, transceiver: RTCRtpTransceiver): void;
  /** Both sides have agreed, so that a path is being looked for. */
  connecting(): void;
  connected(): void;
  disconnected(): void;
  failed(): void;
}

interface Outgoing {
  source: OutgoingSource;
  delivery: Delivery;
  /** Missing until the leading side has made room for the track. */
  transceiver?: RTCRtpTransceiver;
  /** The last change of the sender's parameters. */
  changed: Promise<unknown>;
  /** Begins with the first picture that goes out. Once it is over, the browser knows what the line carries. */
  trial?: 'running' | 'over';
}

/** Browsers take every line for a weak one until they learn better, within a second. On a weak one all takes longer. */
const trialMs = 5000;

/**
 * The connection to one other person. Each subscription has a media section of its own, which ends with it, and carries
 * the one layer that the receiver asked for.
 *
 * One side leads: it alone makes offers, and the other asks it for room. Offers that cross cost connections.
 */
export class PairConnection {
  readonly connection: RTCPeerConnection;
  private readonly outgoing = new Map<string, Outgoing>();
  /** The leading side's sections for what the other one sends. */
  private readonly incoming = new Map<string, RTCRtpTransceiver>();
  /** Signals are worked off one after the other, since each step waits for the browser. */
  private work: Promise<unknown> = Promise.resolve();

  constructor(
    configuration: RTCConfiguration,
    private readonly isLeading: boolean,
    private readonly listener: PairListener,
  ) {
    const connection = new RTCPeerConnection(configuration);
    this.connection = connection;
    if (isLeading) connection.addEventListener('negotiationneeded', () => this.inTurn(() => this.offer()));
    connection.addEventListener('icecandidate', ({ candidate }) => {
      // In turn, since the other side can't take it before the description that it belongs to.
      if (candidate) this.inTurn(() => listener.signal({ type: 'candidate', candidate: candidate.toJSON() }));
    });
    connection.addEventListener('signalingstatechange', () => {
      if (connection.signalingState === 'stable' && connection.connectionState !== 'connected') listener.connecting();
    });
    connection.addEventListener('connectionstatechange', () => {
      if (connection.connectionState === 'connected') {
        const [first] = connection.getTransceivers();
        // Firefox before 125 says nothing of the path.
        first?.sender.transport?.iceTransport?.addEventListener('selectedcandidatepairchange', this.renewPictures);
        listener.connected();
      }
      if (connection.connectionState === 'disconnected') listener.disconnected();
      if (connection.connectionState === 'failed') listener.failed();
    });
  }

  get isSending() {
    return this.outgoing.size > 0;
  }

  send(consumerId: string, source: OutgoingSource, delivery: Delivery) {
    const outgoing: Outgoing = { source, delivery, changed: Promise.resolve() };
    this.outgoing.set(consumerId, outgoing);
    const { mediaStreamTrack } = source;
    const kind = mediaStreamTrack.kind as MediaKind;
    const codec = source.getPreferredCodec();
    if (!this.isLeading) return this.listener.signal({ type: 'room-wanted', consumerId, kind, codec });
    outgoing.transceiver = this.connection.addTransceiver(mediaStreamTrack, {
      direction: 'sendonly',
      sendEncodings: [encodingFor(source, delivery)],
    });
    preferCodec(outgoing.transceiver, kind, codec);
    this.applyDelivery(outgoing).catch(reportError);
  }

  async changeDelivery(consumerId: string, delivery: Delivery) {
    const outgoing = this.outgoing.get(consumerId);
    if (!outgoing) return;
    const isOtherLayer = outgoing.delivery.layer !== delivery.layer;
    outgoing.delivery = delivery;
    await this.applyDelivery(outgoing);
    if (isOtherLayer) this.listener.signal({ type: 'layer', consumerId, layer: delivery.layer });
  }

  /** The source paused, resumed, changed its platform track or its encodings. */
  async refresh(source: OutgoingSource) {
    for (const outgoing of this.outgoing.values()) {
      if (outgoing.source !== source || !outgoing.transceiver) continue;
      const { sender } = outgoing.transceiver;
      if (sender.track !== source.mediaStreamTrack) await sender.replaceTrack(source.mediaStreamTrack);
      await this.applyDelivery(outgoing);
    }
  }

  stopSending(consumerId: string) {
    const transceiver = this.outgoing.get(consumerId)?.transceiver;
    this.outgoing.delete(consumerId);
    if (this.isLeading) return transceiver?.stop();
    this.listener.signal({ type: 'room-left', consumerId });
    transceiver?.sender.replaceTrack(null).catch(reportError);
  }

  stopSource(source: OutgoingSource) {
    for (const [consumerId, outgoing] of this.outgoing) {
      if (outgoing.source === source) this.stopSending(consumerId);
    }
  }

  /** The media sections that carry a source, for its statistics. */
  midsOf(source: OutgoingSource): string[] {
    return [...this.outgoing.values()].flatMap(({ source: sent, transceiver }) =>
      sent === source && transceiver?.mid ? [transceiver.mid] : [],
    );
  }

  restart() {
    if (this.isLeading) this.connection.restartIce();
    else this.listener.signal({ type: 'restart-wanted' });
  }

  receive(signal: Signal) {
    // Not in turn, so that it still gets into an offer that is being made.
    if (signal.type === 'room-wanted') this.makeRoom(signal);
    else this.inTurn(() => this.take(signal));
  }

  close() {
    this.outgoing.clear();
    this.connection.close();
  }

  private inTurn(step: () => unknown) {
    this.work = this.work.then(step).catch((error) => this.report(error));
  }

  private report(error: unknown) {
    if (this.connection.signalingState !== 'closed') reportError(error);
  }

  private take(signal: Signal) {
    if (this.connection.signalingState === 'closed') return undefined;
    switch (signal.type) {
      case 'offer':
        return this.answer(signal);
      case 'answer':
        return this.finish(signal.description);
      case 'candidate':
        return this.connection.addIceCandidate(signal.candidate);
      case 'room-left':
        this.incoming.get(signal.consumerId)?.stop();
        return void this.incoming.delete(signal.consumerId);
      case 'restart-wanted':
        return this.connection.restartIce();
      case 'key-frame':
        return this.sendKeyFrame(signal.consumerId);
      default:
        return undefined;
    }
  }

  private makeRoom({ consumerId, kind, codec }: Extract<Signal, { type: 'room-wanted' }>) {
    try {
      const transceiver = this.connection.addTransceiver(kind, { direction: 'recvonly' });
      this.incoming.set(consumerId, transceiver);
      preferCodec(transceiver, kind, codec);
    } catch (error) {
      this.report(error);
    }
  }

  private async offer() {
    const { connection } = this;
    // Whatever else changed meanwhile is in this offer, or asks for the next one.
    if (connection.signalingState !== 'stable') return;
    const findNewSections = () => connection.getTransceivers().filter(({ mid }) => !mid);
    let description: RTCSessionDescriptionInit;
    let count: number;
    // Somebody's sound and picture are wanted one right after the other: a second round would hold up the picture.
    // When one has ended meanwhile there is no way around it, since browsers refuse an offer that is made anew then.
    do {
      count = findNewSections().length;
      description = await connection.createOffer();
    } while (findNewSections().length > count && findNewSections().every(({ direction }) => direction !== 'stopped'));
    // Once only: after a second description some connections never look for a path.
    await connection.setLocalDescription(description);
    const sent = [...this.outgoing].map(([consumerId, { transceiver }]) => [transceiver?.mid, consumerId]);
    const received = [...this.incoming].map(([consumerId, { mid }]) => [mid, consumerId]);
    this.listener.signal({
      type: 'offer',
      description: this.localDescription,
      sent: Object.fromEntries(sent),
      received: Object.fromEntries(received),
    });
  }

  private async answer({ description, sent, received }: Extract<Signal, { type: 'offer' }>) {
    const { connection } = this;
    await connection.setRemoteDescription(withSilenceSaved(description));
    const fresh: Outgoing[] = [];
    for (const transceiver of connection.getTransceivers()) {
      const { mid } = transceiver;
      if (!mid || transceiver.direction === 'stopped') continue;
      if (sent[mid]) this.listener.trackArrived(sent[mid], transceiver);
      const outgoing = this.outgoing.get(received[mid] ?? '');
      if (!outgoing || outgoing.transceiver) continue;
      outgoing.transceiver = transceiver;
      transceiver.direction = 'sendonly';
      fresh.push(outgoing);
    }
    await connection.setLocalDescription();
    this.listener.signal({ type: 'answer', description: this.localDescription });
    // Not in turn: a sender that is slow to start must not hold up the next signal.
    for (const outgoing of fresh) this.start(outgoing).catch((error) => this.report(error));
  }

  /** The track comes last, so that nothing goes out before it is known how much of it is wanted. */
  private async start(outgoing: Outgoing) {
    await this.applyDelivery(outgoing);
    const isStillWanted = [...this.outgoing.values()].includes(outgoing);
    if (isStillWanted) await outgoing.transceiver?.sender.replaceTrack(outgoing.source.mediaStreamTrack);
  }

  private async finish(description: RTCSessionDescriptionInit) {
    await this.connection.setRemoteDescription(withSilenceSaved(description));
    for (const [consumerId, transceiver] of this.incoming) {
      if (transceiver.currentDirection === 'recvonly') this.listener.trackArrived(consumerId, transceiver);
    }
  }

  private get localDescription(): RTCSessionDescriptionInit {
    const { type, sdp } = this.connection.localDescription!;
    return { type, sdp };
  }

  private applyDelivery(outgoing: Outgoing) {
    return changeSender(outgoing, async (sender) => {
      const { source, delivery } = outgoing;
      const parameters = sender.getParameters();
      if (!parameters.encodings?.[0]) return;
      const encoding = encodingFor(source, delivery);
      parameters.encodings = [{ ...parameters.encodings[0], ...encoding }];
      if (source.mediaStreamTrack.kind === 'video') {
        if (encoding.active && !outgoing.trial) this.tryLine(outgoing);
        // On a weak line a person grows softer and goes on moving, while text has to stay legible and may stutter. But a
        // soft picture takes seconds to grow sharp again: nobody begins with one, since the line may only seem weak.
        const mayShrink = source.label === 'camera' && outgoing.trial === 'over';
        parameters.degradationPreference = mayShrink ? 'maintain-framerate' : 'maintain-resolution';
      }
      await sender.setParameters(parameters);
    });
  }

  private tryLine(outgoing: Outgoing) {
    outgoing.trial = 'running';
    setTimeout(() => {
      outgoing.trial = 'over';
      const isStillWanted = [...this.outgoing.values()].includes(outgoing);
      if (isStillWanted) this.applyDelivery(outgoing).catch((error) => this.report(error));
    }, trialMs);
  }

  /**
   * On another path: what was lost before it was found would hold up all pictures that build on it. New pictures need
   * none of that, and a weak line has no room for it.
   */
  private readonly renewPictures = () => {
    for (const [consumerId, { trial }] of this.outgoing) {
      if (trial === 'over') this.sendKeyFrame(consumerId).catch((error) => this.report(error));
    }
  };

  private async sendKeyFrame(consumerId: string) {
    const outgoing = this.outgoing.get(consumerId);
    if (!outgoing) return;
    await changeSender(outgoing, async (sender) => {
      // A second argument that the platform's types don't list yet; browsers without it ignore it.
      const setParameters = sender.setParameters.bind(sender) as (parameters: object, options: object) => Promise<void>;
      await setParameters(sender.getParameters(), { encodingOptions: [{ keyFrame: true }] });
    });
  }
}

/** One change after the other: browsers refuse parameters that were read before another change has ended. */
function changeSender(outgoing: Outgoing, change: (sender: RTCRtpSender) => Promise<void>): Promise<void> {
  const changed = outgoing.changed.then(() => outgoing.transceiver && change(outgoing.transceiver.sender));
  outgoing.changed = changed.catch(() => {});
  return changed;
}

function encodingFor(source: OutgoingSource, { isMuted, layer }: Delivery): RTCRtpEncodingParameters {
  const encodings = source.getEncodings();
  const encoding = encodings[Math.min(layer, encodings.length - 1)] ?? {};
  const active = source.isSending && !isMuted;
  const { maxBitrate, maxFramerate, scaleResolutionDownBy = 1 } = encoding;
  const common = maxBitrate === undefined ? { active } : { active, maxBitrate };
  if (source.mediaStreamTrack.kind === 'audio') return common;
  return maxFramerate === undefined
    ? { ...common, scaleResolutionDownBy }
    : { ...common, scaleResolutionDownBy, maxFramerate };
}

/** Only in an offer: who answers sends with the codec that stands first there. */
function preferCodec(transceiver: RTCRtpTransceiver, kind: MediaKind, preferred: string | undefined) {
  const wanted = `${kind}/${preferred}`.toLowerCase();
  const codecs = RTCRtpReceiver.getCapabilities(kind)?.codecs ?? [];
  const isWanted = ({ mimeType }: { mimeType: string }) => mimeType.toLowerCase() === wanted;
  if (!codecs.some(isWanted)) return;
  transceiver.setCodecPreferences?.([...codecs.filter(isWanted), ...codecs.filter((codec) => !isWanted(codec))]);
}

/** Asks the other side to send next to nothing while nobody speaks. */
const withSilenceSaved = ({ type, sdp }: RTCSessionDescriptionInit): RTCSessionDescriptionInit => ({
  type,
  sdp: sdp?.replace(/useinbandfec=1(?!;usedtx)/g, 'useinbandfec=1;usedtx=1'),
});

export const layersOf = (settings: MediaTrackSettings, encodings: Encoding[]): ProducerState['layers'] =>
  encodings.map((encoding) => {
    const { scaleResolutionDownBy = 1, maxBitrate, maxFramerate } = encoding;
    const scaled = (side?: number) => side && Math.round(side / scaleResolutionDownBy);
    const size = { width: scaled(settings.width), height: scaled(settings.height) };
    return { ...size, scaleResolutionDownBy, maxBitrate, maxFramerate };
  });
