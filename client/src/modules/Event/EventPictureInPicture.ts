/*
 * Moves an event's video into the browser's picture-in-picture window and keeps track of whether
 * it is there. init() binds a video element and dispose() lets it go; opening and closing merely
 * ask the browser, and the open flag changes when the element reports that it entered or left.
 */
import { action, observable } from 'mobx';
import { isPictureInPictureSupported } from '#shared/browserSupport.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { logger } from '../Telemetry/logger.ts';

/**
 * Safari's own method, which the DOM types do not know.
 */
type SafariVideoElement = HTMLVideoElement & { webkitSetPresentationMode(mode: 'picture-in-picture'): void };

/** The video of an event in a small window over all others. */
export class EventPictureInPicture {
  /** Follows the element: the browser's own control ends it too. */
  @observable accessor isPiPOpen = false;
  videoElement: HTMLVideoElement | null = null;

  get isAvailable() {
    return isPictureInPictureSupported();
  }

  init(element: HTMLVideoElement | null) {
    // Without support or an element nothing is bound, and openPiP() later does nothing.
    if (!this.isAvailable || !element) return;
    element.addEventListener('enterpictureinpicture', this.handleEnterPiP);
    element.addEventListener('leavepictureinpicture', this.handleLeavePiP);
    this.videoElement = element;
  }

  dispose() {
    if (!this.isAvailable) return;
    void this.closePiP();
    this.videoElement?.removeEventListener('enterpictureinpicture', this.handleEnterPiP);
    this.videoElement?.removeEventListener('leavepictureinpicture', this.handleLeavePiP);
    this.videoElement = null;
    // Closing is asynchronous and the listeners are already gone, so the leave event can no longer
    // reset the flag.
    this.setIsPiPOpen(false);
  }

  async openPiP() {
    // A document has one such element at a time; while any video is in it, the request is dropped.
    if (!this.isAvailable || !this.videoElement || document.pictureInPictureElement) return;
    try {
      if (isSafari()) (this.videoElement as SafariVideoElement).webkitSetPresentationMode('picture-in-picture');
      else await this.videoElement.requestPictureInPicture();
    } catch (error) {
      logger.error('PIP: failed to open PiP for video', { error, case: 'openPiP' });
    }
  }

  async closePiP() {
    if (!document.pictureInPictureElement) return;
    try {
      await document.exitPictureInPicture();
    } catch (error) {
      logger.error('PIP: failed to close Pip for video', { error });
    }
  }

  @action setIsPiPOpen(isOpen: boolean) {
    this.isPiPOpen = isOpen;
  }
  /**
   * Arrow fields, so that dispose() removes the very functions that init() added.
   */
  readonly handleEnterPiP = () => this.setIsPiPOpen(true);
  readonly handleLeavePiP = () => this.setIsPiPOpen(false);
}
