import { action, computed, observable } from 'mobx';
import { type RegionRectangle, ScreensharingKind } from '#bridge/types.ts';
import type { LocalTrack } from '#media-client/types.ts';
import { getErrorText } from '../Api/apiErrors.ts';
import { lock } from '../Api/lock.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { isPermissionError } from '#shared/browserSupport.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { getClientUniqueId } from '#shared/identifiers.ts';
import { DemoType, TrackStopReason } from '#shared/media.ts';
import { featureFlags } from '../Telemetry/featureFlags.ts';
import { logger } from '../Telemetry/logger.ts';
import { rum, RumMeasurementId, RumReason } from '../Telemetry/rum.ts';
import { getLargestFrameRate } from '../VideoConfig/encodings.ts';
import { getScreenSharingErrorText, ScreenSharingErrorKey } from './screenSharingErrors.ts';
import { SharedRegion } from './SharedRegion.ts';
import { isLive, isTrack, toError, TrackSharing, type TrackSharingParams } from './TrackSharing.ts';

const CAPTURE_TIMEOUT_MS = 5000;
/** A refusal that comes sooner is nobody's: the firm, or the page around this one, forbids to share screens. */
const FASTEST_ANSWER_MS = 500;

/** The participant's shared screen, window or region. */
export class ScreenSharing extends TrackSharing {
  /** As chosen in the desktop application's own dialog; null while nothing is shared from there. */
  @observable accessor desktopScreenSharingKind: ScreensharingKind | null = null;
  protected readonly demoType = DemoType.ScreenSharing;
  private readonly region: SharedRegion;
  /** The person took back what was about to be shared. */
  private isCancelled = false;
  /** While another source is being captured, the others go on seeing the one before. */
  private isOldShown = false;

  constructor(params: TrackSharingParams) {
    super(params);
    this.region = new SharedRegion((event) => this.handleVideoEnded(event));
  }

  @computed get errorMessage(): string {
    return this.toggleError ? getScreenSharingErrorText(this.toggleError.message) : '';
  }

  @action setDesktopScreenSharingKind(kind: ScreensharingKind | null) {
    this.desktopScreenSharingKind = kind;
  }

  /** Moves what is shared of the display, at once when a region is shared already. */
  setScreenRegionToShare(region: RegionRectangle | null) {
    this.region.setRectangle(region);
  }

  /** Starts to share, or changes what is shared. Of several calls at a time only the first one counts. */
  @lock('isOnInProgress', false)
  async enable(kind: ScreensharingKind, onEnabled?: () => void): Promise<void> {
    this.isCancelled = false;
    this.resetToggleError();
    const peer = this.getPeer();
    if (!peer) {
      logger.info('Skip screensharing enabling. No current peer found', enabling);
      return;
    }
    logger.info('Enabling screensharing in room', enabling);
    if (!peer.slots.withScreenSharing && this.getIsDemoCountLimitExceed()) {
      logger.error('ScreenSharing: Demo slot is already taken', enabling);
      this.setToggleError(new Error(ScreenSharingErrorKey.SlotTaken));
      return;
    }
    const { videoTrack } = this;
    const isChange = isLive(videoTrack) && videoTrack.isPublished;
    if (!isChange || !(await this.changeSource(videoTrack, kind, onEnabled))) await this.start(kind, onEnabled);
    // The old source may have ended while the person looked for another one, and then found none.
    if (this.videoTrack && !isLive(this.videoTrack)) await this.disable(TrackStopReason.ScreenVideoEnded);
  }

  /** Takes back what is starting. What was shared before goes on, unless the others see the new source in its place. */
  async cancel(): Promise<void> {
    if (!this.isOnInProgress) return;
    this.isCancelled = true;
    // A region that was chosen has its frame on the screen already.
    if (this.isOldShown) await globalThis.desktopApi?.closeScreenSharingPanel();
    else await this.disable(TrackStopReason.CloseScreenSharing);
  }

  @lock('isOffInProgress', false)
  async disable(reason: TrackStopReason): Promise<void> {
    const { videoTrack, audioTrack } = this;
    const hasTracks = { hasVideoTrack: Boolean(videoTrack), hasAudioTrack: Boolean(audioTrack) };
    const context = { case: 'disableScreensharing', reason, ...hasTracks };
    logger.info('Disabling screensharing in room', context);
    try {
      await Promise.all([this.end(), globalThis.desktopApi?.closeScreenSharingPanel()]);
      logger.info('Screensharing disabled in room', context);
    } catch (error) {
      const peerId = this.getPeer()?.peerId;
      logger.error('ScreenSharing: Failed to disable screensharing', { ...context, error, peerId });
    }
  }

  override reset() {
    super.reset();
    this.region.stop();
    this.region.setRectangle(null);
    this.setDesktopScreenSharingKind(null);
  }

  /** Whether that settled it. If not, everything has to be captured and published anew. */
  private async changeSource(videoTrack: LocalTrack, kind: ScreensharingKind, onEnabled?: () => void) {
    startMeasurement();
    this.isOldShown = true;
    let captured: Capture = {};
    try {
      captured = await this.createScreenSharingMediaTracks();
      const { video, audio } = captured;
      // A lost connection may have ended meanwhile what was to be replaced.
      if (!isLive(video) || this.videoTrack !== videoTrack) {
        cancelMeasurement();
        await this.release(video, audio);
        return true;
      }
      videoTrack.mediaStreamTrack.removeEventListener('ended', this.handleVideoEnded);
      await this.cutRegion(video, kind);
      this.isOldShown = false;
      // The published track owns the new capture from here on, and has ended the old one.
      await videoTrack.replaceTrack(video);
      listenForEnd(videoTrack, this.handleVideoEnded);
      if (this.videoTrack === videoTrack) await this.changeAudio(audio);
      // Taken back while the service was slow to answer.
      if (this.videoTrack !== videoTrack) {
        cancelMeasurement();
        await this.release(audio);
        return true;
      }

      this.setIsDisabled(false);
      rum.stopMeasurement(RumMeasurementId.ScreenSharingStart, { reason: RumReason.Publish });
      onEnabled?.();
      return true;
    } catch (error) {
      if (isPermissionError(getErrorText(error))) {
        const message = 'ScreenSharing: Replace screen track was cancelled while choosing share target';
        logger.warn(message, { ...enabling, error });
        cancelMeasurement();
        return true;
      }
      const message = 'ScreenSharing: Failed to replace existing screen tracks, fallback to recreate';
      logger.warn(message, { ...enabling, error });
      cancelMeasurement();
      await this.release(captured.video, captured.audio);
      return this.isCancelled;
    }
  }

  private async changeAudio(next: LocalTrack | undefined) {
    const { audioTrack } = this;
    audioTrack?.mediaStreamTrack.removeEventListener('ended', this.handleAudioEnded);
    if (audioTrack && next) {
      await audioTrack.replaceTrack(next);
      listenForEnd(audioTrack, this.handleAudioEnded);
      return;
    }
    this.setScreenAudioTrack(next);
    if (next) {
      listenForEnd(next, this.handleAudioEnded);
      await next.publish();
    }
    await this.release(audioTrack);
  }

  private async start(kind: ScreensharingKind, onEnabled?: () => void) {
    const { roomCall } = this.getRoomStore();
    const old = [this.videoTrack, this.audioTrack].filter(isTrack);
    this.isOldShown = false;
    let isCaptured = false;
    try {
      const { video, audio } = await this.createTracksInTime();
      isCaptured = true;
      startMeasurement();
      this.setScreenVideoTrack(video);
      this.setScreenAudioTrack(audio);
      await Promise.all(old.map((track) => this.client.deleteTrack(track)));
      if (!isLive(video)) {
        cancelMeasurement();
        await this.disable(TrackStopReason.MissingTrack);
        return;
      }
      await this.cutRegion(video, kind);
      listenForEnd(video, this.handleVideoEnded);
      if (audio) listenForEnd(audio, this.handleAudioEnded);
      await Promise.all([video.publish(this.getVideoTrackPublishParams()), audio?.publish()]);

      eventBus.post(CallEvent.StartDemo, { isMyDemo: true, demoType: DemoType.ScreenSharing });
      this.setIsDisabled(false);
      const tracks = { hasVideoTrack: true, hasAudioTrack: Boolean(audio) };
      logger.info('Screensharing enabled in room', { ...enabling, type: getSurface(video), ...tracks });
      onEnabled?.();
    } catch (error) {
      if (this.isCancelled || (!isCaptured && isPermissionError(getErrorText(error)))) {
        const message = 'ScreenSharing: Screensharing was probably cancelled while choosing share target';
        logger.warn(message, { ...enabling, error });
        cancelMeasurement();
        return;
      }
      const peerId = this.getPeer()?.peerId;
      logger.error('ScreenSharing: Failed to enable screensharing', { ...enabling, error, peerId });
      cancelMeasurement();
      if (this.isStillIn(roomCall)) this.setToggleError(toError(error));
      await this.disable(TrackStopReason.FailedToScreenshare);
    }
  }

  private async cutRegion(video: LocalTrack, kind: ScreensharingKind) {
    const shown = await this.region.cut(video.mediaStreamTrack, kind);
    if (shown !== video.mediaStreamTrack) await video.replaceTrack(shown);
  }

  /** In a browser the person chooses a source only now, and may take as long as they like. */
  private async createTracksInTime(): Promise<Capture> {
    const creation = this.createScreenSharingMediaTracks();
    if (!globalThis.desktopApi) return creation;

    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<never>((_, reject) => {
      timer = setTimeout(() => {
        logger.error('ScreenSharing: Timeout while getting media tracks', enabling);
        reject(new Error(ScreenSharingErrorKey.Timeout));
        // What comes after all belongs to nobody.
        void creation.then(({ video, audio }) => this.release(video, audio)).catch(() => {});
      }, CAPTURE_TIMEOUT_MS);
    });
    try {
      return await Promise.race([creation, timeout]);
    } finally {
      clearTimeout(timer);
    }
  }

  /**
   * Nothing when the person has taken it back meanwhile, or is in another room by the time they have chosen: it was meant
   * for the people of the first.
   */
  private async createScreenSharingMediaTracks(): Promise<Capture> {
    const { roomCall } = this.getRoomStore();
    const askedAt = performance.now();
    const capture = this.client.createScreenMediaTracks({
      constantQuality: featureFlags.getFlagValue('encodedScreenSharing'),
      video: this.trackDefaultConstrains,
      audio: this.getPeer()?.hasScreenAudioPermission ?? false,
      videoEncoderConfig: this.videoConfigStore.screenSharingEncoderConfig,
      audioEncoderConfig: this.getAudioEncodings(),
      noFocusOnStart: false,
    });
    const tracks = await capture.catch((error) => {
      const message = getErrorText(error);
      // A Mac that lets the browser record no screen refuses only once the person has chosen one.
      const isAnswer = performance.now() - askedAt >= FASTEST_ANSWER_MS && !message.includes('by system');
      // The application's host tells of its own refusals.
      if (!isAnswer && !globalThis.desktopApi && isPermissionError(message)) {
        // Chromium says when it is the page around this one that forbids it. Others say the same of every refusal.
        const isByPolicy = message.includes('permissions policy');
        this.setToggleError(new Error(isByPolicy ? message : ScreenSharingErrorKey.Forbidden));
      }
      throw error;
    });
    if (this.isCancelled || this.getRoomStore().roomCall !== roomCall) {
      await this.release(...tracks);
      return {};
    }
    return { video: tracks.find(({ kind }) => kind === 'video'), audio: tracks.find(({ kind }) => kind === 'audio') };
  }

  private get trackDefaultConstrains(): MediaTrackConstraints {
    const { options, encoderConfig } = this.videoConfigStore.videoConfig.screenSharingConfig;
    return {
      width: { max: options.width },
      height: { max: options.height },
      frameRate: { ideal: getLargestFrameRate(encoderConfig.encodings) },
    };
  }

  private readonly handleVideoEnded = ({ target }: Event) => {
    if (this.isBusy || (target !== this.videoTrack?.mediaStreamTrack && target !== this.region.display)) return;
    void this.disable(TrackStopReason.ScreenVideoEnded);
  };

  /** Its silence would be all that latecomers hear of what is shared next. */
  private readonly handleAudioEnded = ({ target }: Event) => {
    const { audioTrack } = this;
    if (target !== audioTrack?.mediaStreamTrack) return;
    this.setScreenAudioTrack();
    this.release(audioTrack).catch((error) => {
      logger.warn('ScreenSharing: Failed to end the sound of a source that has ended', { error });
    });
  };
}

interface Capture {
  video?: LocalTrack;
  audio?: LocalTrack;
}

const enabling = { case: 'enableScreensharing' };

function listenForEnd({ mediaStreamTrack }: LocalTrack, onEnd: (event: Event) => void) {
  mediaStreamTrack.addEventListener('ended', onEnd, { once: true });
}

function getSurface({ mediaStreamTrack }: LocalTrack): string {
  try {
    return mediaStreamTrack.getSettings().displaySurface ?? 'unknown';
  } catch (error) {
    logger.warn('Failed to get screensharing track settings', { ...enabling, error });
    return 'unknown';
  }
}

function startMeasurement() {
  rum.startMeasurement(RumMeasurementId.ScreenSharingStart, { clientUniqueId: getClientUniqueId() });
}

function cancelMeasurement() {
  if (!rum.isActive(RumMeasurementId.ScreenSharingStart)) return;
  rum.cancelMeasurement(RumMeasurementId.ScreenSharingStart, { reason: RumReason.EnableFailed });
}
