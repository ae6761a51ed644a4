/*
 * Keeps the participants of a joined call in observable collections and derives the lists that
 * other code reads. A participant enters through addPeer or setPeer, goes either into the recorder
 * slot or into the main map, and is then sorted into the moderator and administrator maps by its
 * role. A role change on the event bus repeats only that last step. The lists are computed from
 * the maps and the recorder slot, so they need no upkeep of their own. The constructor registers
 * on the bus, and dispose has to be called to undo it.
 */
import { action, compareShallow, computed, observable, observableRef } from 'mobx';
import type { MediaClient, MediaPeer } from '#media-client/types.ts';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { isAdminParticipant, isRoomModeratorRole, WebinarRole } from '#shared/roles.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { compareByPeerId } from '#shared/names.ts';
import type { RoomType } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';
import { MyPeer } from './MyPeer.ts';
import { Peer } from './Peer.ts';

export interface CallPeersParams {
  client: MediaClient;
  /** The room store; without a type of room nobody can be added yet. */
  room: { readonly type: RoomType | null };
}

/** The participants of one joined call. It owns their objects: whoever leaves is reset first. */
export class CallPeers {
  /** Everybody but the recorder. */
  readonly peersMap = observable.map<string, Peer>(undefined, { deep: false });
  /**
   * The two role maps are indexes over the same Peer objects, filled by classifyPeerByRole. Unlike
   * the main map they may hold the recorder, when its role qualifies.
   */
  readonly moderatorPeersMap = observable.map<string, Peer>(undefined, { deep: false });
  readonly administratorPeersMap = observable.map<string, Peer>(undefined, { deep: false });
  @observableRef accessor recorderPeer: Peer | null = null;
  @observableRef accessor myPeer: MyPeer | null = null;

  constructor(readonly params: CallPeersParams) {
    eventBus.register(this);
  }

  /** Adds whoever the media client knows and this list does not. "peer_added" is posted once for all of them. */
  @action
  loadPeers() {
    for (const sdkPeer of this.params.client.peers) {
      if (sdkPeer.role === WebinarRole.Host) this.addPeer(sdkPeer);
    }
  }

  addPeer(sdkPeer: MediaPeer) {
    const { client, room } = this.params;
    // The check comes before the construction because a Peer attaches its listeners as soon as it
    // is built, and one that setPeer refused afterwards would keep them.
    if (this.hasPeer(sdkPeer.id) || !room.type) return;
    const params = { client, sdkPeer, roomType: room.type };
    this.setPeer(sdkPeer.isMe ? new MyPeer(params) : new Peer(params));
  }

  @action
  setPeer(peer: Peer) {
    if (this.hasPeer(peer.peerId)) return;

    // The recorder stays out of peersMap, so lists built on `peers` lack it while those built on
    // `all` include it.
    if (peer.appData.isBroadcaster) this.recorderPeer = peer;
    else this.peersMap.set(peer.peerId, peer);
    if (peer instanceof MyPeer) this.myPeer = peer;
    this.classifyPeerByRole(peer);
    // Posted last, so that a listener already finds the peer in its maps.
    eventBus.post(CallEvent.PeerAdded, peer);
  }

  @action
  deletePeer(peerId: string) {
    const peer = this.getPeer(peerId);
    if (!peer) return;

    peer.reset();
    // Compared as objects: a slot is emptied only when it holds this very peer.
    if (peer === this.myPeer) this.myPeer = null;
    if (peer === this.recorderPeer) this.recorderPeer = null;
    for (const map of this.maps) map.delete(peerId);
    // The payload is the id alone, as getPeer no longer finds the peer by now.
    eventBus.post(CallEvent.PeerDeleted, peerId);
  }

  @action
  clearPeers() {
    // `all` has to be read before the maps are emptied, or nobody would be reset. Unlike
    // deletePeer, this posts no event for those who go.
    for (const peer of this.all) peer.reset();
    for (const map of this.maps) map.clear();
    this.recorderPeer = null;
    this.myPeer = null;
  }

  /** Another call of this page has lists of its own. */
  dispose() {
    this.clearPeers();
    eventBus.unregister(this);
  }

  hasPeer(peerId: string): boolean {
    return this.getPeer(peerId) !== undefined;
  }

  getPeer(peerId: string): Peer | undefined {
    return this.recorderPeer?.peerId === peerId ? this.recorderPeer : this.peersMap.get(peerId);
  }

  @action
  classifyPeerByRole(peer: Peer) {
    // The role is read afresh on each call, so somebody who has lost a moderating role leaves the
    // map here as well.
    const { roleInRoom } = peer.appData;
    keepIf(this.moderatorPeersMap, peer, isRoomModeratorRole(roleInRoom));
    keepIf(this.administratorPeersMap, peer, isAdminParticipant({ roomRole: roleInRoom }));
  }

  @action
  @subscribe(CallEvent.PeerRoleChanged)
  handlePeerRoleChanged({ payload }: BusEvent<typeof CallEvent.PeerRoleChanged>) {
    const peerId = payload?.peerId;
    if (!peerId) {
      logger.warn('CallPeers: PeerRoleChangedEvent no peerId');
      return;
    }
    // The payload only names the peer. The role itself comes from its application data, which must
    // be up to date when the event is posted.
    const peer = this.getPeer(peerId);
    if (peer) this.classifyPeerByRole(peer);
    else logger.warn('CallPeers: PeerRoleChangedEvent no peer', { peerId });
  }

  /** The recorder comes last. */
  @computed({ equals: compareShallow }) get all(): Peer[] {
    // Without a recorder this is the cached `peers` array itself, so callers must not sort or
    // change it in place.
    return this.recorderPeer ? [...this.peers, this.recorderPeer] : this.peers;
  }
  /**
   * The shallow comparison keeps observers quiet when a recomputed array holds the same peers in
   * the same order.
   */
  @computed({ equals: compareShallow }) get peers(): Peer[] {
    return [...this.peersMap.values()];
  }
  @computed({ equals: compareShallow }) get moderators(): Peer[] {
    return [...this.moderatorPeersMap.values()];
  }
  @computed({ equals: compareShallow }) get administrators(): Peer[] {
    return [...this.administratorPeersMap.values()];
  }
  /** People, without their second connections that only share a screen. */
  @computed({ equals: compareShallow }) get users(): Peer[] {
    return this.sortedPeers.filter(({ appData }) => !appData.isScreensharingPeer);
  }
  @computed({ equals: compareShallow }) get notModerators(): Peer[] {
    return this.peers.filter(({ isModerator }) => !isModerator);
  }
  @computed({ equals: compareShallow }) get sortedPeers(): Peer[] {
    // toSorted makes a copy; sorting in place would reorder the cached `peers`.
    return this.peers.toSorted(compareByPeerId);
  }
  @computed({ equals: compareShallow }) get participantsWithActiveAudioWithMe(): Peer[] {
    return this.all.filter(({ hasActiveAudio }) => hasActiveAudio);
  }
  @computed({ equals: compareShallow }) get participantsWithActiveAudio(): Peer[] {
    return this.others.filter(({ hasActiveAudio }) => hasActiveAudio);
  }
  @computed({ equals: compareShallow }) get participantsWithActiveVideo(): Peer[] {
    return this.others.filter(({ hasActiveVideo }) => hasActiveVideo);
  }
  @computed({ equals: compareShallow }) get participantsWithActiveCameras(): Peer[] {
    return this.others.filter(({ hasActiveCameraTrack }) => hasActiveCameraTrack);
  }
  @computed({ equals: compareShallow }) get participantsWithActiveMics(): Peer[] {
    return this.others.filter(({ hasActiveMicTrack }) => hasActiveMicTrack);
  }
  /**
   * Paused tracks count here, unlike in the active lists: somebody whose only audio track is
   * paused is in this list but not in participantsWithActiveAudio.
   */
  @computed({ equals: compareShallow }) get participantsWithAudioTracks(): Peer[] {
    return this.others.filter(({ audioTracks }) => audioTracks.length > 0);
  }
  @computed({ equals: compareShallow }) get participantsWithVideoTracks(): Peer[] {
    return this.others.filter(({ videoTracks }) => videoTracks.length > 0);
  }

  /**
   * Leaves out the local participant but not the recorder. It is not cached itself; the computed
   * lists built on it are.
   */
  private get others(): Peer[] {
    return this.all.filter(({ isMe }) => !isMe);
  }
  private get maps() {
    return [this.peersMap, this.moderatorPeersMap, this.administratorPeersMap];
  }
}

/**
 * Setting a peer that is there already, or deleting one that is not, changes nothing, so the
 * classification can be repeated freely.
 */
function keepIf(map: Map<string, Peer>, peer: Peer, isMember: boolean) {
  if (isMember) map.set(peer.peerId, peer);
  else map.delete(peer.peerId);
}
