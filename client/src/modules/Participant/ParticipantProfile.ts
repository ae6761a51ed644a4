/*
 * Holds the local participant's identity, room permissions, page flags and picture orientation as
 * observable state for a concrete participant class to extend. A role becomes a RolePermissions
 * object, from which the getters for moderating, speaking and hosting are derived. Names and
 * orientation change locally first and are then sent through the peer, which exists only during a
 * call, so outside one the sending is skipped. The orientation is also kept in local storage and
 * read back by the constructor.
 */
import { action, observable, observableRef } from 'mobx';
import type { MyPeer } from '../Peers/MyPeer.ts';
import { RolePermissions } from '../Roles/RolePermissions.ts';
import { isSpaceAdminRole, type RoomRole, type SpaceRole } from '#shared/roles.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { addDiagnostics } from '#shared/diagnostics.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { getClientUniqueId } from '#shared/identifiers.ts';
import type { VideoTransform } from '#shared/page.ts';
import type { RoomType } from '#shared/rooms.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { logger } from '../Telemetry/logger.ts';
import { ParticipantIdentity } from '../User/ParticipantIdentity.ts';

/** Who the local participant is, what the room allows, and how the page and the own picture are arranged. */
export abstract class ParticipantProfile {
  /** The participant id of the latest join. */
  id: string | undefined;
  /**
   * The reference is observed, so setParticipantInfo swaps the whole identity and name follows it.
   */
  @observableRef accessor participantInfo: ParticipantIdentity;
  readonly clientUniqueId = getClientUniqueId();
  readonly isMobile = isMobileDevice;

  // The page's address can leave parts of the screen out.
  @observable accessor isDrone = false;
  @observable accessor isNoChat = false;
  @observable accessor isNoClose = false;
  @observable accessor isNoApp = false;

  /** In degrees. */
  @observable accessor videoIncline = 0;
  /**
   * Mirrored by default; a stored boolean overrides this in initVideoTransform.
   */
  @observable accessor isVideoFlipH = true;
  @observable accessor isVideoFlipV = false;

  /**
   * Comes from the role in the space, unlike canModerateRoom, which comes from the role in the
   * room.
   */
  @observable accessor canModerateSpace = false;
  /** The page is the cloud recorder's. */
  @observable accessor isRecorder = false;
  /**
   * Null until setRoleInRoom is first called; until then the getters that depend on it answer
   * false.
   */
  @observableRef accessor roomPermissions: RolePermissions | null = null;

  constructor(readonly rootStore: RootStore) {
    this.participantInfo = new ParticipantIdentity(rootStore);
    // Field initialisers have run by now, so stored values replace the defaults and not the other
    // way round.
    this.initVideoTransform();
  }

  /** The own peer; null outside a call. The room store is younger than this one. */
  get peer(): MyPeer | null {
    return this.rootStore.roomStore?.myPeer ?? null;
  }
  get name() {
    return this.participantInfo.username;
  }
  get isSpeaker() {
    return this.roomPermissions?.isSpeaker ?? false;
  }
  get canModerateRoom() {
    return this.roomPermissions?.canModerateRoom ?? false;
  }
  get isWebinarHost() {
    // Reads roomStore without a guard, unlike peer, so it must not be asked before the room store
    // has been created.
    return this.rootStore.roomStore.isWebinar && (this.canModerateRoom || this.isSpeaker);
  }
  get isWebinarGuest() {
    // Plain negation: in a room where isWebinar is false, isWebinarHost is false and this is true.
    return !this.isWebinarHost;
  }
  get canUseRecordBroadcasting() {
    // Takes both the right in the room and being an admin of the space. Boolean turns the
    // undefined of missing permissions into false.
    return Boolean(this.roomPermissions?.canUseRecordBroadcasting && this.rootStore.spaceStore.isSpaceAdmin);
  }
  get transformParams(): Required<VideoTransform> {
    return { videoIncline: this.videoIncline, videoFlipH: this.isVideoFlipH, videoFlipV: this.isVideoFlipV };
  }

  setId(id: string) {
    this.id = id;
    addDiagnostics({ participantId: id });
  }
  @action setParticipantInfo(identity: ParticipantIdentity) {
    this.participantInfo = identity;
  }

  async updateUsername(name: string, isSaved = true) {
    // The local name changes before the peer is told, so it stays changed even if setName fails.
    this.participantInfo.setUsername(name, isSaved);
    await this.peer?.setName(name);
  }

  /** The space remembers the name too. */
  async renameSelf(name: string) {
    // Must come first, because persistName reads the name back from participantInfo. If the peer
    // rejects the name, the space is not told either.
    await this.updateUsername(name);
    await this.persistName();
  }

  async persistName() {
    const { id: participantId, name } = this;
    const { spaceId } = this.rootStore.roomStore;
    // Without a space, a participant id or a non-empty name there is nothing to update, and the
    // call ends quietly.
    if (!spaceId || !participantId || !name) return;
    try {
      await this.rootStore.pelQuintApiClient.participant.update({ spaceId, participantId, name });
    } catch (error) {
      // Logged and not rethrown, so a rename that worked in the call does not fail because the
      // space could not store it.
      logger.error('RoomCall: failed to persist renamed name', { error, case: 'persistName', participantId });
    }
  }

  /** The chat knows a guest by a profile of its own; that of an account follows the account. */
  renameInChat(username: string) {
    const { authStore, pelQuintApiClient, roomStore, spaceStore } = this.rootStore;
    const { chatToken } = spaceStore;
    const userId = roomStore.chat.externalUserId;
    // Signed-in users are left out, and a guest needs both a chat token and an id in the chat.
    if (authStore.isUser || !chatToken || !userId) return;
    void pelQuintApiClient.user.updateChatUserProfile({ chatToken, username, userId });
  }

  async updateImage(url: string | null) {
    await this.peer?.setImage(url);
  }

  @action setRoleInRoom(role: RoomRole, roomType: RoomType) {
    // A new object for each role, so everything derived from roomPermissions is worked out again.
    this.roomPermissions = new RolePermissions(role, roomType);
  }
  updateRoleInRoom(role: RoomRole, roomType: RoomType) {
    this.setRoleInRoom(role, roomType);
    // Read after setRoleInRoom, so the log shows the right that comes with the new role.
    const { canModerateRoom } = this;
    logger.info('Updated role in room for participant', { roomType, canModerateRoom, roleInRoom: role });
  }
  getRoomRole(): RoomRole | undefined {
    return this.roomPermissions?.role;
  }
  @action setCanModerateSpace(role: SpaceRole | null | undefined) {
    this.canModerateSpace = isSpaceAdminRole(role);
  }

  @action setIsDrone(value: boolean) {
    this.isDrone = value;
  }
  @action setIsNoChat(value: boolean) {
    this.isNoChat = value;
  }
  @action setIsNoClose(value: boolean) {
    this.isNoClose = value;
  }
  @action setIsNoApp(value: boolean) {
    this.isNoApp = value;
  }

  /** The recorder shows everybody as they are. */
  @action setIsRecorder(value: boolean) {
    this.isRecorder = value;
    // Turning the flag off restores nothing: the orientation stays at the values set below. Those
    // setters write to local storage as well.
    if (!value) return;
    this.setVideoIncline(0);
    this.setVideoFlipH(false);
    this.setVideoFlipV(false);
    // Sent directly, since updateCameraSlotTransformParams sends nothing once isRecorder is true.
    void this.peer?.setTransformParams(this.transformParams);
  }

  @action setVideoIncline(degrees: number) {
    // A full turn either way is stored as 0: 360 and -360 become 0, while 270 and -90 stay as they
    // are.
    this.videoIncline = Math.abs(degrees) === 360 ? 0 : degrees;
    setLocalStorageItem('incline', this.videoIncline);
  }
  @action setVideoFlipH(value: boolean) {
    this.isVideoFlipH = value;
    setLocalStorageItem('fliph', value);
  }
  @action setVideoFlipV(value: boolean) {
    this.isVideoFlipV = value;
    setLocalStorageItem('flipv', value);
  }
  /** Tells the others how to turn the own picture. */
  async updateCameraSlotTransformParams() {
    // A recorder's orientation was already sent by setIsRecorder, so later changes are not passed
    // on.
    if (!this.isRecorder) await this.peer?.setTransformParams(this.transformParams);
  }

  private initVideoTransform() {
    const [incline, flipH, flipV] = ['incline', 'fliph', 'flipv'].map((key) => getLocalStorageItem(key));
    // A missing value or one of another type is ignored, which keeps the defaults of 0, true and
    // false. Going through the setter also turns a stored 360 into 0.
    if (typeof incline === 'number') this.setVideoIncline(incline);
    if (typeof flipH === 'boolean') this.setVideoFlipH(flipH);
    if (typeof flipV === 'boolean') this.setVideoFlipV(flipV);
  }
}
