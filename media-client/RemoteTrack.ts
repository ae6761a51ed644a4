/*
 * Represents one track received from another person and turns this client's wishes about it into
 * requests to whoever sends it. Muting and pausing both end up in one delivery flag, while a
 * choice of layer goes out as a request that then waits until the new layer is reported back. The
 * sending side's state comes in through setProducer and setReceivedLayer, and the getters compute
 * from it on each read, so nothing derived has to be kept in step.
 */
import { Emitter } from './Emitter.ts';
import type { Delivery, ProducerState, Signal } from './protocol.ts';
import {
  MediaClientError,
  type ConnectionScores,
  type Consumer,
  type InboundAudioStats,
  type InboundVideoStats,
  type ReceivedTrack,
  type ReceivedTrackEvents,
} from './types.ts';

/** How a received track reaches whoever sends it. */
export interface RemoteTrackRequests {
  changeDelivery(consumerId: string, change: Partial<Delivery>): Promise<void>;
  signal(signal: Signal): void;
  /** Tells the peer's listeners that this client paused or resumed the track. */
  pausedHere(track: RemoteTrack): void;
}

const layerTimeoutMs = 3000;

/** One track that another person sends to this client. */
export class RemoteTrack implements ReceivedTrack {
  readonly observer = new Emitter<ReceivedTrackEvents>();
  readonly isRemote = true;
  readonly label: ReceivedTrack['label'];
  readonly kind: ReceivedTrack['kind'];
  isMuted: boolean;
  connectionScores: ConnectionScores = {};
  videoWebRTCStats?: InboundVideoStats;
  audioWebRTCStats?: InboundAudioStats;
  private isPausedHere = false;
  private requestedLayer?: number;
  private receivedLayer = 0;
  private onLayer?: (layer: number) => void;

  constructor(
    readonly consumerId: string,
    private producer: ProducerState,
    readonly receiver: RTCRtpReceiver,
    isMuted: boolean,
    private readonly requests: RemoteTrackRequests,
  ) {
    this.label = producer.label;
    this.kind = producer.kind;
    this.isMuted = isMuted;
  }

  get mediaStreamTrack() {
    return this.receiver.track;
  }

  get producerId() {
    return this.producer.id;
  }

  get isPaused() {
    return this.producer.paused || this.isPausedHere;
  }

  get consumer(): Consumer {
    const { consumerId: id, producer, isPausedHere } = this;
    // For audio, paused tells only of this client's own pause; the video result below also counts
    // a pause by the sender.
    if (this.kind === 'audio') return { id, producerId: producer.id, paused: isPausedHere, availableSpatialLayers: [] };
    return {
      id,
      producerId: producer.id,
      paused: this.isPaused,
      spatialLayers: producer.layers.length,
      temporalLayers: 1,
      currentSpatialLayer: this.receivedLayer,
      currentTemporalLayer: 0,
      requestedSpatialLayer: this.requestedLayer,
      currentMaxSpatialLayer: producer.layers.length - 1,
      currentSpatialLayerParams: producer.layers[this.receivedLayer],
      availableSpatialLayers: producer.layers,
    };
  }

  /**
   * The flag changes only after the request has succeeded, so a rejected request leaves the old
   * state in place.
   */
  async mute() {
    await this.deliver(true, this.isPausedHere);
    this.isMuted = true;
  }

  async unmute() {
    await this.deliver(false, this.isPausedHere);
    this.isMuted = false;
  }

  async pause() {
    await this.deliver(this.isMuted, true);
    this.isPausedHere = true;
    // Told after the flag is set, so that a listener who reads isPaused gets the new value.
    this.requests.pausedHere(this);
  }

  async resume() {
    await this.deliver(this.isMuted, false);
    this.isPausedHere = false;
    this.requests.pausedHere(this);
  }

  async requestKeyFrame() {
    this.requests.signal({ type: 'key-frame', consumerId: this.consumerId });
  }

  /** Done once the sender has switched, so that nobody asks again for what is on its way. */
  async requestVideoPreferredLayers({ spatialLayer: layer }: { spatialLayer: number }) {
    // With three layers, 0 to 2 pass and 3 throws; a track without layers refuses every number.
    if (!this.producer.layers[layer]) throw new MediaClientError('not_found', `There is no layer ${layer}`);
    this.requestedLayer = layer;
    if (layer === this.receivedLayer) return;

    let timer: ReturnType<typeof setTimeout> | undefined;
    const isSwitched = new Promise<void>((resolve, reject) => {
      timer = setTimeout(() => reject(new MediaClientError('timeout', 'The layer did not change')), layerTimeoutMs);
      // Set before changeDelivery is called, so that a layer reported before that request resolves
      // still counts.
      this.onLayer = (received) => {
        if (received === layer) resolve();
      };
    });
    try {
      await Promise.all([isSwitched, this.requests.changeDelivery(this.consumerId, { layer })]);
    } finally {
      clearTimeout(timer);
    }
  }

  setReceivedLayer(layer: number) {
    this.receivedLayer = layer;
    this.onLayer?.(layer);
  }

  setProducer(producer: ProducerState) {
    this.producer = producer;
  }

  /**
   * Pause and mute share one flag: unmuting a track that is paused here sends false || true, so
   * the sender keeps it muted until resume.
   */
  private deliver(isMuted: boolean, isPaused: boolean) {
    return this.requests.changeDelivery(this.consumerId, { isMuted: isMuted || isPaused });
  }
}
