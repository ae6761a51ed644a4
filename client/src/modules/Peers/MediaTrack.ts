/*
 * Wraps one media track in MobX state that views can observe. The flags are copies: volume and end
 * arrive from the track's own observer, the paused flag is set from outside when the peer reports
 * it, and the muted flag follows a successful mute or unmute. For video a layer controller is
 * created with the wrapper, and disposed with it or at the end of the track.
 */
import { action, observable } from 'mobx';
import type { ReceivedTrack } from '#media-client/types.ts';
import { TrackLabel } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';
import type { Peer } from './Peer.ts';
import { VideoLayerController } from './VideoLayerController.ts';

/** A track that this client receives from a peer, or one of its own published tracks. */
export class MediaTrack {
  readonly videoLayerController?: VideoLayerController;
  /** 0 is silence. */
  @observable accessor volume = 0;
  @observable accessor paused: boolean;
  @observable accessor muted: boolean;
  @observable accessor isEnded = false;
  /** A tile has drawn its first picture. */
  @observable accessor isShown = false;
  isMuteInProgress = false;
  isUnmuteInProgress = false;
  disposed = false;

  constructor(
    readonly peerTrack: ReceivedTrack,
    readonly peerStore: Peer,
  ) {
    if (peerTrack.kind === 'video') this.videoLayerController = new VideoLayerController(peerTrack);
    this.paused = peerTrack.isPaused;
    this.muted = peerTrack.isMuted;
    // These live as long as the track itself.
    peerTrack.observer.on('volume-changed', ({ volume }) => this.setVolume(volume));
    // The end releases the layer controller but leaves `disposed` false; the wrapper is still
    // disposed by the peer that holds it.
    peerTrack.observer.on('track-end', () => {
      this.setIsEnded(true);
      this.videoLayerController?.dispose();
    });
  }

  get label(): TrackLabel {
    return this.peerTrack.label;
  }
  get track(): MediaStreamTrack {
    return this.peerTrack.mediaStreamTrack;
  }
  get isVideo() {
    return this.track.kind === 'video';
  }
  get isAudio() {
    return this.track.kind === 'audio';
  }
  get isPaused() {
    return this.paused;
  }
  get isMuted() {
    return this.muted;
  }
  get connectionScores() {
    return this.peerTrack.connectionScores;
  }

  /** Empty as soon as one layer does not tell its size. */
  get availableResolutions(): { width: number; height: number }[] {
    const layers = this.isVideo ? (this.peerTrack.consumer.availableSpatialLayers ?? []) : [];
    // With one layer of 320x180 and another of width 640 without a height, one resolution remains
    // of two, the lengths differ and the result is empty.
    const resolutions = layers.flatMap(({ width, height }) => (width && height ? { width, height } : []));
    return resolutions.length === layers.length ? resolutions : [];
  }

  @action
  setIsPaused(paused: boolean) {
    this.paused = paused;
  }
  @action
  setIsMuted(muted: boolean) {
    this.muted = muted;
  }
  @action
  setVolume(volume: number) {
    this.volume = volume;
  }
  @action
  setIsEnded(isEnded: boolean) {
    this.isEnded = isEnded;
  }

  @action
  setIsShown() {
    this.isShown = true;
  }

  /** The peer reports when it has happened. */
  async pause() {
    await this.peerTrack.pause();
  }

  async resume() {
    // Without the permission nothing happens, and the caller is not told.
    if (this.isPermitted) await this.peerTrack.resume();
  }

  async mute() {
    if (this.isMuteInProgress) return;

    // Set before the await, so a second call returns at once instead of muting twice.
    this.isMuteInProgress = true;
    try {
      await this.peerTrack.mute();
      this.setIsMuted(true);
    } catch (error) {
      // The error ends here: `muted` keeps its old value, and callers may leave the promise
      // unawaited.
      logger.error('MediaTrack: Failed to mute', { case: 'mute()', error, ...this.logFields });
    } finally {
      this.isMuteInProgress = false;
    }
  }

  async unmute() {
    // Shared media passes without the permission, because isPermitted knows only those for
    // microphone and camera.
    if (this.isUnmuteInProgress || !(this.isPermitted || this.isScreenSharingRelatedTrack())) return;

    this.isUnmuteInProgress = true;
    try {
      await this.peerTrack.unmute();
      this.setIsMuted(false);
    } catch (error) {
      logger.error('MediaTrack: Failed to unmute', { case: 'unmute()', error, ...this.logFields });
    } finally {
      this.isUnmuteInProgress = false;
    }
  }

  isScreenSharingRelatedTrack(): boolean {
    return screenSharingLabels.has(this.label);
  }

  dispose() {
    // The peer disposes on replacement, removal and reset, so a repeated call has to be harmless.
    if (this.disposed) return;
    this.disposed = true;
    this.videoLayerController?.dispose();
  }

  /** Whether the peer may still send what this track carries. */
  private get isPermitted() {
    const { hasAudioStreamingPermission, hasVideoStreamingPermission } = this.peerStore;
    // Audio hangs on the microphone permission and video on the camera permission, whatever the
    // label.
    return this.isAudio ? hasAudioStreamingPermission : hasVideoStreamingPermission;
  }

  private get logFields() {
    return { trackLabel: this.label, trackId: this.track.id };
  }
}

/**
 * Tracks with these labels can be unmuted without a permission, and Peer passes over them when
 * permissions change.
 */
const screenSharingLabels = new Set<TrackLabel>([
  TrackLabel.ScreenAudio,
  TrackLabel.ScreenVideo,
  TrackLabel.CustomVideo,
]);
