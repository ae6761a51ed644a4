import { computed } from 'mobx';
import type { Peer } from '../Peers/Peer.ts';
import { TrackLabel } from '#shared/media.ts';
import { PeerTrackSlot } from './PeerTrackSlot.ts';
import { SpecialSlotId, type SlotViewType } from './slotViews.ts';

/** The camera of whoever spoke last. */
export class DynamicSpeakerSlot extends PeerTrackSlot {
  private readonly activeSpeakers: LastSpeaker;

  /** The given peer stands in while nobody who spoke is here. */
  constructor(peer: Peer, activeSpeakers: LastSpeaker, slotViewType: SlotViewType) {
    super({ slotId: SpecialSlotId.Dynamic, videoTrackLabel: TrackLabel.Camera, peer, slotViewType });
    this.activeSpeakers = activeSpeakers;
  }

  @computed override get peer(): Peer {
    return this.activeSpeakers.lastActiveSpeaker ?? this.ownPeer;
  }
}

export interface LastSpeaker {
  readonly lastActiveSpeaker: Peer | null;
}
