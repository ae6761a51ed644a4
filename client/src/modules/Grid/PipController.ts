import { action, observable } from 'mobx';
import type { PipThemeColors } from '#workers/pip/pipFrame.ts';
import type { PipGridSlots } from '#workers/pip/PipFrameSource.ts';
import type { PipRenderer } from '#workers/pip/startPipRenderer.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { isPictureInPictureSupported } from '#shared/browserSupport.ts';
import { UiEvent } from '#shared/busEvents.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { sleep } from '#shared/timing.ts';
import { logger } from '../Telemetry/logger.ts';
import { type PipDevices, PipMediaSession } from './PipMediaSession.ts';
import type { RafThrottler } from '#workers/pip/RafThrottler.ts';

type SafariVideoElement = HTMLVideoElement & { webkitSetPresentationMode(mode: 'picture-in-picture'): void };

/**
 * The small window that shows the call over other programs. A renderer draws the tiles into a canvas; a hidden video
 * plays that, and the browser lifts the video out of the page. All that lives only while the window is open.
 */
export class PipController {
  /** Follows the browser, which has its own buttons to close the window. */
  @observable accessor isPiPOpen = false;
  readonly autoPiP = new AutoPiP();
  /** Draws the pictures, while the window is open. */
  pipRenderer: PipRenderer | null = null;

  private readonly mediaSession: PipMediaSession;
  private videoHolder: HTMLElement | null = null;
  private themeColors: PipThemeColors = {};
  private noCamText = '';

  private outputVideo: HTMLVideoElement | null = null;
  private rafThrottler: RafThrottler | null = null;
  private openPiPPromise: Promise<void> | null = null;
  private closePiPPromise: Promise<void> | null = null;

  constructor(private readonly params: { participant: PipDevices; slots: PipGridSlots }) {
    this.mediaSession = new PipMediaSession(params.participant);
  }

  /** The browser can show it. */
  get isAvailable() {
    return isPictureInPictureSupported();
  }

  /** The tiles of other pages must stand in the document too: the renderer can take their pictures only from there. */
  get isVideoSlotsRequiredToRender() {
    return !this.pipRenderer?.videoFrameProvider;
  }

  /** The holder gets the hidden video. */
  init(videoHolder: HTMLElement) {
    if (!this.isAvailable || this.videoHolder) return;
    this.videoHolder = videoHolder;
    this.mediaSession.start();
  }

  dispose() {
    if (!this.isAvailable) return;
    void this.closePiP();
    this.mediaSession.stop();
    this.videoHolder = null;
  }

  setThemeColors(colors: PipThemeColors) {
    this.themeColors = colors;
    this.pipRenderer?.setThemeColors(colors);
  }

  setNoCamText(text: string) {
    this.noCamText = text;
    this.pipRenderer?.setNoCamText(text);
  }

  /** The window shows whether the microphone and the camera are on. */
  setDevicesStatus() {
    if (this.isAvailable) this.mediaSession.showDevices();
  }

  /** Settles when the attempt has ended, and never rejects. */
  openPiP(): Promise<void> {
    if (!this.isAvailable) return Promise.resolve();
    if (!this.openPiPPromise) {
      const opening: Promise<void> = this.tryToOpenPiP(() => this.openPiPPromise === opening).finally(() => {
        if (this.openPiPPromise === opening) this.openPiPPromise = null;
      });
      this.openPiPPromise = opening;
      this.setDevicesStatus();
    }
    return this.openPiPPromise;
  }

  /** Ends an opening that still goes on, too. Never rejects. */
  closePiP(): Promise<void> {
    if (!this.isAvailable) return Promise.resolve();
    this.openPiPPromise = null;
    this.closePiPPromise ??= this.tryToClosePiP().finally(() => {
      this.closePiPPromise = null;
    });
    return this.closePiPPromise;
  }

  /** Whatever was waited for, the window may have been closed meanwhile: then the opening isn't wanted any more. */
  private async tryToOpenPiP(isWanted: () => boolean) {
    try {
      await this.closePiPPromise;
      if (!isWanted()) return;
      const video = this.initOutputVideo();
      if (!video) return;
      if (!this.pipRenderer) await this.start(video, isWanted);
      if (isWanted() && video.played.length === 0) await video.play();
      if (!isWanted()) return;

      if (isSafari()) (video as SafariVideoElement).webkitSetPresentationMode('picture-in-picture');
      else await video.requestPictureInPicture();
      if (!isWanted() && document.pictureInPictureElement === video) await document.exitPictureInPicture();
    } catch (error) {
      if (isWanted()) logger.error('PIP: PIP Open error', { error, case: 'tryToOpenPiP' });
    }
  }

  private async start(video: HTMLVideoElement, isWanted: () => boolean) {
    const { themeColors, noCamText } = this;
    const { startPipRenderer, startDrawing } = await import('#workers/pip/startPipRenderer.ts');
    const { slots } = this.params;
    const renderer = await startPipRenderer({ themeColors, noCamText, slots, logger, query: location.search });
    if (!isWanted()) {
      renderer.destroy();
      return;
    }
    this.pipRenderer = renderer;
    video.srcObject = renderer.captureOutputStream();
    this.rafThrottler = startDrawing(renderer);
  }

  private stop() {
    this.rafThrottler?.stop();
    this.rafThrottler = null;
    const stream = this.outputVideo?.srcObject as MediaStream | null | undefined;
    for (const track of stream?.getTracks() ?? []) track.stop();
    this.pipRenderer?.destroy();
    this.pipRenderer = null;
  }

  private async tryToClosePiP() {
    try {
      this.stop();
      if (document.pictureInPictureElement) await Promise.race([document.exitPictureInPicture(), sleep(CLOSE_MS)]);
    } catch (error) {
      logger.error('PIP: PIP Close error', { error, case: 'tryToClosePiP' });
    }
    this.resetOutputVideo();
    this.setIsPiPOpen(false);
  }

  private initOutputVideo() {
    if (this.outputVideo || !this.videoHolder) return this.outputVideo;
    const video = document.createElement('video');
    video.id = 'pip-output-video';
    video.muted = true;
    video.playsInline = true;
    video.addEventListener('enterpictureinpicture', this.handleEnterPiP);
    video.addEventListener('leavepictureinpicture', this.handleLeavePiP);
    this.videoHolder.append(video);
    this.outputVideo = video;
    return video;
  }

  private resetOutputVideo() {
    const { outputVideo: video } = this;
    if (!video) return;
    video.removeEventListener('enterpictureinpicture', this.handleEnterPiP);
    video.removeEventListener('leavepictureinpicture', this.handleLeavePiP);
    video.srcObject = null;
    video.remove();
    this.outputVideo = null;
  }

  private readonly handleEnterPiP = () => this.setIsPiPOpen(true);
  private readonly handleLeavePiP = () => {
    // A closing that goes on does the rest itself.
    if (this.closePiPPromise) return;
    this.stop();
    this.resetOutputVideo();
    this.setIsPiPOpen(false);
  };

  @action
  private setIsPiPOpen(value: boolean) {
    if (value === this.isPiPOpen) return;
    this.isPiPOpen = value;
    eventBus.post(UiEvent.PipOpen, { value });
  }
}

/** Would open the window by itself when the person shares the screen. This build doesn't offer it. */
class AutoPiP {
  readonly isAvailable: boolean = false;
  readonly isEnabled: boolean = false;
  toggle() {}
}

/** Some browsers never say that the window is closed. */
const CLOSE_MS = 3000;
