import { closeDevices, openAfterClosing, openDevices } from './devices.ts';
import { isAnyEffectSet } from './effectsKit.ts';
import { Emitter } from './Emitter.ts';
import { NoiseSuppression } from './NoiseSuppression.ts';
import { layersOf, type OutgoingSource } from './PairConnection.ts';
import { TrackEffects } from './TrackEffects.ts';
import type {
  ConnectionScores,
  EncodedVideoStats,
  EncoderConfig,
  LocalTrack,
  LocalTrackEvents,
  LocalTrackInfo,
  MediaClientEvents,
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
  /** Tells the service, and through it everybody. */
  announcePaused(track: CapturedTrack, isPaused: boolean): Promise<void>;
  /** The track is sent or not, carries another platform track, or has other encodings. */
  sourceChanged(track: CapturedTrack): Promise<void>;
  isPermitted(label: TrackLabel): boolean;
  /** The track is of no more use. */
  forget(track: CapturedTrack): void;
  kits: Kits;
  /** Where the noise suppression tells how it goes. */
  readonly observer: Emitter<MediaClientEvents>;
}

/** Effects on own tracks. */
export interface Kits {
  effectsChanged(isOn: boolean): void;
  effectsFailed(operation: 'enable' | 'apply', error: unknown): void;
}

export interface CaptureOptions {
  label: TrackLabel;
  mediaStreamTrack: MediaStreamTrack;
  encoderConfig?: EncoderConfig;
  isPreview?: boolean;
  stopTrackOnPause?: boolean;
  /** Without it the picture always goes out as the camera gives it. */
  effects?: boolean;
  /** Only devices can be captured again without asking the person. */
  constraints?: MediaTrackConstraints;
  /** Given from outside: its maker decides when it ends. */
  isBorrowed?: boolean;
  constantQuality?: boolean;
}

/** A track of this page: a camera, a microphone, a shared screen or a drawn picture. */
export class CapturedTrack implements LocalTrack, OutgoingSource {
  readonly observer = new Emitter<LocalTrackEvents>();
  readonly kind: LocalTrack['kind'];
  label: TrackLabel;
  /** What is shown and sent: the source itself, or what the effects or the noise suppression make of it. */
  mediaStreamTrack: MediaStreamTrack;
  isPreview: boolean;
  isPaused = false;
  producerId?: string;
  connectionScores: ConnectionScores = {};
  videoWebRTCStats?: OutboundVideoStats;
  audioWebRTCStats?: OutboundAudioStats;
  private source: MediaStreamTrack;
  private readonly effects: TrackEffects;
  private readonly noiseSuppression: NoiseSuppression;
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
    this.source = options.mediaStreamTrack;
    this.effects = new TrackEffects(publisher.kits);
    this.noiseSuppression = new NoiseSuppression(publisher.observer, () => this.changeSound());
    this.kind = options.mediaStreamTrack.kind as LocalTrack['kind'];
    this.isPreview = options.isPreview ?? false;
    this.constraints = options.constraints;
    if (!options.isBorrowed) this.captures.add(options.mediaStreamTrack);
    if (options.constantQuality) options.mediaStreamTrack.contentHint = 'detail';
  }

  get isPublished() {
    return this.producerId !== undefined;
  }

  get isSending() {
    return !this.isPaused && this.publisher.isPermitted(this.label);
  }

  get layers() {
    return this.kind === 'video' ? layersOf(this.source.getSettings(), this.getEncodings()) : [];
  }

  get encodedVideoStats(): EncodedVideoStats | undefined {
    if (!this.options.constantQuality || !this.videoWebRTCStats) return undefined;
    const {
      framesPerSecond: fps,
      sourceFramesPerSecond,
      bitrate,
      wireBitrate,
      keyFramesEncoded,
    } = this.videoWebRTCStats;
    return {
      fps,
      kbps: bitrate / 1000,
      wireKbps: wireBitrate && wireBitrate / 1000,
      keyFrames: keyFramesEncoded,
      droppedFps: sourceFramesPerSecond && Math.max(0, sourceFramesPerSecond - (fps ?? 0)),
    };
  }

  /** A preview that gets the label of a real device becomes one. */
  setLabel(label: TrackLabel) {
    this.label = label;
    this.isPreview = label.endsWith('-preview');
  }

  async publish() {
    if (this.isPublished) return;
    if (this.source.readyState === 'ended') await this.recapture();
    this.isPreview = false;
    this.isPaused = false;
    this.mediaStreamTrack.enabled = true;
    await this.publisher.publish(this);
    void this.noiseSuppression.setHeard(true);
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
    void this.noiseSuppression.setHeard(false);
    if (!this.isPublished) return;
    await this.publisher.sourceChanged(this);
    await this.publisher.announcePaused(this, true);
  }

  /** Nothing is sent before the service has taken it: until then everybody's page says that the device is off. */
  async resume() {
    if (!this.isPaused) return;
    if (this.kind === 'audio' && this.constraints && isSilencedForGood(this.source)) this.stopCaptures();
    if (this.source.readyState === 'ended') await this.recapture();
    // Before the answer, so that whoever is silenced while it is awaited stays so.
    this.mediaStreamTrack.enabled = true;
    if (this.isPublished) await this.announceResumed();
    this.isPaused = false;
    if (!this.isPublished) return;
    // Not awaited: the page shows it as on while the first of it goes out.
    void this.publisher.sourceChanged(this);
    void this.noiseSuppression.setHeard(true);
  }

  private async announceResumed() {
    try {
      await this.publisher.announcePaused(this, false);
    } catch (error) {
      this.mediaStreamTrack.enabled = false;
      if (this.options.stopTrackOnPause) this.stopCaptures();
      // Perhaps only the answer was lost.
      if (this.isPublished) this.publisher.announcePaused(this, true).catch(() => {});
      throw error;
    }
  }

  async replaceTrack(track: MediaStreamTrack | LocalTrack) {
    if (!(track instanceof CapturedTrack)) return this.carry(track as MediaStreamTrack);
    const before = [...this.captures];
    for (const capture of track.captures) this.captures.add(capture);
    track.captures.clear();
    this.publisher.forget(track);
    await this.carry(track.source);
    for (const capture of before) {
      capture.stop();
      this.captures.delete(capture);
    }
  }

  async changeDevice(
    deviceId: string,
    constraints: MediaTrackConstraints = this.constraints ?? {},
    mayInterrupt = false,
  ) {
    const { constraints: before, endings } = this;
    this.constraints = { ...constraints, deviceId: { exact: deviceId } };
    // A paused track that gave its device back takes the new one when it resumes.
    if (this.isPaused && this.source.readyState === 'ended') return;
    // The system may have another microphone under the same id by now, but an open one would only be handed out again.
    const isOpenedAnew = this.kind === 'audio' && getExactId(before) === deviceId;
    if (isOpenedAnew) this.stopCaptures();
    try {
      await this.recapture().catch((error: DOMException) => {
        const isInTheWay = error.name === 'NotReadableError' && this.source.readyState === 'live';
        if (!mayInterrupt || !isInTheWay) throw error;
        return this.recaptureAlone(before);
      });
    } catch (error) {
      // The device that goes on is also the one to open the next time.
      if (this.source.readyState === 'live') this.constraints = before;
      // The browser tells only of ends that the page didn't make, and nobody waits for one that the whole track has come to.
      else if ((isOpenedAnew || mayInterrupt) && endings === this.endings) {
        this.source.dispatchEvent(new Event('ended'));
      }
      throw error;
    }
  }

  /** Closes the device in use for the new one, and opens it again when that can't be had all the same. */
  private async recaptureAlone(before: MediaTrackConstraints | undefined) {
    const { endings } = this;
    this.stopCaptures();
    try {
      await openAfterClosing(
        () => this.recapture(),
        () => endings !== this.endings,
      );
    } catch (error) {
      this.constraints = before;
      if (endings === this.endings) await this.recapture();
      throw error;
    }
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
    return { label, isPublished, isPaused, settings: this.source.getSettings(), outboundStats };
  }

  get isEffectsProcessing() {
    return this.effects.isProcessing;
  }

  get modelsLoadProgress() {
    return this.effects.loadProgress;
  }

  async applyEffects(effects: object) {
    if (isAnyEffectSet(effects)) await this.showEffects(effects);
    else await this.disableEffects();
  }

  async enableEffects() {
    if (!this.isEffectsProcessing) await this.showEffects({});
  }

  async resetEffects() {
    if (this.isEffectsProcessing) await this.effects.apply({});
  }

  async disableEffects() {
    const wasProcessing = this.isEffectsProcessing;
    this.effects.end();
    if (!wasProcessing) return;
    await this.show(this.source, this.source);
  }

  /** Nobody has to wait for it: until it works, the microphone is heard as it is. */
  async enableNoiseSuppression() {
    if (this.kind === 'audio') void this.noiseSuppression.setWanted(true);
  }

  disableNoiseSuppression() {
    return this.noiseSuppression.setWanted(false);
  }

  /** Nobody wants it any more, not even what is still being captured for it. */
  end() {
    this.endings += 1;
    this.effects.end();
    void this.noiseSuppression.setHeard(false);
    this.stopCaptures();
  }

  private stopCaptures() {
    closeDevices(this.captures);
  }

  private async showEffects(effects: object) {
    if (!this.options.effects) return;
    const applied = this.effects.apply(effects);
    // A camera that is off takes them when it comes on again.
    if (!this.isEffectsProcessing && this.source.readyState === 'live') {
      // What is seen already goes on as it is.
      const shown = await this.process(this.source).catch(() => this.effects.end());
      if (shown) await this.show(this.source, shown);
    }
    await applied;
  }

  private async changeSound() {
    const sound = this.noiseSuppression.follow(this.source);
    if (sound === this.mediaStreamTrack) return;
    // To be cleaned, the microphone has to sound: just silenced, it would be heard until everybody has the clean one.
    if (sound !== this.source && !this.mediaStreamTrack.enabled) return;
    await this.show(this.source, sound);
  }

  private async recapture() {
    if (!this.constraints) return;
    const { source: before, endings } = this;
    const stream = await openDevices({ [this.kind]: this.constraints });
    const next = stream.getTracks()[0]!;
    next.contentHint = before.contentHint;
    // Who was silenced, also without a pause, is not heard from the new capture.
    next.enabled = this.mediaStreamTrack.enabled;
    // Whoever waits for the end of the first capture hears of the end of the one that followed it.
    next.addEventListener('ended', () => before.dispatchEvent(new Event('ended')), { once: true });
    const shown = await this.process(next).catch((error: unknown) => {
      // Without its effects nobody gets to see the new picture: the one before it goes on.
      next.stop();
      throw error;
    });
    if (!shown || endings !== this.endings) {
      next.stop();
      throw new Error('The track ended, or went on otherwise, while its device was opening');
    }
    this.stopCaptures();
    this.captures.clear();
    this.captures.add(next);
    await this.show(next, shown);
  }

  private async carry(next: MediaStreamTrack) {
    const shown = await this.process(next);
    if (shown) await this.show(next, shown);
  }

  /** What others get of a capture; none when a later one has taken its place. */
  private async process(capture: MediaStreamTrack) {
    return this.kind === 'video' ? this.effects.follow(capture) : this.noiseSuppression.follow(capture);
  }

  private async show(next: MediaStreamTrack, shown: MediaStreamTrack) {
    const { enabled } = this.mediaStreamTrack;
    this.source = next;
    if (shown !== next) {
      next.enabled = true;
      shown.contentHint = next.contentHint;
    }
    shown.enabled = enabled;
    this.mediaStreamTrack = shown;
    this.observer.emit('track-changed', { track: shown });
    await this.publisher.sourceChanged(this);
  }
}

const getExactId = (constraints: MediaTrackConstraints | undefined) =>
  (constraints?.deviceId as ConstrainDOMStringParameters | undefined)?.exact;

/**
 * Safari silences a microphone for a telephone call or another tab, and hands out an open one as it is. Elsewhere the
 * system has muted it, and a new capture would be as silent.
 */
const isSilencedForGood = ({ muted }: MediaStreamTrack) => muted && navigator.vendor.startsWith('Apple');
