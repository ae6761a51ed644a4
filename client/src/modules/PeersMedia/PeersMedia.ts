/*
 * Derives the lists of audio and video publishers from the peers of the room and hands itself to
 * the two playbacks that subscribe to them. Video follows the grid by itself from construction
 * until `videoPlayback.dispose`, while sound waits for a call of `subscribePublishers`. The
 * interfaces below name just the parts of the room and the payment store that are read here.
 */
import { compareShallow, computed } from 'mobx';
import type { MediaKind } from '#media-client/types.ts';
import type { PeerTrackSlot } from '../Grid/PeerTrackSlot.ts';
import type { SlotViewType } from '../Grid/slotViews.ts';
import type { MediaTrack } from '../Peers/MediaTrack.ts';
import type { MyPeer } from '../Peers/MyPeer.ts';
import type { Peer } from '../Peers/Peer.ts';
import type { PeerPublisher } from '../Peers/PeerPublisher.ts';
import { TrackLabel } from '#shared/media.ts';
import { AudioPlayback } from './AudioPlayback.ts';
import { PeersMediaTracks, PeersMediaType } from './PeersMediaTracks.ts';
import { VideoPlayback } from './VideoPlayback.ts';

/** What this participant receives of the others. */
export class PeersMedia {
  readonly videoTracks: PeersMediaTracks;
  readonly audioTracks: PeersMediaTracks;
  readonly videoPlayback: VideoPlayback;
  readonly audioPlayback: AudioPlayback;

  constructor(
    readonly room: PeersMediaRoom,
    readonly paymentStore: PlanSource,
  ) {
    this.videoTracks = new PeersMediaTracks(room, PeersMediaType.Video);
    this.audioTracks = new PeersMediaTracks(room, PeersMediaType.Audio);
    // Its constructor reads the current page at once to set up its reactions, so the grid must be
    // ready by now.
    this.videoPlayback = new VideoPlayback(this, room.grid.slots.pagination, room, paymentStore);
    this.audioPlayback = new AudioPlayback(this);
  }

  /**
   * `flatMap` builds a new array each time; the shallow comparison keeps observers still while the
   * same publishers stand in the same order.
   */
  @computed({ equals: compareShallow }) get audioPublishers(): PeerPublisher[] {
    return this.findPublishers('audio');
  }

  @computed({ equals: compareShallow }) get videoPublishers(): PeerPublisher[] {
    return this.findPublishers('video');
  }

  videoPublishersByPeerId(peerId: string): PeerPublisher[] {
    return this.videoPublishers.filter(({ peer }) => peer.peerId === peerId);
  }

  /**
   * The participant's own share counts too, and so does a paused one.
   */
  hasScreenShare(): boolean {
    return this.videoTracks.all.some(({ label }) => label === TrackLabel.ScreenVideo);
  }

  hasMyScreenShare(): boolean {
    return this.videoTracks.all.some(({ label, peerStore }) => label === TrackLabel.ScreenVideo && peerStore.isMe);
  }

  private findPublishers(wanted: MediaKind) {
    return this.room.allPeers.flatMap(({ allPublishers }) => allPublishers.filter(({ kind }) => kind === wanted));
  }
}

/** What the subscriptions follow in the room. */
export interface PeersMediaRoom {
  readonly allPeers: readonly Peer[];
  readonly myPeer: MyPeer | null;
  readonly roomVideoTracks: readonly MediaTrack[];
  readonly roomAudioTracks: readonly MediaTrack[];
  readonly isConnectionLost: boolean;
  readonly grid: {
    readonly slots: { readonly pagination: ShownPage; readonly forPiP: readonly GridTile[] };
    readonly pictureInPicture: { readonly isPiPOpen: boolean };
  };
}

/** What stands on the current page of the grid. */
export interface ShownPage {
  /**
   * Anything but the big or small view, null included, makes video playback take `allSlots`.
   */
  readonly paginatedSlotsViewType: SlotViewType | null | undefined;
  readonly page: Readonly<Record<'allSlots' | 'bigSlots' | 'smallSlots' | 'miniSlots', readonly GridTile[]>>;
}

/** Tiles of demonstrations have no peer. */
export type GridTile = Pick<PeerTrackSlot, 'slotId'> & Partial<Pick<PeerTrackSlot, 'peer' | 'videoTrackLabel'>>;

/** The payment store. */
export interface PlanSource {
  /**
   * A gap at any level means that nobody is hidden.
   */
  readonly currentPlan?: { readonly features?: { readonly hidePrivilegedParticipantsInRecording?: boolean } } | null;
}
