/*
 * Shows a PDF to the others as a video and keeps the file for whoever draws its pages here. A
 * picked file goes through enable, which stores it, opens the canvas and publishes the canvas
 * track. The listeners hear of each change of file, and drawn pages come back through updateCanvas
 * into that same track. A set pdfFile marks a sharing as present: disable, changeFile and the room
 * settings handler do nothing without it. The track itself lives in the inherited videoTrack,
 * which publish fills and resume publishes again after a lost connection.
 */
import { action, computed, observable } from 'mobx';
import type { LocalTrack } from '#media-client/types.ts';
import { t } from '#locales/i18n.ts';
import { getErrorText } from '../Api/apiErrors.ts';
import { lock } from '../Api/lock.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { isPermissionError } from '#shared/browserSupport.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { getClientUniqueId } from '#shared/identifiers.ts';
import { DemoType } from '#shared/media.ts';
import { featureFlags } from '../Telemetry/featureFlags.ts';
import { logger } from '../Telemetry/logger.ts';
import { rum, RumMeasurementId, RumReason } from '../Telemetry/rum.ts';
import { getLargestFrameRate } from '../VideoConfig/encodings.ts';
import { PdfCanvas } from './PdfCanvas.ts';
import { PdfFilePicker } from './PdfFilePicker.ts';
import { isConnectionLost, isLive, isTrack, toError, TrackSharing, type TrackSharingParams } from './TrackSharing.ts';

/**
 * The participant's shared PDF file. The file stays here: the participant's own tile draws its pages, and the others get
 * a video of them.
 */
export class PdfSharing extends TrackSharing {
  protected readonly demoType = DemoType.Pdf;
  /**
   * A plain field, so MobX reactions don't notice when it changes. Whoever has to follow it uses
   * addListener.
   */
  pdfFile: File | null = null;
  /** From 0. */
  @observable accessor currentPage = 0;
  /** 0, 90, 180 or 270 degrees. */
  @observable accessor rotate = 0;
  @observable accessor isRenderQualityHigh = true;
  /** The drawing tools say what they are. */
  @observable accessor toolLabelsVisible = true;

  private readonly listeners = new Set<(file: File | null) => void>();
  private readonly canvas = new PdfCanvas();
  private readonly picker = new PdfFilePicker();
  private firstPageSize: { width: number; height: number } | null = null;

  constructor(params: TrackSharingParams) {
    super(params);
    eventBus.register(this);
  }

  @computed get errorMessage(): string {
    return this.toggleError ? t('errors.pdfSharingToggleUnexpectedError') : '';
  }
  /** The connection was lost, and the others don't see the file any more. */
  get isInterrupted() {
    return !this.isBusy && !this.isDisabled && !this.videoTrack?.isPublished;
  }

  openFileForSharing() {
    if (this.pdfFile) {
      logger.warn('PdfSharing: Skip opening file picker. Pdf file is already set');
      return;
    }
    const { roomCall } = this.getRoomStore();
    // The room is noted before the picker opens and compared when it answers. An answer without a
    // file goes to disable, which returns at once when nothing is shared.
    this.picker.open((file) => {
      // The people of another room were not meant.
      if (this.getRoomStore().roomCall === roomCall) void (file ? this.enable(file) : this.disable());
    });
  }

  /** The others go on seeing the same video, now of another file. */
  changeFile() {
    if (!this.pdfFile) return;
    this.picker.open((file) => {
      // Sharing may have ended while the person looked for the file.
      if (!this.pdfFile) return;
      // Only the file, page and rotation change here. The published track isn't touched, so
      // nothing has to be published again.
      if (file) this.setPdfFile(file);
      else void this.disable();
    });
  }

  /**
   * Shares its lock name with resume, so the two exclude each other. The disable calls inside are
   * awaited under another name, isOffInProgress, and so aren't held up by this one.
   */
  @lock('isOnInProgress', false)
  async enable(file: File): Promise<void> {
    const peer = this.getPeer();
    if (!peer) {
      logger.warn('PdfSharing: Skip enabling. No current peer found');
      return;
    }
    logger.info('PdfSharing: Enabling pdf sharing', { fileType: file.type, fileSize: file.size });
    this.resetToggleError();
    rum.startMeasurement(RumMeasurementId.PdfSharingStart, { clientUniqueId: getClientUniqueId() });
    const { roomCall } = this.getRoomStore();
    // A participant who already holds the slot takes no further one, so the limit below applies
    // just to those without it.
    const hadSlot = Boolean(peer.slots.withCustomVideo);
    if (!hadSlot && this.getIsDemoCountLimitExceed()) {
      logger.error('PdfSharing: Demo slot is already taken');
      cancelMeasurement(RumReason.DemoSlotTaken);
      return;
    }
    try {
      // Has to come before the steps that can fail: disable returns early without a pdfFile, so a
      // failure further down would otherwise clean up nothing.
      this.setPdfFile(file);
      const canvasTrack = this.canvas.open();
      if (!canvasTrack) {
        logger.error('PdfSharing: canvas is not created');
        cancelMeasurement(RumReason.CanvasNotCreated);
        // This run has made no track yet, but the listeners were already told of the file, so they
        // have to hear that it is gone.
        this.setPdfFile(null);
        return;
      }
      if (!(await this.publish(canvasTrack))) {
        await this.disable();
        cancelMeasurement(RumReason.VideoTrackEnded);
        return;
      }
      // Announced after publish has succeeded, so a failed start posts no StartDemo from here.
      eventBus.post(CallEvent.StartDemo, { isMyDemo: true, demoType: DemoType.Pdf });
      this.setIsDisabled(false);
      rum.stopMeasurement(RumMeasurementId.PdfSharingStart, { reason: RumReason.Publish });
    } catch (error) {
      if (hadSlot && isPermissionError(getErrorText(error))) {
        cancelMeasurement(RumReason.PermissionCancelled);
        return;
      }
      logger.error('PdfSharing: Failed to enable pdf', { error, peerId: peer.peerId, case: 'enablePdf' });
      cancelMeasurement(RumReason.EnableFailed);
      // After a move to another room the failure is still logged and cleaned up, but no error is
      // shown there.
      if (this.isStillIn(roomCall)) this.setToggleError(toError(error));
      await this.disable();
    }
  }

  @lock('isOffInProgress', false)
  async disable(): Promise<void> {
    // Makes repeated calls harmless, for example when a track ends after the sharing is already
    // over.
    if (!this.pdfFile) return;
    // Failures are logged and not thrown on, because several callers start this with void and
    // would leave a rejection unhandled.
    try {
      await this.end();
    } catch (error) {
      const context = { peerId: this.getPeer()?.peerId, case: 'disablePdfTrackSharing' };
      logger.error('PdfSharing: Failed to disable pdf track sharing', { error, ...context });
    }
  }

  /** The others see the interrupted file again. False when it may not be shown any more. */
  @lock('isOnInProgress', false)
  async resume(): Promise<boolean> {
    const { videoTrack } = this;
    // The permission is looked up by the label of the existing track. A track that has ended can't
    // be published again, so it counts as not showable.
    const mayShow = isLive(videoTrack) && this.getPeer()?.mediaPermissions.has(videoTrack.label);
    if (!mayShow || this.getIsDemoCountLimitExceed()) return false;
    try {
      await videoTrack.publish(this.getVideoTrackPublishParams());
      // Asked once more because the track may have ended while publishing was awaited.
      return isLive(videoTrack);
    } catch (error) {
      logger.warn('PdfSharing: Failed to resume after a lost connection', { error });
      // Stopped meanwhile, or lost once more: then it goes on the next time.
      return this.videoTrack !== videoTrack || isConnectionLost(error);
    }
  }

  override reset() {
    this.canvas.close();
    super.reset();
    // The check keeps the listeners from being told of null when there was no file to begin with.
    if (this.pdfFile) this.setPdfFile(null);
  }

  /** Answers how to take the listener off again. */
  addListener(listener: (file: File | null) => void) {
    // A Set keeps a function once even if it is added twice, and the first removal then takes it
    // off for both. A new listener isn't told of the current file, just of later changes.
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }

  @action setCurrentPage(index: number) {
    this.currentPage = index;
  }
  @action rotateClockwise() {
    // The remainder closes the circle: 270 + 90 = 360, which becomes 0.
    this.rotate = (this.rotate + 90) % 360;
  }
  @action toggleHighQualityRendering() {
    this.isRenderQualityHigh = !this.isRenderQualityHigh;
  }
  @action toggleToolLabelsVisibility() {
    this.toolLabelsVisible = !this.toolLabelsVisible;
  }

  /** Of the first page, unscaled. */
  get pageOriginalSize() {
    // Hands out a copy, so a caller who changes it doesn't alter the stored size. Null until a
    // size has been set.
    return this.firstPageSize && { ...this.firstPageSize };
  }
  setPageOriginalSize(width: number, height: number) {
    this.firstPageSize = { width, height };
  }

  /** Shows the others a drawn page. */
  updateCanvas(picture: HTMLCanvasElement) {
    this.canvas.show(picture);
  }
  /** While nobody draws pages, whoever comes now still gets the last one. */
  startLastFrameSender() {
    this.canvas.startRepeating();
  }

  /** Runs before the room store takes the change, so that both rules can be compared. */
  @subscribe(RoomEvent.UpdateRoomSettings)
  handleUpdateRoomSettings({ payload }: BusEvent<typeof RoomEvent.UpdateRoomSettings>) {
    const peer = this.getPeer();
    // Whoever can moderate the room isn't bound by these rules, so their file stays.
    if (!this.pdfFile || !peer || peer.permissions.canModerateRoom) return;
    const { room: next } = payload;
    const now = this.getRoomStore();
    // Only a change from allowed to forbidden counts. True now and false next ends the sharing; a
    // rule that the payload leaves undefined, or one that was off before, doesn't.
    const isForbidden = publishingRules.some((rule) => now[rule] && next[rule] === false);
    if (isForbidden) void this.disable();
  }

  @action private setPdfFile(file: File | null) {
    this.pdfFile = file;
    this.currentPage = 0;
    this.rotate = 0;
    // Runs inside the action, so the listeners are called before MobX reactions see the page and
    // rotation back at 0.
    for (const listener of this.listeners) listener(file);
  }

  /** Whether the others can see it. */
  private async publish(canvasTrack: MediaStreamTrack): Promise<boolean> {
    // Collected before the new track is stored, since afterwards videoTrack would no longer lead
    // to the former one.
    const old = [this.videoTrack, this.audioTrack].filter(isTrack);
    // A live track stays published and just gets a new source, so no second publish is needed.
    if (isLive(this.videoTrack)) {
      await this.replaceVideoTrackByMediaStreamTrack(canvasTrack);
      // The listener sits on the media stream track, not on the track around it, so after a swap
      // it has to be added again.
      this.listenForEnd(this.videoTrack);
      return true;
    }
    const videoTrack = await this.createCustomVideoTrack(canvasTrack);
    await Promise.all(old.map((track) => track.unpublish()));
    // Stored before it is checked and published, so that when either step fails, this object
    // already holds the track by the time enable calls disable.
    this.setScreenVideoTrack(videoTrack);
    if (!isLive(videoTrack)) return false;
    await videoTrack.publish(this.getVideoTrackPublishParams());
    return true;
  }

  private async createCustomVideoTrack(videoTrack: MediaStreamTrack) {
    const { pdfEncoderConfig, videoConfig } = this.videoConfigStore;
    const { width, height } = videoConfig.pdfSharingConfig.options;
    try {
      const track = await this.client.createCustomVideoTrack({
        video: {
          width: { exact: width },
          height: { exact: height },
          frameRate: { ideal: getLargestFrameRate(pdfEncoderConfig.encodings) },
        },
        // The first page is to be legible at once.
        videoEncoderConfig: { ...pdfEncoderConfig, videoGoogleStartBitrate: 1_100_000 },
        videoTrack,
        constantQuality: featureFlags.getFlagValue('encodedPdfSharing'),
      });
      // Added before publishing, so that an end during the publish call is noticed too.
      this.listenForEnd(track);
      return track;
    } catch (error) {
      const context = { peerId: this.getPeer()?.peerId, participantId: this.id, case: 'createCustomVideoTrack' };
      logger.error('PdfSharing: Failed to create custom video track', { error, ...context });
      // Thrown on to enable, which cancels the measurement and decides whether an error is shown.
      throw error;
    }
  }

  private listenForEnd({ mediaStreamTrack }: LocalTrack) {
    // The handler is one and the same function for this object, so adding it again to the same
    // media stream track has no effect.
    mediaStreamTrack.addEventListener('ended', this.handleEnded, { once: true });
  }

  private readonly handleEnded = () => {
    // An end that arrives while disable is running belongs to it and needs no second one.
    if (this.isOffInProgress) return;
    void this.disable();
  };
}

/**
 * The names serve as keys of both the room store and the incoming settings, which lets one loop
 * compare the two.
 */
const publishingRules = ['isScreenMediaPublishingAllowed', 'isCustomMediaPublishingAllowed'] as const;

function cancelMeasurement(reason: RumReason) {
  rum.cancelMeasurement(RumMeasurementId.PdfSharingStart, { reason });
}
