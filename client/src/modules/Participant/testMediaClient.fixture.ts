/*
 * Stands in for the media client and its tracks, keeping in plain fields what a real service would
 * hold. A capture adds a track to the client's list, and the lists of published, live and
 * capturing labels are worked out from the tracks at the moment of reading. Requests of a track go
 * through `answer`, which waits as long as the client says and then fails if the line or the track
 * is set to fail.
 */
import { Emitter } from '#media-client/Emitter.ts';
import {
  type LocalTrack,
  type LocalTrackEvents,
  type MediaClient,
  MediaClientError,
  type MediaClientEvents,
  type MicrophoneTrackOptions,
  type TrackLabel,
} from '#media-client/types.ts';
import { TestStreamTrack } from '../Peers/testMediaPeer.fixture.ts';

/** A capture that a test can look at, end and let fail. */
export class TestLocalTrack {
  readonly observer = new Emitter<LocalTrackEvents>();
  readonly connectionScores = {};
  mediaStreamTrack: TestStreamTrack & { enabled: boolean; getSettings(): object };
  isPublished = false;
  isPaused = false;
  isNoiseSuppressed = false;
  isEffectsProcessing = false;
  /** The operation that the service refuses. */
  refused: string | undefined;

  constructor(
    private readonly client: TestMediaClient,
    public label: TrackLabel,
    public deviceId: unknown,
  ) {
    // The parameter properties are assigned before this line, so `kind` can already read the
    // label.
    this.mediaStreamTrack = Object.assign(new TestStreamTrack(this.kind), { enabled: true, getSettings: () => ({}) });
  }

  get kind() {
    return this.label.startsWith('camera') ? 'video' : 'audio';
  }
  /** Whether the others see or hear it. */
  get isLive() {
    const { readyState, enabled } = this.mediaStreamTrack;
    return this.isPublished && !this.isPaused && readyState === 'live' && enabled;
  }

  setLabel(label: TrackLabel) {
    this.label = label;
  }
  async publish() {
    // Published only after a good answer, so a refused publish leaves nothing behind. `unpublish`
    // is the other way round: withdrawn at once, even if the answer fails.
    await this.answer('publish');
    this.isPublished = true;
  }
  async unpublish() {
    this.isPublished = false;
    await this.answer('unpublish');
  }
  async pause() {
    // Takes effect before the answer, so a refused pause still leaves the track dark.
    this.isPaused = true;
    this.mediaStreamTrack.enabled = false;
    await this.answer('pause');
  }
  async resume() {
    this.isPaused = false;
    // Also before the answer: a published track is live while the resume is pending and stays so
    // after a refusal, until the caller stops or pauses it.
    this.mediaStreamTrack.enabled = true;
    await this.answer('resume');
  }
  async changeDevice(deviceId: string) {
    await this.answer('changeDevice');
    this.deviceId = deviceId;
  }
  async applyEffects() {}
  async disableEffects() {}
  async enableNoiseSuppression() {
    this.isNoiseSuppressed = true;
  }
  async disableNoiseSuppression() {
    this.isNoiseSuppressed = false;
  }
  async getInfo() {
    return {};
  }

  /** As when the device is unplugged. */
  unplug() {
    this.mediaStreamTrack.stop();
    // Stopping a real track fires no `ended` event, so the one that a lost device causes is sent
    // by hand.
    this.mediaStreamTrack.dispatchEvent(new Event('ended'));
  }

  private async answer(operation: string) {
    // The failures are read after the delay, so a test can still set them while the request is
    // open. A broken line wins over a refusal.
    await this.client.delay();
    if (this.client.lineFailure) throw new MediaClientError(this.client.lineFailure);
    if (this.refused === operation) throw new Error(`${operation} refused`);
  }
}

/** The media client as far as own tracks and events go. Everything that it does can be made to take time. */
export class TestMediaClient {
  readonly observer = new Emitter<MediaClientEvents>();
  readonly id = 'me';
  readonly canUseNoiseSuppression = true;
  /**
   * In order of capture and never shortened: `tracks[0]` stays the first capture even after it was
   * closed.
   */
  readonly tracks: TestLocalTrack[] = [];
  delayMs = 0;
  captureError: Error | undefined;
  /** What every request of a track ends with. */
  lineFailure: 'connection_lost' | 'timeout' | undefined;
  isRelayPreferred = false;

  static asClient(client: TestMediaClient): MediaClient {
    return client as unknown as MediaClient;
  }

  get published() {
    return this.tracks.filter(({ isPublished }) => isPublished);
  }
  /** The labels of what the others see or hear. */
  get live() {
    return this.tracks.filter(({ isLive }) => isLive).map(({ label }) => label);
  }
  /** The labels of the devices that run. */
  get capturing() {
    return this.tracks
      .filter(({ mediaStreamTrack }) => mediaStreamTrack.readyState === 'live')
      .map(({ label }) => label);
  }

  async delay() {
    // Without a delay no timer is set, so requests finish without the fake clock being moved.
    if (this.delayMs) await new Promise((resolve) => setTimeout(resolve, this.delayMs));
  }
  createCameraVideoTrack({ video, isPreview }: { video: MediaTrackConstraints; isPreview?: boolean }) {
    return this.capture(isPreview ? 'camera-preview' : 'camera', video);
  }
  async createMicrophoneAudioTrack({ audio, isPreview, noiseSuppression = false }: MicrophoneTrackOptions) {
    const track = await this.capture(isPreview ? 'microphone-preview' : 'microphone', audio);
    track.isNoiseSuppressed = noiseSuppression;
    return track;
  }
  async deleteTrack(track: LocalTrack) {
    // If this fails, the device is not stopped here; `discardTrack` catches the error and stops it
    // itself.
    await track.unpublish();
    track.mediaStreamTrack.stop();
  }
  setPreferRelay(isPreferred: boolean) {
    this.isRelayPreferred = isPreferred;
  }
  getPreferRelay() {
    return this.isRelayPreferred;
  }

  private async capture(label: TrackLabel, { deviceId }: MediaTrackConstraints) {
    await this.delay();
    // A failed capture adds no track. `lineFailure` plays no part, as opening a device needs no
    // line.
    if (this.captureError) throw this.captureError;
    const track = new TestLocalTrack(this, label, (deviceId as ConstrainDOMStringParameters | undefined)?.exact);
    this.tracks.push(track);
    return track;
  }
}
