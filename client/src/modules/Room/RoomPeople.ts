/*
 * Derives what screens show from the current call, the room record, the grid and the payment plan.
 * Its own state is just the call and two counts; `RoomLoading` writes both counts in one action,
 * so they belong to the same moment. Peer lists come from the call, track lists are flattened from
 * those peers, and the flags about my own sharing are read from the track lists, so replacing
 * `roomCall` switches them all. In return, `setRoom` of the base class reads `isRoomJoined` and
 * `myPeer` from here to decide which role counts.
 */
import { compareShallow, computed, observable, observableRef } from 'mobx';
import type { GridStore } from '../Grid/GridStore.ts';
import type { MediaTrack } from '../Peers/MediaTrack.ts';
import type { MyPeer } from '../Peers/MyPeer.ts';
import type { Peer } from '../Peers/Peer.ts';
import type { RootStore } from '../Root/RootStore.ts';
import type { RoomCall } from '../RoomCall/RoomCall.ts';
import { TrackLabel } from '#shared/media.ts';
import { RoomType } from '#shared/rooms.ts';
import type { DemoBoard } from '../Demonstrations/DemoBoard.ts';
import { RoomRecord } from './RoomRecord.ts';

/** Who is in the room and what they show, as screens read it. Without a call all of it is empty. */
export abstract class RoomPeople extends RoomRecord {
  /** The current call. A move to another room brings a new one. */
  @observableRef accessor roomCall: RoomCall | null = null;
  /** As the service counts them. */
  @observable accessor allParticipantsCount = 0;
  /** How many of the counted ones only shared a screen at the time of the count. */
  @observable accessor screensharingPeersCountSnapshot = 0;

  /**
   * Supplied by the subclass, so they are not there yet while the constructor below runs.
   */
  abstract readonly grid: GridStore;
  abstract readonly demoBoard: DemoBoard;

  constructor(readonly rootStore: RootStore) {
    super();
  }

  get isRoomJoined() {
    return this.roomCall?.isJoinedCall ?? false;
  }
  get isRoomJoining() {
    return this.roomCall?.isJoiningCall ?? false;
  }
  get isRoomReJoined() {
    return this.roomCall?.isReJoinedCall ?? false;
  }
  get isRoomReJoining() {
    return this.roomCall?.isReJoiningCall ?? false;
  }

  /**
   * Reads the bare field, so it already holds while the record is incomplete, unlike
   * `isBreakoutRoom`, which goes through `room`.
   */
  get isWebinar() {
    return this.type === RoomType.Webinar;
  }
  get isBreakoutRoom() {
    return Boolean(this.room?.parentRoomId);
  }
  get isWhiteLabel() {
    return Boolean(this.rootStore.paymentStore.currentPlan?.features.whiteLabel);
  }

  get peers(): ReadonlyMap<string, Peer> {
    return this.roomCall?.peers.peersMap ?? new Map();
  }
  get myPeer(): MyPeer | null {
    return this.roomCall?.peers.myPeer ?? null;
  }
  /** Everybody, the recorder included. */
  get allPeers(): Peer[] {
    // The shared empty array keeps its identity from read to read. Callers must not change it in
    // place, or every list without a call would show the change.
    return this.roomCall?.peers.all ?? nobody;
  }
  /** Everybody but the recorder. */
  get participantPeers(): Peer[] {
    return this.roomCall?.peers.peers ?? nobody;
  }
  get sortedPeers(): Peer[] {
    return this.roomCall?.peers.sortedPeers ?? nobody;
  }
  get usersPeers(): Peer[] {
    return this.roomCall?.peers.users ?? nobody;
  }
  get moderatorsPeers(): Peer[] {
    return this.roomCall?.peers.moderators ?? nobody;
  }
  get notModeratorsPeers(): Peer[] {
    return this.roomCall?.peers.notModerators ?? nobody;
  }
  get participantsWithActiveAudioWithMe(): Peer[] {
    return this.roomCall?.peers.participantsWithActiveAudioWithMe ?? nobody;
  }
  get participantsWithAudioTracks(): Peer[] {
    return this.roomCall?.peers.participantsWithAudioTracks ?? nobody;
  }
  get participantsWithVideoTracks(): Peer[] {
    return this.roomCall?.peers.participantsWithVideoTracks ?? nobody;
  }
  /** My peer included. */
  @computed({ equals: compareShallow }) get participantsWithActiveCameraPublishers(): Peer[] {
    // A filter builds a new array each time; the shallow comparison keeps observers quiet as long
    // as the same peers come in the same order.
    return this.allPeers.filter(({ hasActiveCameraPublishers }) => hasActiveCameraPublishers);
  }
  /** My peer included. */
  @computed({ equals: compareShallow }) get participantsWithActiveMics(): Peer[] {
    return this.allPeers.filter(({ hasActiveMicTrack }) => hasActiveMicTrack);
  }

  /**
   * A webinar relies on the service's count, less the screen sharing peers in it; other rooms
   * count the users in the call. The floor of 0 covers a count below the snapshot, such as 1
   * against 2.
   */
  @computed get allParticipantsInRoom(): number {
    if (!this.isWebinar) return this.usersPeers.length;
    return Math.max(0, this.allParticipantsCount - this.screensharingPeersCountSnapshot);
  }

  /** Who raised it first comes first. */
  @computed({ equals: compareShallow }) get usersWithRaisedHand(): Peer[] {
    return this.usersPeers.filter(({ isHandRaised }) => isHandRaised).toSorted(compareByRaisedHand);
  }
  /**
   * Leaves out my own hand and those raised before my login. A hand without a time counts as 0
   * here, so it drops out once my login time is known; without my peer the bound is 0 and it
   * stays.
   */
  @computed({ equals: compareShallow }) get usersWithRaisedHandAfterMyJoin(): Peer[] {
    const joinedAt = this.myPeer?.loginDate.getTime() ?? 0;
    return this.usersWithRaisedHand.filter(
      ({ isMe, appData }) => !isMe && Number(appData.handRaisedAt ?? 0) >= joinedAt,
    );
  }

  /** What is heard of the others. */
  @computed({ equals: compareShallow }) get roomAudioTracks(): MediaTrack[] {
    return this.participantsWithAudioTracks.flatMap(({ audioTracks }) => audioTracks);
  }
  @computed({ equals: compareShallow }) get roomAudioTracksWithMe(): MediaTrack[] {
    return this.participantsWithActiveAudioWithMe.flatMap(({ audioTracks }) => audioTracks);
  }
  /** What is seen of the others. */
  @computed({ equals: compareShallow }) get roomVideoTracks(): MediaTrack[] {
    return this.participantsWithVideoTracks.flatMap(({ videoTracks }) => videoTracks);
  }
  /**
   * Searches `allPeers`, so my own screen is among them; `isScreenSharingOpenByMe` depends on
   * that.
   */
  @computed({ equals: compareShallow }) get roomScreenVideoTracks(): MediaTrack[] {
    return this.findVideoTracks(TrackLabel.ScreenVideo);
  }
  @computed({ equals: compareShallow }) get roomCustomVideoTracks(): MediaTrack[] {
    return this.findVideoTracks(TrackLabel.CustomVideo);
  }
  @computed({ equals: compareShallow }) get roomScreenAndCustomVideoTracks(): MediaTrack[] {
    return [...this.roomScreenVideoTracks, ...this.roomCustomVideoTracks];
  }
  /**
   * One entry per track, so a peer with two screen tracks appears twice.
   */
  @computed({ equals: compareShallow }) get roomScreenVideoPeers(): Peer[] {
    return this.roomScreenVideoTracks.map(({ peerStore }) => peerStore);
  }
  @computed get isScreenSharingOpenByMe() {
    return this.roomScreenVideoTracks.some(({ peerStore }) => peerStore.isMe);
  }
  @computed get isCustomTrackOpenByMe() {
    return this.roomCustomVideoTracks.some(({ peerStore }) => peerStore.isMe);
  }

  get totalDemoSlots() {
    return this.grid.slots.demo.length;
  }
  get demoCountLimit() {
    const limit = this.rootStore.paymentStore.currentPlan?.restrictions.maxNumberOfDemoSlots;
    // Without a plan, or with the restriction switched off, one slot is the limit, not an
    // unlimited number.
    return limit?.enabled ? limit.value : 1;
  }
  get isDemoCountLimitExceed() {
    // True as soon as the limit is reached: one open slot under a limit of 1 is enough.
    return this.totalDemoSlots >= this.demoCountLimit;
  }
  get usersPeerOnScreenInWebinarReachedLimit() {
    return this.grid.slots.peers.length >= PEERS_ON_SCREEN_IN_WEBINAR;
  }
  get isSlotFullScreenOpened() {
    return this.grid.slots.fullScreen.isOpen;
  }
  get isDemoBoardSlotFullScreen() {
    // Without a slot for the board the answer is false, and the null check has to come before
    // `slotId` is read.
    const board = this.demoBoard.slot;
    return board !== null && this.grid.slots.fullScreen.slot?.slotId === board.slotId;
  }

  private findVideoTracks(wanted: TrackLabel) {
    return this.allPeers.flatMap(({ videoTracks }) => videoTracks.filter(({ label }) => label === wanted));
  }
}

const PEERS_ON_SCREEN_IN_WEBINAR = 3;
const nobody: Peer[] = [];

/** Without a time a hand comes last. */
function compareByRaisedHand(a: Peer, b: Peer): number {
  // A missing time becomes Infinity, so [none, 3, 1, none] sorts to [1, 3, none, none]. The sort
  // is stable, so hands with equal times keep the order of `usersPeers`.
  const [first, second] = [a, b].map(({ appData }) => Number(appData.handRaisedAt ?? Infinity)) as [number, number];
  // The difference of two without a time would be no number.
  return first === second ? 0 : first - second;
}
