/*
 * Carries the restrictions named by the network quality store over to the received videos. A
 * reaction hides or shows participants' cameras through videoPlayback, one asynchronous change at
 * a time and only in a joined room. An autorun locks the camera layers of other peers to the
 * lowest or unlocks them. Three flags hold the wish, the state claimed so far and whether work is
 * under way; dispose stops both watchers and lifts what they did.
 */
import { autorun, reaction } from 'mobx';
import type { Peer } from '../Peers/Peer.ts';
import type { PeersMedia } from '../PeersMedia/PeersMedia.ts';
import { TrackLabel, VideoRestriction } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';

interface Params {
  networkQualityStore: { readonly restrictions: readonly VideoRestriction[] };
  roomStore: {
    readonly isRoomJoined: boolean;
    readonly allPeers: readonly Pick<Peer, 'isMe' | 'mediaTracks'>[];
    readonly peersMedia: { readonly videoPlayback: VideoPlayback };
  };
  uiStore: { setIsParticipantsVideoDisabled(isDisabled: boolean): void };
}

type VideoPlayback = Pick<
  PeersMedia['videoPlayback'],
  | 'setIsParticipantsVideoAutoDisabled'
  | 'disallowCameraVideosOnCurrentPage'
  | 'allowCameraVideosOnCurrentPage'
  | 'actualizePublishersOnPage'
  | 'allVideoPublishersToSubscribe'
>;

/** Holds the received videos to what a weak network allows, until it is disposed. */
export class ReceivedVideoRestrictions {
  private isHidingWanted = false;
  private isHidingApplied = false;
  private isApplying = false;
  private readonly disposers: (() => void)[];

  constructor(private readonly params: Params) {
    const { networkQualityStore, roomStore } = params;
    const { PeersVideoHidden, LayersLowered } = VideoRestriction;
    this.disposers = [
      reaction(
        () => ({ isJoined: roomStore.isRoomJoined, restrictions: networkQualityStore.restrictions }),
        ({ isJoined, restrictions }) => {
          if (!isJoined) {
            this.clear();
            return;
          }
          this.isHidingWanted = restrictions.includes(PeersVideoHidden);
          void this.sync();
        },
        { fireImmediately: true },
      ),
      autorun(() => {
        // A change of peers or restrictions repeats the call on each controller, so locking or
        // unlocking twice must do no harm.
        const isLowered = networkQualityStore.restrictions.includes(LayersLowered);
        for (const controller of this.cameraControllers) {
          if (isLowered) controller.lockToLowestLayer();
          else controller.unlock();
        }
      }),
    ];
  }

  dispose() {
    // The watchers stop first, as one still running could lock again what is unlocked below.
    for (const dispose of this.disposers) dispose();
    this.clear();
    for (const controller of this.cameraControllers) controller.unlock();
  }

  /** One change after another; of those that come meanwhile only the last one counts. */
  private async sync() {
    if (this.isApplying || this.isHidingApplied === this.isHidingWanted) return;
    const isHidden = this.isHidingWanted;
    // Claimed before the work is done. If the work fails, the error is logged and the same wish is
    // not tried again until it has changed.
    this.isHidingApplied = isHidden;
    this.isApplying = true;
    try {
      await this.apply(isHidden);
    } catch (error) {
      logger.warn('Failed to apply the video policy', { error, isHidden });
    } finally {
      this.isApplying = false;
    }
    // Picks up a wish that changed during the wait. Show and then hide again while hiding leaves
    // nothing to do.
    await this.sync();
  }

  private async apply(isHidden: boolean) {
    const { videoPlayback } = this.params.roomStore.peersMedia;
    this.setFlags(isHidden);
    if (isHidden) {
      logger.info('Disabling videos due to bad downlink');
      await videoPlayback.disallowCameraVideosOnCurrentPage();
    } else {
      logger.info('Enabling videos back after auto-disabling');
      await videoPlayback.allowCameraVideosOnCurrentPage();
      // Cameras that are off at the moment too: they may go on again.
      await videoPlayback.actualizePublishersOnPage(videoPlayback.allVideoPublishersToSubscribe);
    }
  }

  /** Without a call there is nothing to subscribe to. */
  private clear() {
    this.isHidingWanted = false;
    if (!this.isHidingApplied) return;
    // If hiding is still under way, its flags are undone here, and the sync after it does nothing
    // unless a new wish has come.
    this.isHidingApplied = false;
    this.setFlags(false);
  }

  private setFlags(isHidden: boolean) {
    const { roomStore, uiStore } = this.params;
    roomStore.peersMedia.videoPlayback.setIsParticipantsVideoAutoDisabled(isHidden);
    uiStore.setIsParticipantsVideoDisabled(isHidden);
  }

  private get cameraControllers() {
    // The own camera and peers without one drop out, since flatMap removes empty arrays.
    return this.params.roomStore.allPeers.flatMap(({ isMe, mediaTracks }) => {
      const controller = isMe ? undefined : mediaTracks.get(TrackLabel.Camera)?.videoLayerController;
      return controller ?? [];
    });
  }
}
