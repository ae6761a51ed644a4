import { compareShallow, computed, reaction } from 'mobx';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { SlotViewType } from '../Grid/slotViews.ts';
import type { PeerPublisher } from '../Peers/PeerPublisher.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { isRecordPage } from '#shared/address.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { TrackLabel } from '#shared/media.ts';
import type { GridTile, PeersMedia, PeersMediaRoom, PlanSource, ShownPage } from './PeersMedia.ts';
import { TaskQueue } from './TaskQueue.ts';

/** Keeps exactly those videos subscribed that the grid's page or the picture-in-picture window shows. */
export class VideoPlayback {
  private readonly operations = new TaskQueue({ concurrency: 5, timeoutMs: 5000 });
  private readonly reactionDisposers: (() => void)[];
  private participantsVideoAutoDisabled = false;

  constructor(
    private readonly peersMedia: PeersMedia,
    private readonly pagination: ShownPage,
    private readonly room: PeersMediaRoom,
    private readonly paymentStore: PlanSource,
  ) {
    eventBus.register(this);
    const merged = { equals: compareShallow, delay: MERGE_CHANGES_MS };
    this.reactionDisposers = [
      reaction(
        () => this.allVideoPublishersToSubscribe,
        (wanted) => void this.actualizePublishersOnPage(wanted),
        merged,
      ),
      reaction(
        () => this.room.isConnectionLost,
        (isLost) => {
          if (!isLost) this.makeUpForLostConnection();
        },
      ),
      reaction(
        () => this.videoPublishersForPiP,
        (wanted) => void this.actualizePublishersForPiP(wanted),
        merged,
      ),
      // The recorder's page may learn the plan after it has joined the call.
      reaction(
        () => this.arePrivilegedHidden,
        () => void this.actualizePublishersOnPage(this.allVideoPublishersToSubscribe),
      ),
    ];
  }

  /** One per producer, the page's first. */
  @computed({ equals: compareShallow }) get allVideoPublishersToSubscribe(): PeerPublisher[] {
    const shown = [...this.videoPublishersOnPage, ...this.videoPublishersForPiP];
    const byProducer = new Map<string, PeerPublisher>();
    for (const publisher of shown) {
      if (!byProducer.has(publisher.producerId)) byProducer.set(publisher.producerId, publisher);
    }
    return [...byProducer.values()];
  }

  @computed({ equals: compareShallow }) get videoPublishersOnPage(): PeerPublisher[] {
    const { page, paginatedSlotsViewType } = this.pagination;
    if (paginatedSlotsViewType === SlotViewType.Big) return videoPublishersOf([...page.bigSlots, ...page.miniSlots]);
    if (paginatedSlotsViewType === SlotViewType.Small) return videoPublishersOf(page.smallSlots);
    return videoPublishersOf(page.allSlots);
  }

  @computed({ equals: compareShallow }) get videoPublishersForPiP(): PeerPublisher[] {
    const { pictureInPicture, slots } = this.room.grid;
    return pictureInPicture.isPiPOpen ? videoPublishersOf(slots.forPiP) : [];
  }

  @computed get currentPageSlots(): readonly GridTile[] {
    return this.pagination.page.allSlots;
  }

  /** Others on the page send pictures, and none has been drawn yet. */
  get isFirstPictureAwaited(): boolean {
    const sent = this.sentPictures;
    return sent.length > 0 && !sent.some(isDrawn);
  }

  /** Some of the pictures that others on the page send have not been drawn yet. */
  get isPictureAwaited(): boolean {
    return !this.sentPictures.filter((publisher) => this.shouldSubscribe(publisher)).every(isDrawn);
  }

  /** For those who have just come: their first pictures don't wait for the list to settle, and come with the voices. */
  subscribePage() {
    void this.actualizePublishersOnPage(this.allVideoPublishersToSubscribe);
  }

  /** Looks at all videos unless told at which; those that came while it waited are looked at too. */
  async actualizePublishersOnPage(wanted: readonly PeerPublisher[], only?: readonly PeerPublisher[]) {
    await this.afterOperations(() => {
      for (const publisher of only ?? this.peersMedia.videoPublishers) {
        const isWanted = wanted.includes(publisher) && this.shouldSubscribe(publisher);
        if (isWanted && !publisher.isSubscribed) this.operations.add(() => publisher.subscribe());
        if (!isWanted && publisher.isSubscribed) this.operations.add(() => publisher.unsubscribe());
      }
    });
  }

  async actualizePublishersForPiP(wanted: readonly PeerPublisher[]) {
    await this.afterOperations(() => {
      for (const publisher of this.peersMedia.videoPublishers) {
        const isWanted = wanted.includes(publisher) && this.shouldSubscribe(publisher);
        if (isWanted && !publisher.isSubscribed) this.operations.add(() => publisher.subscribe());
      }
    });
  }

  shouldSubscribe({ label, peer }: PeerPublisher): boolean {
    if (label !== TrackLabel.Camera) return true;
    if (this.participantsVideoAutoDisabled) return false;
    return !(this.arePrivilegedHidden && (peer.isSpeaker || peer.isModerator));
  }

  setIsParticipantsVideoAutoDisabled(isDisabled: boolean) {
    this.participantsVideoAutoDisabled = isDisabled;
  }

  async allowCameraVideosOnCurrentPage() {
    const playing = this.camerasOnCurrentPage.filter((camera) => !camera.paused);
    await Promise.all(playing.map((camera) => camera.subscribe()));
  }

  async disallowCameraVideosOnCurrentPage() {
    await Promise.all(this.camerasOnCurrentPage.map((camera) => camera.unsubscribe()));
  }

  /** Another role may bring the participant into the recording or take it out. */
  @subscribe(RoomEvent.UpdateTemporaryRoleForParticipant)
  handleUpdateTemporaryRoleForParticipant({ payload }: BusEvent<typeof RoomEvent.UpdateTemporaryRoleForParticipant>) {
    this.actualizePeer(payload.participantId);
  }

  /** The event above may come before the role itself. */
  @subscribe(CallEvent.PeerRoleChanged)
  handlePeerRoleChanged({ payload }: BusEvent<typeof CallEvent.PeerRoleChanged>) {
    this.actualizePeer(payload.peerId);
  }

  reset() {
    this.participantsVideoAutoDisabled = false;
  }

  dispose() {
    eventBus.unregister(this);
    for (const dispose of this.reactionDisposers) dispose();
    this.operations.clear();
  }

  private makeUpForLostConnection() {
    const wanted = this.allVideoPublishersToSubscribe;
    void this.actualizePublishersOnPage(wanted);
    // A tile asks for its picture once, and may have asked in vain.
    for (const { label, peer } of wanted) {
      const track = peer.mediaTracks.get(label);
      if (track?.muted) void track.unmute();
    }
  }

  /** Whether the recording leaves out the cameras of those who run the call. */
  private get arePrivilegedHidden(): boolean {
    return Boolean(isRecordPage() && this.paymentStore.currentPlan?.features?.hidePrivilegedParticipantsInRecording);
  }

  private get sentPictures(): PeerPublisher[] {
    return this.videoPublishersOnPage.filter(({ peer, paused }) => !peer.isMe && !paused);
  }

  private actualizePeer(peerId: string) {
    const publishers = this.peersMedia.videoPublishersByPeerId(peerId);
    void this.actualizePublishersOnPage(this.allVideoPublishersToSubscribe, publishers);
  }

  /**
   * Decides once nothing runs any more, since a publication that is being subscribed can't be unsubscribed yet. Others
   * may have waited for the same moment, so no wait stands between the last look and the decision.
   */
  private async afterOperations(decide: () => void) {
    while (!this.operations.isIdle) await this.operations.nextIdle();
    decide();
  }

  private get camerasOnCurrentPage(): PeerPublisher[] {
    return this.currentPageSlots.flatMap(({ peer, videoTrackLabel }) => {
      const isShared = videoTrackLabel === TrackLabel.ScreenVideo || videoTrackLabel === TrackLabel.CustomVideo;
      return (!isShared && peer?.publishers.get(TrackLabel.Camera)) || [];
    });
  }
}

/** Turning a page, or many people who come at once, change the list many times. */
const MERGE_CHANGES_MS = 100;

const isDrawn = ({ peer, label }: PeerPublisher) => Boolean(peer.mediaTracks.get(label)?.isShown);

/** Everything that the peers of the tiles show: a shared screen follows any tile of its peer. */
function videoPublishersOf(slots: readonly GridTile[]): PeerPublisher[] {
  return slots.flatMap(({ peer }) => peer?.allPublishers.filter(({ kind }) => kind === 'video') ?? []);
}
