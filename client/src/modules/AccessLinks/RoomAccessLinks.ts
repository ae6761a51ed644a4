import { action, observable, observableRef, runInAction } from 'mobx';
import type { AccessLink } from '../Api/families/AccessLinkApi.ts';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { RoomRole } from '#shared/roles.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { getQueryParam, hasQueryParam } from '#shared/urlQueryService.ts';
import { logger } from '../Telemetry/logger.ts';
import { AccessLinks } from './AccessLinks.ts';
import {
  getStoredAccessLinkIdByAlias,
  getStoredAccessLinkIdByRoomId,
  isStoredRoleTaken,
  removeStoredAccessLinkId,
  storeAccessLinkId,
} from './accessLinkStorage.ts';
import { showRoomRoleToast } from './showRoomRoleToast.ts';

/** The access links of the current room, and the one with which this person entered it: it gives them a name and a role. */
export class RoomAccessLinks extends AccessLinks {
  /** Undefined until it was looked for, null when there is none. */
  @observableRef accessor roomAccessLink: AccessLink | null | undefined = undefined;
  /** The role before the link gave another. */
  @observable accessor originalRole: RoomRole | null = null;
  @observable accessor tempRole: RoomRole | null = null;
  @observable accessor activated = false;
  /** The link may be known already, but the person does not have its name and role yet. */
  @observable accessor isBeingApplied = false;

  constructor(readonly room: RoomStore) {
    super();
    eventBus.register(this);
  }

  get accessLinkId() {
    return this.getAccessLinkId();
  }
  /** An empty one counts too. */
  get isUrlContainsRoomAccessLinkParam() {
    return hasQueryParam('accessLink');
  }

  /** Of the current room, unless told otherwise. */
  getAccessLinkId(room: { roomId?: string | null; roomAlias?: string | null } = {}): string | null {
    const { roomId = this.room.id, roomAlias = this.room.roomAlias } = room;
    return (
      getQueryParam('accessLink') ||
      this.roomAccessLink?.id ||
      getStoredAccessLinkIdByRoomId(roomId) ||
      getStoredAccessLinkIdByAlias(roomAlias)
    );
  }

  @lock()
  async fetchRoomAccessLink(linkId: string | null): Promise<void> {
    const link = linkId ? await this.getAccessLink(linkId) : null;
    runInAction(() => (this.roomAccessLink = link));
  }

  /** Answers whether the person has the link's role now. */
  @lock()
  async activateRoomAccessLink(): Promise<boolean> {
    if (this.roomAccessLink && !this.isUrlContainsRoomAccessLinkParam) return true;
    const { room } = this.room;
    if (!room) return false;
    runInAction(() => {
      this.roomInfo = room;
      this.originalRole = room.roleInRoom;
      // Both are only ever given. After a reload the service tells the role, and not that it can be taken back.
      if (room.roleInRoom === RoomRole.CoModerator || room.roleInRoom === RoomRole.Speaker) {
        this.tempRole = room.roleInRoom;
      }
    });

    const isRoleTaken = !this.isUrlContainsRoomAccessLinkParam && isStoredRoleTaken(room.id);
    await this.fetchRoomAccessLink(isRoleTaken ? null : this.getAccessLinkId());
    const link = this.roomAccessLink;
    const { name: linkName = '-', role: linkRole = '-', type: linkType = '-' } = link ?? {};
    logger.info('Fetched room access link data from API', { linkName, linkRole, linkType });
    if (!link) {
      if (this.isUrlContainsRoomAccessLinkParam) await this.refuseOwnTemporaryRole();
      return false;
    }

    const { error } = await this.callApi(
      (ids) => pelQuintApiClient.accessLink.activateAccessLink({ ...ids, linkId: link.id }),
      'usersRoles.failedToActivate',
      'activateRoomAccessLink',
    );
    runInAction(() => (this.activated = error === undefined));
    if (this.activated) this.saveStorageData(link.id);
    return this.activated;
  }

  async refuseOwnTemporaryRole(): Promise<void> {
    const { id: roomId, spaceId } = this.room;
    if (roomId && spaceId) await pelQuintApiClient.accessLink.refuseOwnTemporaryRole({ spaceId, roomId });
  }

  /** For a reload of the page, which has lost the address's parameter. */
  saveStorageData(accessLinkId: string | null, isRoleTaken = false) {
    storeAccessLinkId({ roomId: this.room.id, roomAlias: this.room.roomAlias, accessLinkId, isRoleTaken });
  }
  clearStorageData() {
    removeStoredAccessLinkId({ roomId: this.room.id, roomAlias: this.room.roomAlias });
  }

  /** The link that the person came with; `undefined` while it is unknown or the service may still refuse it. */
  get settledLink() {
    return this.isBeingApplied ? undefined : this.roomAccessLink;
  }

  @action setIsBeingApplied(value: boolean) {
    this.isBeingApplied = value;
  }

  /** It outlives `reset`: people keep it on their way into a breakout room and back. */
  @action setTempRole(role: RoomRole | null) {
    this.tempRole = role;
  }

  @action override reset() {
    super.reset();
    this.clearStorageData();
    this.roomAccessLink = undefined;
    this.originalRole = null;
    this.activated = false;
  }
  override dispose() {
    super.dispose();
    eventBus.unregister(this);
  }

  /** A moderator gives this participant a role for the call: it is taken by a link. */
  @subscribe(RoomEvent.ParticipantTemporaryRoleAssignmentIntent)
  handleParticipantTemporaryRoleAssignmentIntent({
    payload,
  }: BusEvent<typeof RoomEvent.ParticipantTemporaryRoleAssignmentIntent>) {
    const { room } = this.room;
    if (!room || room.id !== payload.roomId) return;
    void pelQuintApiClient.accessLink.activateAccessLink({
      spaceId: room.spaceId,
      roomId: room.id,
      linkId: payload.accessLinkId,
      participantId: this.room.rootStore.participantStore.id,
    });
  }

  @subscribe(RoomEvent.UpdateTemporaryRoleForParticipant)
  handleUpdateTemporaryRoleForParticipant({ payload }: BusEvent<typeof RoomEvent.UpdateTemporaryRoleForParticipant>) {
    const { role, originalRoomRole, participantId: eventParticipantId } = payload;
    const { id: roomParticipantId } = this.room.rootStore.participantStore;
    const context = { role, originalRoomRole, roomParticipantId, eventParticipantId };
    logger.info('Access link: role changed', context);
    if (eventParticipantId !== roomParticipantId) return;

    if (role) {
      this.setTempRole(role);
      showRoomRoleToast(role, false);
      return;
    }
    this.saveStorageData(this.getAccessLinkId(), true);
    if (this.tempRole) {
      showRoomRoleToast(this.tempRole, true);
      // Or the next join would still tell the others of it.
      this.setTempRole(null);
    }
  }
}
