/*
 * Gathers from a video element which seconds were played, how long it ran in the background and
 * how often it moved faster than the clock allows. Events of the element drive it: each time
 * update is compared with the baseline of the one before, and seeks, pauses and changes of pace
 * drop that baseline. The owner calls `takeSample` from time to time, which hands over the totals
 * and begins new ones, and `stop` when the video goes.
 */
import { isBackgroundPlayback, isQualifiedPlayback, type PlaybackQualificationInput } from './playbackQualification.ts';
import type { RecordWatchSample } from './recordWatch.ts';

const RECORD_WATCH_BIN_SEC = 1;
const RECORD_WATCH_MAX_BINS = 600;
/** The data for the next pictures is there. */
const RECORD_WATCH_MIN_READY_STATE = 3;
/**
 * Time updates come unevenly, so a small lead over the clock is no anomaly.
 */
const RECORD_WATCH_ANOMALY_TOLERANCE_SEC = 0.5;

interface CollectorParams {
  playerVisibility: { readonly visibleAreaPx: number; readonly playerAreaPx: number };
  /** A clock in milliseconds that only goes forward. */
  now?: () => number;
  onEnded(): void;
}

/** Listens to a video element and gathers what was played. */
export class PlaybackSampleCollector {
  private video: HTMLVideoElement | null = null;
  private listening = new AbortController();
  private isBuffering = false;

  private readonly bins = new Set<number>();
  private readonly qualifiedBins = new Set<number>();
  private backgroundMs = 0;
  private anomalyQuantaCount = 0;
  private maxPlaybackRate = 0;

  /** Where the recording and the clock stood at the last update. None right after a seek, a pause or a change of pace. */
  private baseline: { mediaTime: number; at: number } | null = null;

  constructor(private readonly params: CollectorParams) {}

  start(video: HTMLVideoElement) {
    // Lets go of an earlier element, so starting twice never leaves two sets of listeners.
    this.stop();
    this.video = video;
    // An aborted controller stays aborted, and listeners added with its signal would never be
    // attached.
    this.listening = new AbortController();
    const listen = (events: string[], listener: () => void) => {
      for (const event of events) video.addEventListener(event, listener, { signal: this.listening.signal });
    };
    listen(['timeupdate'], () => this.handleTimeUpdate());
    // Across any of these the step between two positions says nothing about steady playing; a jump
    // ahead would count as an anomaly.
    listen(['seeking', 'seeked', 'play', 'pause', 'ratechange'], () => this.resetBaseline());
    listen(['waiting', 'stalled'], () => (this.isBuffering = true));
    listen(['playing', 'canplay'], () => (this.isBuffering = false));
    listen(['ended'], () => this.params.onEnded());
  }

  /**
   * Drops what no sample has taken, so a last `takeSample` has to come before it.
   */
  stop() {
    this.listening.abort();
    this.video = null;
    this.isBuffering = false;
    this.resetBaseline();
    this.resetAccumulators();
  }

  /** What came together since the last sample; null when nothing did. */
  takeSample(): RecordWatchSample | null {
    // `qualifiedBins` needs no check, as each of its bins is in `bins` too.
    if (!this.bins.size && !this.backgroundMs && !this.anomalyQuantaCount) return null;
    const sample = {
      bins: [...this.bins],
      qualifiedBins: [...this.qualifiedBins],
      backgroundSec: Math.round(this.backgroundMs / 1000),
      anomalyQuantaCount: this.anomalyQuantaCount,
      maxPlaybackRate: this.maxPlaybackRate,
      durationSec: this.readDurationSec(),
    };
    // The sample holds copies, so clearing the sets leaves it intact. The baseline stays, and the
    // next step is measured without a gap.
    this.resetAccumulators();
    return sample;
  }

  private handleTimeUpdate() {
    const { video } = this;
    const mediaTime = video?.currentTime ?? -1;
    if (!video || !Number.isFinite(mediaTime) || mediaTime < 0) return;

    const at = (this.params.now ?? defaultClock)();
    const state = this.buildQualificationInput(video);
    // The first update after a reset has nothing to compare with: it marks its second but adds no
    // background time and no anomaly.
    if (this.baseline && at > this.baseline.at) {
      const wallStep = at - this.baseline.at;
      this.trackAnomaly(mediaTime - this.baseline.mediaTime, wallStep, video.playbackRate);
      if (isBackgroundPlayback(state)) this.backgroundMs += wallStep;
    }
    this.maxPlaybackRate = Math.max(this.maxPlaybackRate, video.playbackRate);
    // Once 600 different seconds are gathered, neither set grows until the next sample; background
    // time and anomalies still count.
    if (this.bins.size < RECORD_WATCH_MAX_BINS) {
      // Position 12.7 falls into bin 12. A set counts a second once, however many updates report
      // it.
      const bin = Math.floor(mediaTime / RECORD_WATCH_BIN_SEC);
      this.bins.add(bin);
      if (isQualifiedPlayback(state)) this.qualifiedBins.add(bin);
    }
    this.baseline = { mediaTime, at };
  }

  private buildQualificationInput(video: HTMLVideoElement): PlaybackQualificationInput {
    const { visibleAreaPx, playerAreaPx } = this.params.playerVisibility;
    return {
      stalled: this.isBuffering || video.readyState < RECORD_WATCH_MIN_READY_STATE,
      paused: video.paused,
      seeking: video.seeking,
      documentVisible: document.visibilityState === 'visible',
      pip: document.pictureInPictureElement === video,
      fullScreen: isFullScreenElement(video),
      visibleAreaPx,
      playerAreaPx,
    };
  }

  private trackAnomaly(mediaStep: number, wallStep: number, playbackRate: number) {
    // After 250 ms at double pace 0.5 s are expected, so only a step of more than 1 s counts.
    const expected = (wallStep / 1000) * playbackRate;
    if (mediaStep > expected + RECORD_WATCH_ANOMALY_TOLERANCE_SEC) this.anomalyQuantaCount += 1;
  }

  private readDurationSec() {
    const duration = this.video?.duration ?? 0;
    // The duration is NaN before the metadata is there and infinite for a live stream; both become
    // 0.
    return Number.isFinite(duration) ? Math.round(duration) : 0;
  }

  private resetBaseline() {
    this.baseline = null;
  }

  private resetAccumulators() {
    this.bins.clear();
    this.qualifiedBins.clear();
    this.backgroundMs = 0;
    this.anomalyQuantaCount = 0;
    this.maxPlaybackRate = 0;
  }
}

const defaultClock = () => performance.now();

/** Phones show a video full screen by themselves, without the document. */
function isFullScreenElement(video: HTMLVideoElement & { webkitDisplayingFullscreen?: boolean }): boolean {
  // `contains` is also true for the element itself, so a video counts whether it or a player
  // around it fills the screen.
  return Boolean(video.webkitDisplayingFullscreen) || Boolean(document.fullscreenElement?.contains(video));
}
