import { action, computed, computedStruct, observable } from 'mobx';
import type { MediaTrack } from '../Peers/MediaTrack.ts';
import type { Peer } from '../Peers/Peer.ts';
import { TrackLabel } from '#shared/media.ts';
import type { VideoTransform } from '#shared/page.ts';
import { Slot, type SlotParams } from './Slot.ts';

/** A tile that shows one video of one peer. */
export class PeerTrackSlot extends Slot {
  readonly videoTrackLabel: TrackLabel;
  /** The tile flashes, so that it is found. */
  @observable accessor isHighlighted = false;
  @observable accessor hasLastActiveSpeaker = false;

  constructor({ videoTrackLabel, peer, ...params }: PeerTrackSlotParams) {
    super(params);
    this.videoTrackLabel = videoTrackLabel;
    this.ownPeer = peer;
  }

  get peer(): Peer {
    return this.ownPeer;
  }
  protected readonly ownPeer: Peer;

  /** The picture to show, once it is received. */
  @computed get videoTrack(): MediaTrack | null {
    return this.peer.mediaTracks.get(this.videoTrackLabel) ?? null;
  }

  /** 0 for a camera that is off. */
  get publishedAt(): number {
    return this.peer.publishers.get(this.videoTrackLabel)?.publishedAt ?? 0;
  }

  /** How the camera's picture is turned. Mirrored is only the own one. */
  @computedStruct get transformParams(): Required<VideoTransform> {
    const untouched = { videoIncline: 0, videoFlipH: false, videoFlipV: false };
    if (!this.videoTrack || this.videoTrackLabel !== TrackLabel.Camera) return untouched;

    const { videoIncline, videoFlipH, videoFlipV } = this.peer.appData.transformParams ?? {};
    return {
      videoIncline: videoIncline ?? untouched.videoIncline,
      videoFlipH: this.peer.isMe && (videoFlipH ?? untouched.videoFlipH),
      videoFlipV: videoFlipV ?? untouched.videoFlipV,
    };
  }

  override isPeerSlot(): this is PeerTrackSlot {
    return true;
  }
  override get isDemoSlot() {
    return this.isScreenSharingSlot;
  }
  get isScreenVideoSlot() {
    return this.videoTrackLabel === TrackLabel.ScreenVideo;
  }
  get isCustomVideoSlot() {
    return this.videoTrackLabel === TrackLabel.CustomVideo;
  }
  override get isScreenSharingSlot() {
    return this.isScreenVideoSlot || this.isCustomVideoSlot;
  }
  get isPipCompatible() {
    if (this.peer.isMe || this.isScreenSharingSlot) return false;
    const publisher = this.peer.publishers.get(this.videoTrackLabel);
    return publisher?.kind === 'video' && !publisher.paused;
  }
  override get canZoom() {
    const isZoomable = this.isScreenVideoSlot || (this.isCustomVideoSlot && !this.peer.isMe);
    return isZoomable && this.isBigSlot && Boolean(this.videoTrack?.track?.id);
  }

  @action
  highlight() {
    this.isHighlighted = true;
    setTimeout(
      action(() => (this.isHighlighted = false)),
      HIGHLIGHT_MS,
    );
  }

  @action
  setHasLastActiveSpeaker(hasLastActiveSpeaker: boolean) {
    this.hasLastActiveSpeaker = hasLastActiveSpeaker;
  }
}

export interface PeerTrackSlotParams extends Omit<SlotParams, 'slotData'> {
  peer: Peer;
  videoTrackLabel: TrackLabel;
}

/** Shared screens and files carry their producer in the id, so that another one gets another tile. */
export function makeSlotId(peerId: string, label: TrackLabel, producerId?: string): string {
  return [peerId, label, producerId].filter(Boolean).join('_');
}

/** Whose tile it is, also before the tile exists. No peer's id has an underscore. */
export function peerIdOfSlotId(slotId: string): string {
  return slotId.split('_', 1)[0]!;
}

const HIGHLIGHT_MS = 750;
