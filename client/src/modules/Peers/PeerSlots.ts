import { compareShallow, computed } from 'mobx';
import { makeSlotId, PeerTrackSlot } from '../Grid/PeerTrackSlot.ts';
import { SlotViewType } from '../Grid/slotViews.ts';
import { TrackLabel } from '#shared/media.ts';
import type { Peer } from './Peer.ts';
import type { PeerPublisher } from './PeerPublisher.ts';

/**
 * The tiles of one peer. A tile stays the same object while its video goes off and on, since pins and zoom hang on it;
 * only another screen or file to share gets a new one.
 */
export class PeerSlots {
  private readonly byLabel = new Map<TrackLabel, PeerTrackSlot>();

  constructor(private readonly peer: Peer) {}

  @computed({ equals: compareShallow }) get all(): PeerTrackSlot[] {
    const publishers = this.peer.activePublishers.filter(({ kind }) => kind === 'video');
    const slots = publishers.map((publisher) => this.getOrMakeSlot(publisher));

    const hasCamera = publishers.some(({ label }) => label === TrackLabel.Camera);
    if (!hasCamera && !this.peer.appData.isScreensharingPeer) slots.push(this.getOrMakeSlot());
    return slots;
  }

  @computed({ equals: compareShallow }) get withoutMini(): PeerTrackSlot[] {
    return this.all.filter(({ slotViewType }) => slotViewType !== SlotViewType.Mini);
  }

  @computed get withCamera() {
    return this.findShowing(TrackLabel.Camera);
  }
  @computed get withScreenSharing() {
    return this.findShowing(TrackLabel.ScreenVideo);
  }
  @computed get withCustomVideo() {
    return this.findShowing(TrackLabel.CustomVideo);
  }

  getSlot(slotId: string): PeerTrackSlot | undefined {
    return this.all.find((slot) => slot.slotId === slotId);
  }

  reset() {
    this.byLabel.clear();
  }

  private findShowing(label: TrackLabel): PeerTrackSlot | null {
    return this.all.find(({ videoTrack }) => videoTrack?.label === label) ?? null;
  }

  /** Without a publisher: the tile of a camera that is off. */
  private getOrMakeSlot(publisher?: PeerPublisher): PeerTrackSlot {
    const label = publisher?.label ?? TrackLabel.Camera;
    const isShared = label === TrackLabel.ScreenVideo || label === TrackLabel.CustomVideo;
    const slotId = makeSlotId(this.peer.peerId, label, isShared ? publisher?.producerId : undefined);
    const known = this.byLabel.get(label);
    if (known?.slotId === slotId) return known;

    const slot = new PeerTrackSlot({
      slotId,
      peer: this.peer,
      slotViewType: isShared ? SlotViewType.Big : SlotViewType.Small,
      videoTrackLabel: label,
    });
    this.byLabel.set(label, slot);
    return slot;
  }
}
