/*
 * Mirrors one participant of the media client as MobX state. The client's events enter through
 * `handlers`, which update the application data, the publishers (what the participant offers), the
 * media tracks (what has started to arrive) and the permissions; the getters derive the rest.
 * Publishers and tracks are keyed by label, so there is one of each per label, and late events are
 * matched by producer or by object before they remove anything. The constructor attaches the
 * listeners and then takes over what is already published; reset detaches them and empties the
 * maps.
 */
import { action, compareShallow, computed, computedStruct, observable, observableRef } from 'mobx';
import type { MediaClient, MediaPeer, MediaPeerEvents, Publication, ReceivedTrack } from '#media-client/types.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { RolePermissions } from '../Roles/RolePermissions.ts';
import { isRoomAdminRole, isRoomModeratorRole, isRoomPresenterRole, RoomRole } from '#shared/roles.ts';
import { ReactionEvent } from '#shared/busEvents.ts';
import { TrackLabel } from '#shared/media.ts';
import type { RoomType } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';
import { endOwnSharing } from './endOwnSharing.ts';
import { MediaTrack } from './MediaTrack.ts';
import { RemoteControlRole, RemoteDrawingRole, type PeerAppData } from './peerAppData.ts';
import { PeerAppDataStore } from './PeerAppDataStore.ts';
import { PeerFeatures } from './PeerFeatures.ts';
import { decodeNetworkQuality } from './peerNetworkQuality.ts';
import { PeerPublisher } from './PeerPublisher.ts';
import { PeerSlots } from './PeerSlots.ts';

export interface PeerParams {
  client: MediaClient;
  sdkPeer: MediaPeer;
  /**
   * Together with the role it determines the room permissions, and it is read again whenever these
   * are rebuilt.
   */
  roomType: RoomType;
}

/** One participant of the joined call, as this client sees it. */
export class Peer {
  readonly sdkPeer: MediaPeer;
  /** When this client first saw the participant. */
  readonly loginDate = new Date();
  /**
   * The map is shallow: MobX tracks which track sits under a label, while the track has
   * observables of its own for its state.
   */
  readonly mediaTracks = observable.map<TrackLabel, MediaTrack>(undefined, { deep: false });
  readonly publishers = observable.map<TrackLabel, PeerPublisher>(undefined, { deep: false });
  readonly features: PeerFeatures;
  readonly slots: PeerSlots;
  readonly appDataStore: PeerAppDataStore;
  /**
   * What the participant may produce, by label. addPermission and removePermission do not touch
   * it; they only ask the service, whose answer replaces the whole set.
   */
  readonly mediaPermissions = observable.set<TrackLabel>();
  @observableRef accessor permissions: RolePermissions;
  @observable accessor connectionQuality: NetworkQualityLevel = NetworkQualityLevel.Good;

  constructor(readonly params: PeerParams) {
    const { client, sdkPeer } = params;
    this.sdkPeer = sdkPeer;
    // Comes before the permissions and the features, which are built from `appData` and so from
    // this store.
    this.appDataStore = new PeerAppDataStore(sdkPeer.id, client, sdkPeer.appData);
    this.permissions = this.makeRoomPermissions(this.appData);
    this.mediaPermissions.replace(sdkPeer.producePermissions);
    this.features = new PeerFeatures(this.appData.features);
    this.slots = new PeerSlots(this);

    // `handlers` stands further down but is a field, so it is initialised before this constructor
    // body runs.
    this.listenPeerEvents();
    logger.debug('Peer: Initial permissions', { permissions: this.listPermissions(', ') });
    this.loadPublishers();
  }

  get appData() {
    return this.appDataStore.data;
  }
  /** What the participant says of its own connection and device. */
  @computedStruct get networkQuality() {
    // Decoding may give a new object with the same content; the structural comparison keeps
    // observers from reacting to it.
    return decodeNetworkQuality(this.appData.nq, this.appData.outboundConnectionQuality);
  }
  get peerId() {
    return this.sdkPeer.id;
  }
  get isMe() {
    return this.sdkPeer.isMe;
  }
  /**
   * The role in the media client. The getters about moderators, speakers and the like go by
   * `appData.roleInRoom` instead.
   */
  get role() {
    return this.sdkPeer.role;
  }
  get roomId() {
    return this.appData.roomId;
  }
  get userId() {
    return this.appData.userId;
  }
  get name() {
    return this.appData.name;
  }
  get image() {
    return this.appData.image;
  }

  /**
   * The two streaming permissions stand for camera and microphone alone. Somebody who may only
   * share a screen has neither.
   */
  get hasVideoStreamingPermission() {
    return this.hasCameraPermission;
  }
  get hasAudioStreamingPermission() {
    return this.hasMicrophonePermission;
  }
  get hasCameraPermission() {
    return this.mediaPermissions.has(TrackLabel.Camera);
  }
  get hasMicrophonePermission() {
    return this.mediaPermissions.has(TrackLabel.Microphone);
  }
  get hasScreenSharingPermission() {
    return this.mediaPermissions.has(TrackLabel.ScreenVideo);
  }
  get hasScreenAudioPermission() {
    return this.mediaPermissions.has(TrackLabel.ScreenAudio);
  }

  @computed({ equals: compareShallow }) get allMediaTracks(): MediaTrack[] {
    // Ordered by track id, so the result does not depend on which label was filled first.
    return [...this.mediaTracks.values()].toSorted((a, b) => a.track.id.localeCompare(b.track.id));
  }
  @computed({ equals: compareShallow }) get allPublishers(): PeerPublisher[] {
    return [...this.publishers.values()];
  }
  @computed({ equals: compareShallow }) get activePublishers(): PeerPublisher[] {
    return this.allPublishers.filter(({ paused }) => !paused);
  }
  @computed({ equals: compareShallow }) get audioTracks(): MediaTrack[] {
    return this.allMediaTracks.filter(({ isAudio }) => isAudio);
  }
  @computed({ equals: compareShallow }) get videoTracks(): MediaTrack[] {
    // The preview is left out here, and therefore neither counts for `hasActiveVideo` nor is muted
    // when the camera permission goes.
    return this.allMediaTracks.filter(({ isVideo, label }) => isVideo && label !== TrackLabel.CameraPreview);
  }

  @computed get hasActiveVideo() {
    return this.videoTracks.some(({ paused }) => !paused);
  }
  get isVideoEnabled() {
    return this.hasActiveVideo;
  }
  @computed get hasActiveAudio() {
    return this.audioTracks.some(({ paused }) => !paused);
  }
  get isAudioEnabled() {
    return this.hasActiveAudio;
  }
  get hasActiveCameraTrack() {
    const camera = this.mediaTracks.get(TrackLabel.Camera);
    // `readyState` is a plain browser property that MobX does not track, so it is only checked at
    // the moment of reading. `paused` and `isEnded` are what wakes observers.
    return Boolean(camera && !camera.paused && !camera.isEnded && camera.track.readyState === 'live');
  }
  /** The order of all tiles hangs on it, and must not be worked out again for every microphone. */
  @computed get hasActiveCameraPublishers() {
    // Pausing a microphone recomputes `activePublishers`, but this boolean stays the same and its
    // observers are not woken.
    return this.activePublishers.some(({ label }) => label === TrackLabel.Camera);
  }
  get hasActiveMicTrack() {
    // Unlike for the camera, only the paused flag decides; a track that has ended counts until it
    // is removed.
    const microphone = this.mediaTracks.get(TrackLabel.Microphone);
    return Boolean(microphone && !microphone.paused);
  }

  get isHandRaised() {
    // Either attribute raises the hand, so lowering it takes clearing both.
    return Boolean(this.appData.isHandRaised || this.appData.handRaisedAt);
  }
  get isAdministrativeRole() {
    return isRoomAdminRole(this.appData.roleInRoom);
  }
  get isModerator() {
    return isRoomModeratorRole(this.appData.roleInRoom);
  }
  get isPrivilegedForDistribution() {
    return isRoomPresenterRole(this.appData.roleInRoom);
  }
  get isCoModerator() {
    return this.appData.roleInRoom === RoomRole.CoModerator;
  }
  get isSpeaker() {
    return this.appData.roleInRoom === RoomRole.Speaker;
  }

  get isRemoteControlled() {
    return this.appData.remoteControlRole === RemoteControlRole.Controlled;
  }
  get isRemoteController() {
    return this.appData.remoteControlRole === RemoteControlRole.Controller;
  }
  get hasRemoteControlRole() {
    return this.isRemoteControlled || this.isRemoteController;
  }
  get isRemoteHost() {
    return this.appData.remoteDrawingRole === RemoteDrawingRole.Host;
  }
  get isRemoteDrawer() {
    return this.appData.remoteDrawingRole === RemoteDrawingRole.Drawer;
  }

  /** Takes what the peer publishes already. Sound among it is subscribed with everybody's, see `AudioPlayback`. */
  loadPublishers() {
    for (const publication of this.sdkPeer.publishedMedia) {
      // A label that is known already keeps its publisher, even if the list names another producer
      // for it.
      if (!this.publishers.has(publication.label)) this.addPublisher(publication, false);
    }
    logger.debug('Peer: loadPublishers', { mediaPeerId: this.peerId, totalPublishers: this.publishers.size });
  }

  /**
   * Replaces whatever was registered under the same label. Sound is subscribed at once unless the
   * caller declines; video is only registered and waits until somebody subscribes it.
   */
  @action
  addPublisher(publication: Publication, shouldSubscribe = true): PeerPublisher {
    const { producerId, kind, label, publishedAt, paused } = publication;
    const publisher = new PeerPublisher(producerId, kind, label, publishedAt, this, paused);
    this.publishers.set(label, publisher);
    if (shouldSubscribe && kind === 'audio') void publisher.subscribe();
    return publisher;
  }

  subscribe(producerId: string, isMuted: boolean): Promise<void> {
    return this.sdkPeer.subscribe(producerId, isMuted);
  }

  unsubscribe(producerId: string): Promise<void> {
    return this.sdkPeer.unsubscribe(producerId);
  }

  /** Makes the publication anew, not subscribed; null when the peer no longer has it. */
  async syncPublisher(producerId: string): Promise<PeerPublisher | null> {
    const known = this.allPublishers.find((publisher) => publisher.producerId === producerId);
    if (known?.isSubscribed) await known.unsubscribe();
    // Another publication may have taken the label meanwhile.
    if (known && this.publishers.get(known.label) === known) this.removePublisher(known.label);

    // Looked up after the await, because the participant may have stopped publishing in the
    // meantime. If unsubscribing is rejected, the method ends before anything is replaced.
    const publication = this.sdkPeer.publishedMedia.find((published) => published.producerId === producerId);
    return publication ? this.addPublisher(publication, false) : null;
  }

  @action
  setMediaTrack(mediaTrack: MediaTrack) {
    // The replaced track is disposed first, since the map no longer leads to it once the label
    // holds the new one.
    this.mediaTracks.get(mediaTrack.label)?.dispose();
    this.mediaTracks.set(mediaTrack.label, mediaTrack);
  }

  @action
  removeMediaTrack(label: TrackLabel) {
    this.mediaTracks.get(label)?.dispose();
    this.mediaTracks.delete(label);
  }

  @action
  setConnectionQuality(level: NetworkQualityLevel) {
    this.connectionQuality = level;
  }

  /** What the peer may no longer send falls silent at once, and comes back with the permission. What it shares goes on. */
  @action
  setPermissions(labels: readonly TrackLabel[]) {
    // Read before the set is replaced, to compare with afterwards. With microphone and camera
    // before and the microphone alone after, video goes from true to false: the camera track is
    // muted and the audio tracks are left as they are.
    const { hasAudioStreamingPermission: hadAudio, hasVideoStreamingPermission: hadVideo } = this;
    this.mediaPermissions.replace(labels);
    const { hasAudioStreamingPermission: hasAudio, hasVideoStreamingPermission: hasVideo } = this;
    // Only a change acts. A list that repeats the same labels does not unmute a track that was
    // muted for another reason.
    if (hasAudio !== hadAudio) muteOrUnmute(hasAudio, this.audioTracks);
    if (hasVideo !== hadVideo) muteOrUnmute(hasVideo, this.videoTracks);
  }

  /** The service checks who asks; the change comes back as an event. */
  addPermission(label: TrackLabel): Promise<void> {
    return this.sdkPeer.addProducePermission(label);
  }

  removePermission(label: TrackLabel): Promise<void> {
    return this.sdkPeer.removeProducePermission(label);
  }

  /** The sound that belongs to a picture. */
  matchAudioTrackForVideo(videoLabel: TrackLabel): MediaTrack | null {
    // The camera has no entry in the table and falls back to the microphone. Screen video has one,
    // so without screen audio the answer is null and not the microphone.
    const labels = audioLabelsOf[videoLabel] ?? [TrackLabel.Microphone];
    const found = labels.find((label) => this.mediaTracks.has(label));
    return (found && this.mediaTracks.get(found)) ?? null;
  }

  /**
   * Accepts a missing track and answers with an empty object, so callers can log without checking
   * first.
   */
  prepareTrackLog(track?: ReceivedTrack) {
    if (!track) return {};
    return {
      trackId: track.mediaStreamTrack.id,
      trackKind: track.kind,
      trackLabel: track.label,
      trackConsumerId: track.consumer.id,
      trackProducerId: track.consumer.producerId,
      trackPeerId: this.peerId,
    };
  }

  /** Ends what the peer listens to and holds. Its last application data stays readable. */
  @action
  reset() {
    // Detached first, so that no event can refill the maps once they are emptied.
    this.removePeerEventsListeners();
    this.publishers.clear();
    // Has to come before the clearing, which forgets the tracks and would leave their layer
    // controllers undisposed.
    for (const mediaTrack of this.mediaTracks.values()) mediaTrack.dispose();
    this.mediaTracks.clear();
    this.slots.reset();
  }

  listenPeerEvents() {
    // Object.entries loses the link between a name and its payload type, hence the casts;
    // PeerEventHandlers has already checked that the pairs match.
    for (const [name, handle] of Object.entries(this.handlers)) {
      this.sdkPeer.observer.on(name as keyof MediaPeerEvents, handle as () => void);
    }
  }

  removePeerEventsListeners() {
    // `track-failed` has no handler in this class and is therefore added by name.
    // removeAllListeners takes off every listener of these events on the participant's observer,
    // not only those attached here, so other code cannot count on its own surviving a reset.
    for (const name of [...Object.keys(this.handlers), 'track-failed']) {
      this.sdkPeer.observer.removeAllListeners(name as keyof MediaPeerEvents);
    }
  }

  private readonly handlers: PeerEventHandlers = {
    'app-data-updated': action((appData) => {
      // Read before the update overwrites it. Only the step from lowered to raised posts the
      // reaction; a later update with the hand still up posts nothing.
      const wasHandRaised = this.appData.isHandRaised;
      this.appDataStore.update(appData);
      if (this.appData.isHandRaised && !wasHandRaised) {
        eventBus.post(ReactionEvent.emitRaisedHand, { userImage: this.image, userName: this.name });
      }
      // Rebuilt only for another role, so an update of the name or the picture leaves the object,
      // and whoever observes it, alone.
      if (this.permissions.role !== roleOf(this.appData)) {
        this.permissions = this.makeRoomPermissions(this.appData);
      }
    }),
    'media-published': (publication) => {
      logger.debug('Peer: media-published event', { ...publication, mediaPeerId: this.peerId });
      // Sound is subscribed right away here, unlike in loadPublishers.
      this.addPublisher(publication);
    },
    'publisher-paused': (publication) => this.updatePublisher(publication),
    'publisher-resumed': (publication) => this.updatePublisher(publication),
    'media-unpublished': (publication) => {
      logger.debug('Peer: media-unpublished event', { ...publication, mediaPeerId: this.peerId });
      // With the producer id given, a late message about an old publication cannot remove a newer
      // one under the same label.
      this.removePublisher(publication.label, publication.producerId);
    },
    'track-start': (track) => {
      logger.debug('Peer: track-start event', this.prepareTrackLog(track));
      const mediaTrack = new MediaTrack(track, this);
      this.setMediaTrack(mediaTrack);
      // The permission to speak may have come while the sound was on its way.
      if (mediaTrack.isAudio && mediaTrack.muted) void mediaTrack.unmute();
    },
    'track-end': (track) => {
      logger.debug('Peer: track-end event', this.prepareTrackLog(track));
      if (this.isMe) {
        endOwnSharing(track);
        // Before the service says so: the own tile goes at once.
        this.removePublisher(track.label, track.consumer.producerId);
      }
      // A newer track of the same label stays.
      if (this.mediaTracks.get(track.label)?.peerTrack === track) this.removeMediaTrack(track.label);
    },
    'track-paused': ({ label }) => this.mediaTracks.get(label)?.setIsPaused(true),
    'track-resumed': ({ label }) => this.mediaTracks.get(label)?.setIsPaused(false),
    'connection-quality-changed': ({ connectionQuality }) => this.setConnectionQuality(connectionQuality),
    'produce-permissions-changed': ({ labels }) => {
      this.setPermissions(labels);
      logger.debug('Peer: permissions changed', { permissions: this.listPermissions(',') });
    },
  };

  private updatePublisher(publication: Publication) {
    // A pause or resume from a producer that is not the one known under its label is taken as a
    // new publication, which brings its paused state along.
    const known = this.publishers.get(publication.label);
    if (known?.producerId === publication.producerId) known.setIsPaused(publication.paused);
    else this.addPublisher(publication);
  }

  /**
   * When the producer id is left out it defaults to the current one, so the label is removed
   * whatever it holds. An id that is given must match.
   */
  @action
  private removePublisher(label: TrackLabel, producerId = this.publishers.get(label)?.producerId) {
    if (this.publishers.get(label)?.producerId === producerId) this.publishers.delete(label);
  }

  private makeRoomPermissions(appData: PeerAppData) {
    return new RolePermissions(roleOf(appData), this.params.roomType);
  }

  private listPermissions(separator: string) {
    return [...this.mediaPermissions].join(separator) || 'none';
  }
}

/** How well the media service reaches a participant. */
export const NetworkQualityLevel = { Bad: 1, Medium: 2, Good: 3 } as const;
/**
 * Shares its name with the object above and stands for its values, so a level is 1, 2 or 3 and a
 * higher number is better.
 */
export type NetworkQualityLevel = (typeof NetworkQualityLevel)[keyof typeof NetworkQualityLevel];

/**
 * Mapped over the client's events, so an event added there without a handler in Peer fails to
 * compile. `track-failed` is the one exception.
 */
type PeerEventHandlers = {
  [Name in Exclude<keyof MediaPeerEvents, 'track-failed'>]: (payload: MediaPeerEvents[Name]) => void;
};

/**
 * Shared media is passed over, so it goes on when the camera or microphone permission is
 * withdrawn. The promises are not awaited, as mute and unmute log the failures of their requests
 * instead of rejecting.
 */
function muteOrUnmute(isPermitted: boolean, tracks: readonly MediaTrack[]) {
  for (const track of tracks) {
    if (!track.isScreenSharingRelatedTrack()) void (isPermitted ? track.unmute() : track.mute());
  }
}

/**
 * A participant without a role counts as a guest. The check in `app-data-updated` uses this too,
 * so going from no role to Guest does not rebuild the permissions.
 */
const roleOf = ({ roleInRoom }: PeerAppData) => roleInRoom ?? RoomRole.Guest;

/**
 * The order is one of preference: custom video takes custom audio when there is such a track, and
 * screen audio otherwise.
 */
const audioLabelsOf: Partial<Record<TrackLabel, TrackLabel[]>> = {
  [TrackLabel.ScreenVideo]: [TrackLabel.ScreenAudio],
  [TrackLabel.CustomVideo]: [TrackLabel.CustomAudio, TrackLabel.ScreenAudio],
};
