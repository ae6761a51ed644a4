import { Emitter } from './Emitter.ts';
import { layersOf, type OutgoingSource } from './PairConnection.ts';
import type {
  ConnectionScores,
  EncoderConfig,
  LocalTrack,
  LocalTrackEvents,
  LocalTrackInfo,
  OutboundAudioStats,
  OutboundVideoStats,
  Producer,
  TrackLabel,
} from './types.ts';

/** What a local track needs of the channel that it is published in. */
export interface Publisher {
  /** Gives the track its `producerId`. */
  publish(track: CapturedTrack): Promise<void>;
  unpublish(track: CapturedTrack): Promise<void>;
  setPaused(track: CapturedTrack, isPaused: boolean): Promise<void>;
  /** The track carries another platform track, or other encodings. */
  sourceChanged(track: CapturedTrack): Promise<void>;
  isPermitted(label: TrackLabel): boolean;
  kits: Kits;
}

/** Effects and noise suppression on own tracks. */
export interface Kits {
  effectsUnavailable(): void;
  noiseSuppressionChanged(isOn: boolean): void;
}

export interface CaptureOptions {
  label: TrackLabel;
  mediaStreamTrack: MediaStreamTrack;
  encoderConfig?: EncoderConfig;
  isPreview?: boolean;
  stopTrackOnPause?: boolean;
  /** Only devices can be captured again without asking the person. */
  constraints?: MediaTrackConstraints;
  /** Given from outside: its maker decides when it ends. */
  isBorrowed?: boolean;
}

/** A track of this page: a camera, a microphone, a shared screen or a drawn picture. */
export class CapturedTrack implements LocalTrack, OutgoingSource {
  readonly observer = new Emitter<LocalTrackEvents>();
  readonly kind: LocalTrack['kind'];
  label: TrackLabel;
  mediaStreamTrack: MediaStreamTrack;
  isPreview: boolean;
  isPaused = false;
  producerId?: string;
  connectionScores: ConnectionScores = {};
  videoWebRTCStats?: OutboundVideoStats;
  audioWebRTCStats?: OutboundAudioStats;
  readonly isEffectsProcessing = false;
  readonly modelsLoadProgress = 0;
  private constraints?: MediaTrackConstraints;
  private maxLayer?: number;
  /** What this track captured by itself, to be stopped with it. */
  private readonly captures = new Set<MediaStreamTrack>();
  private readonly options: CaptureOptions;
  /** Grows with every end, so that a capture which opens too late is closed at once. */
  private endings = 0;

  constructor(
    options: CaptureOptions,
    private readonly publisher: Publisher,
  ) {
    this.options = options;
    this.label = options.label;
    this.mediaStreamTrack = options.mediaStreamTrack;
    this.kind = options.mediaStreamTrack.kind as LocalTrack['kind'];
    this.isPreview = options.isPreview ?? false;
    this.constraints = options.constraints;
    if (!options.isBorrowed) this.captures.add(options.mediaStreamTrack);
  }

  get isPublished() {
    return this.producerId !== undefined;
  }

  get isSending() {
    return !this.isPaused && this.publisher.isPermitted(this.label);
  }

  get layers() {
    return this.kind === 'video' ? layersOf(this.mediaStreamTrack.getSettings(), this.getEncodings()) : [];
  }

  /** A preview that gets the label of a real device becomes one. */
  setLabel(label: TrackLabel) {
    this.label = label;
    this.isPreview = label.endsWith('-preview');
  }

  async publish() {
    if (this.isPublished) return;
    if (this.mediaStreamTrack.readyState === 'ended') await this.recapture();
    this.isPreview = false;
    this.isPaused = false;
    this.mediaStreamTrack.enabled = true;
    await this.publisher.publish(this);
  }

  async unpublish() {
    if (!this.isPublished) return;
    await this.publisher.unpublish(this);
  }

  async pause() {
    if (this.isPaused) return;
    this.isPaused = true;
    this.mediaStreamTrack.enabled = false;
    if (this.options.stopTrackOnPause) this.stopCaptures();
    if (this.isPublished) await this.publisher.setPaused(this, true);
  }

  async resume() {
    if (!this.isPaused) return;
    if (this.mediaStreamTrack.readyState === 'ended') await this.recapture();
    this.isPaused = false;
    this.mediaStreamTrack.enabled = true;
    if (this.isPublished) await this.publisher.setPaused(this, false);
  }

  async replaceTrack(track: MediaStreamTrack | LocalTrack) {
    if (!(track instanceof CapturedTrack)) return this.carry(track as MediaStreamTrack);
    const next = track.mediaStreamTrack;
    track.captures.delete(next);
    this.captures.add(next);
    await this.carry(next);
  }

  async changeDevice(deviceId: string, constraints: MediaTrackConstraints = this.constraints ?? {}) {
    this.constraints = { ...constraints, deviceId: { exact: deviceId } };
    // A paused track that gave its device back takes the new one when it resumes.
    if (this.isPaused && this.mediaStreamTrack.readyState === 'ended') return;
    await this.recapture();
  }

  getProducer(): Producer | undefined {
    const { producerId: id, kind, label, isPaused: paused } = this;
    return id === undefined ? undefined : { id, kind, label, paused };
  }

  getEncodings() {
    const encodings = this.options.encoderConfig?.encodings ?? [];
    const offered = this.maxLayer === undefined ? encodings : encodings.slice(0, this.maxLayer + 1);
    return offered.length ? offered : [{}];
  }

  getMaxSpatialLayer() {
    return this.kind === 'video' ? (this.maxLayer ?? this.getEncodings().length - 1) : undefined;
  }

  async setMaxSpatialLayer(layer: number) {
    this.maxLayer = layer;
    await this.publisher.sourceChanged(this);
  }

  getPreferredCodec() {
    return this.options.encoderConfig?.preferredCodec;
  }

  getCodecOptions() {
    const { enableDtx, enableFec, videoGoogleStartBitrate } = this.options.encoderConfig ?? {};
    return { enableDtx, enableFec, videoGoogleStartBitrate };
  }

  async getInfo(): Promise<LocalTrackInfo> {
    const { label, isPublished, isPaused, producerId } = this;
    const outboundStats = { producerId, ...this.audioWebRTCStats, ...this.videoWebRTCStats };
    return { label, isPublished, isPaused, settings: this.mediaStreamTrack.getSettings(), outboundStats };
  }

  /** Without the effects kit the picture goes out as it is, and the client says so. */
  async applyEffects(effects: object) {
    if (Object.values(effects).some((effect) => effect !== undefined && effect !== null)) {
      this.publisher.kits.effectsUnavailable();
    }
  }

  async enableEffects() {
    this.publisher.kits.effectsUnavailable();
  }

  async disableEffects() {}
  async resetEffects() {}
  setOnLoadModels() {}

  enableNoiseSuppression() {
    return this.suppressNoise(true);
  }

  disableNoiseSuppression() {
    return this.suppressNoise(false);
  }

  /** Nobody wants it any more, not even what is still being captured for it. */
  end() {
    this.endings += 1;
    this.stopCaptures();
  }

  private stopCaptures() {
    for (const capture of this.captures) capture.stop();
  }

  /** The browser's own suppression; it can be chosen only when the capture begins. */
  private async suppressNoise(isOn: boolean) {
    if (this.kind !== 'audio' || this.mediaStreamTrack.readyState === 'ended') return;
    if (this.mediaStreamTrack.getSettings().noiseSuppression !== isOn) {
      this.constraints = { ...this.constraints, noiseSuppression: { ideal: isOn } };
      await this.recapture();
    }
    this.publisher.kits.noiseSuppressionChanged(isOn);
  }

  private async recapture() {
    if (!this.constraints) return;
    const { mediaStreamTrack: before, endings } = this;
    const stream = await navigator.mediaDevices.getUserMedia({ [this.kind]: this.constraints });
    const next = stream.getTracks()[0]!;
    if (endings !== this.endings) {
      next.stop();
      throw new Error('The track ended while its device was opening');
    }
    next.contentHint = before.contentHint;
    next.enabled = before.enabled;
    // Whoever waits for the end of the first capture hears of the end of the one that followed it.
    next.addEventListener('ended', () => before.dispatchEvent(new Event('ended')), { once: true });
    this.stopCaptures();
    this.captures.clear();
    this.captures.add(next);
    await this.carry(next);
  }

  private async carry(next: MediaStreamTrack) {
    this.mediaStreamTrack = next;
    this.observer.emit('track-changed', { track: next });
    await this.publisher.sourceChanged(this);
  }
}
