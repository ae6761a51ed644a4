/*
 * Sets up a real `GridStore` over real `CallPeers`, with plain objects in place of the room and
 * the participant. Tests act through the methods that add people, emit their media events or
 * change the call state, and then read `slots` and `pagination`. Peers reach the grid through
 * getters on the room object, so both sides see the same live list. Call `dispose` at the end of a
 * test.
 */
import { observable, runInAction } from 'mobx';
import { CallPeers } from '../Peers/CallPeers.ts';
import type { Peer } from '../Peers/Peer.ts';
import type { PeerAppData } from '../Peers/peerAppData.ts';
import { createTestClient, publicationOf, TestMediaPeer } from '../Peers/testMediaPeer.fixture.ts';
import { RoomRole } from '#shared/roles.ts';
import { TrackLabel } from '#shared/media.ts';
import { RoomType } from '#shared/rooms.ts';
import { DEFAULT_GRID_VIEW_SETTINGS, type GridViewSetting } from '#shared/ui.ts';
import type { GridRoom } from './gridParams.ts';
import { GridStore } from './GridStore.ts';
import type { SlotViewType } from './slotViews.ts';

/** A grid with people who come, share their screens and go, in a window that holds twelve small tiles. */
export class TestGrid {
  readonly grid: GridStore;
  readonly peers: CallPeers;
  /**
   * A plain field, not an observable one: setting it starts no reaction, and the grid sees the new
   * value when it next reads the room.
   */
  isMoving = false;
  private readonly media = new Map<string, TestMediaPeer>();
  /**
   * One object plays three parts: the room's `calls`, its `activeSpeakers` and the participant's
   * `roomPermissions`. With `deep: false` peers and call data are kept by reference and not made
   * observable themselves.
   */
  private readonly state = observable(
    {
      lastActiveSpeaker: null as Peer | null,
      callData: null as GridRoom['calls']['callData'],
      canSyncGridViewSettings: false,
    },
    undefined,
    { deep: false },
  );
  readonly saved: Partial<Record<GridViewSetting, boolean>> = {
    ...DEFAULT_GRID_VIEW_SETTINGS,
    max_number_of_participants_slots: false,
  };

  constructor(type: RoomType = RoomType.Lesson) {
    const peers = new CallPeers({ client: createTestClient(), room: { type } });
    const { state } = this;
    const isMoving = () => this.isMoving;
    const room = {
      id: 'room',
      spaceId: 'space',
      isAutoRecordingAllowed: true,
      calls: state,
      type,
      isWebinar: type === RoomType.Webinar,
      isIframe: false,
      get isMovingParticipant() {
        return isMoving();
      },
      room: { isPublic: true },
      activeSpeakers: state,
      remoteDrawing: { isSlotAnnotationsPanelVisible: false, sessions: [] },
      remoteControl: { isController: false, controlledId: null, remoteControlSession: null },
      // A getter, since a plain property would keep the list as it was at construction.
      get sortedPeers() {
        return peers.sortedPeers;
      },
      get allPeers() {
        return peers.all;
      },
      get myPeer() {
        return peers.myPeer;
      },
      // `grid` is declared further down, so this must not be read before its constructor has
      // returned. The written return type keeps the type of `grid` from depending on itself.
      get totalDemoSlots(): number {
        return grid.slots.demo.length;
      },
    };
    const userSettings = {
      gridViewSyncableSettings: this.saved,
      gridViewVideoFitOption: undefined,
      setGridViewSyncableSettings() {},
      setGridViewVideoFitOption() {},
    };
    const grid = new GridStore({
      room,
      participant: {
        id: 'me',
        roomPermissions: state,
        userSettings,
        isAudioDisabled: true,
        isVideoDisabled: true,
        toggleMicrophone: () => Promise.resolve(false),
        toggleCamera() {},
      },
      user: { id: 'me' },
      // Makes a test that reaches for the screen fail loudly.
      getUiStore: () => {
        throw new Error('No screen');
      },
    });
    grid.gridComposer.setBounds(1280, 720);
    this.grid = grid;
    this.peers = peers;
  }

  get slots() {
    return this.grid.slots;
  }
  get pagination() {
    return this.grid.slots.pagination;
  }

  join(peerId: string, appData: PeerAppData = {}, fields: { isMe?: boolean } = {}) {
    const roleInRoom = RoomRole.User;
    const media = new TestMediaPeer(peerId, { roleInRoom, ...appData }, fields);
    this.media.set(peerId, media);
    this.peers.addPeer(media);
  }

  joinMany(count: number, first = 0) {
    // One action for all, so reactions run once after the last has joined. The padded ids sort as
    // text in the order of their numbers: `joinMany(2, 12)` adds p012 and p013.
    runInAction(() => {
      for (let index = first; index < first + count; index += 1) this.join(`p${String(index).padStart(3, '0')}`);
    });
  }

  leave(peerId: string) {
    this.peers.deletePeer(peerId);
  }

  change(peerId: string, appData: PeerAppData) {
    this.media.get(peerId)!.observer.emit('app-data-updated', appData);
  }

  /**
   * The id is built from label and peer, so that `unpublish` names the same publication.
   */
  publish(peerId: string, label: TrackLabel) {
    this.media.get(peerId)!.observer.emit('media-published', publicationOf(label, `${label}-of-${peerId}`));
  }

  unpublish(peerId: string, label: TrackLabel) {
    this.media.get(peerId)!.observer.emit('media-unpublished', publicationOf(label, `${label}-of-${peerId}`));
  }

  /** What the service tells of the call to whoever joins it. */
  loadCall(callData: GridRoom['calls']['callData']) {
    runInAction(() => (this.state.callData = callData));
  }

  promote() {
    runInAction(() => (this.state.canSyncGridViewSettings = true));
  }

  speak(peerId: string) {
    // An unknown id clears the speaker instead of failing.
    runInAction(() => (this.state.lastActiveSpeaker = this.peers.getPeer(peerId) ?? null));
  }

  slotOf(peerId: string, label: TrackLabel = TrackLabel.Camera) {
    const found = this.peers.getPeer(peerId)?.slots.all.find(({ videoTrackLabel }) => videoTrackLabel === label);
    if (!found) throw new Error(`No ${label} tile of ${peerId}`);
    return found;
  }

  move(peerId: string, view: SlotViewType, label?: TrackLabel) {
    this.slots.setSlotView(this.slotOf(peerId, label), view);
  }

  dispose() {
    this.grid.dispose();
    this.peers.dispose();
  }
}
