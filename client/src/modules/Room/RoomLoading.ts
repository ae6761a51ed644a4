import { action, observable } from 'mobx';
import type { ApiErrorDetails } from '../Api/apiErrors.ts';
import { ErrorCode } from '../Api/errorCodes.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { RoomInfo, RoomJoinData } from '../Api/records.ts';
import { removeStoredAccessLinkId } from '../AccessLinks/accessLinkStorage.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import type { RoomRole } from '#shared/roles.ts';
import { getQueryParam, hasQueryParam } from '#shared/urlQueryService.ts';
import { logger } from '../Telemetry/logger.ts';
import type { WaitingRoom } from '../WaitingRoom/WaitingRoom.ts';
import { RoomPeople } from './RoomPeople.ts';

/** Fetches the room, and says on the error page why there is none. */
export abstract class RoomLoading extends RoomPeople {
  /** A record is here and no newer one is being fetched. */
  @observable accessor isRoomInfoLoaded = false;
  /** The join data came at least once since the last reset. */
  @observable accessor isInitialRoomInfoFetched = false;
  /** An `ErrorCode`, or empty: why the room could not be loaded. */
  @observable accessor roomAuthenticationFailReason = '';
  /** Of the room's space: a move within it keeps it. */
  @observable accessor chatApplicationId: string | null = null;
  /** The largest number of people seen since the last reset. */
  @observable accessor peakParticipantsInRoom = 0;
  /** The one fetch under way, shared by everybody who asks. */
  fetchRoomJoinDataPromise: Promise<boolean> | null = null;

  abstract readonly waitingRoom: WaitingRoom;

  /** Fetches everything that a join needs. Answers whether it came. */
  async prepareToJoinCall(alias: string): Promise<boolean> {
    if (this.fetchRoomJoinDataPromise) {
      logger.warn('Room: multiple fetch room info requests', { case: 'prepareToJoinCall' });
      return this.fetchRoomJoinDataPromise;
    }
    logger.info(`Room: Getting join data for room alias ${alias}`, { case: 'prepareToJoinCall' });
    this.fetchRoomJoinDataPromise = this.fetchRoomJoinData(alias);
    return this.fetchRoomJoinDataPromise;
  }

  private async fetchRoomJoinData(alias: string): Promise<boolean> {
    const { isRoomInfoLoaded: wasLoaded, isRoomJoined: wasJoined, roomCall } = this;
    this.setIsRoomInfoLoaded(false);
    const { data, error, errorDetails } = await this.requestRoomJoinData(alias);
    this.fetchRoomJoinDataPromise = null;
    // Moved to another room meanwhile.
    if (this.roomCall !== roomCall) return false;

    if (data) {
      this.applyRoomJoinData(data);
      return true;
    }
    logger.debug('Room: Failed to get room join data', { roomAlias: alias, error });
    if (wasLoaded) this.setIsRoomInfoLoaded(true);
    // A live call goes on with what is known of its room, also when it is being joined again by now.
    if (errorDetails && !wasJoined && !this.isRoomJoined) this.handleRoomFetchError(errorDetails);
    return false;
  }

  /** Whoever has signed in since they came by a link may lead the room themselves: then it opens without the link. */
  private async requestRoomJoinData(alias: string) {
    const accessLinkId = this.accessLinkIdFor(alias);
    const answer = await pelQuintApiClient.room.getRoomJoinData(alias, accessLinkId);
    const isRemembered = accessLinkId && !hasQueryParam('accessLink');
    if (!isRemembered || !answer.errorDetails || !isDowngrade(answer.errorDetails)) return answer;

    const answerWithoutLink = await pelQuintApiClient.room.getRoomJoinData(alias);
    if (answerWithoutLink.data) {
      this.accessLinks.reset();
      removeStoredAccessLinkId({ roomId: answerWithoutLink.data.room.id, roomAlias: alias });
    }
    return answerWithoutLink;
  }

  /** No single action: the waiting room reads its ticket once it knows the room, before it decides who must wait. */
  private applyRoomJoinData({ room, planData, activeRecord, chatToken }: RoomJoinData) {
    const { paymentStore, recordStore } = this.rootStore;
    paymentStore.setCurrentPlan(planData);
    recordStore.cloudRoomRecorder.setCurrentRecord(activeRecord);
    this.setChatApplicationId(chatToken);
    this.setRoom(room);
    this.applyOwnRole();
    this.setIsRoomInfoLoaded(true);
    this.setIsInitialRoomInfoFetched();
  }

  /** For the recorder's page. */
  async getRoomByAlias(alias: string, role?: RoomRole) {
    const { data, errorDetails } = await pelQuintApiClient.room.getRoomByAlias(alias, this.accessLinkIdFor(alias));
    if (!data) {
      logger.warn('Room by alias is not loaded', { alias, error: errorDetails, case: 'getRoomByAlias' });
      this.setIsRoomInfoLoaded(false);
      if (errorDetails) this.handleRoomFetchError(errorDetails, ErrorCode.FAILED_TO_START_RECORDING);
      return;
    }
    const { parentRoomId, isChatAllowed, isRecordAllowed, isScreensharingAllowed, isAutoRecordingAllowed } = data;
    const permissions = { isChatAllowed, isRecordAllowed, isScreensharingAllowed, isAutoRecordingAllowed };
    const { type: roomType, waitingRoomAudience, roleInRoom } = data;
    const context = { parentRoomId, ...permissions, roomType, waitingRoomAudience, case: 'getRoomByAlias' };
    logger.info('Room by alias is loaded successfully', { ...context, roleInRoom });

    this.setRoom(data);
    if (role) this.setRoleInRoom(role);
    await this.rootStore.spaceStore.loadSpaceInfo(data.spaceId);
    this.applyOwnRole();
    this.setIsRoomInfoLoaded(true);
    logger.info('Finished room by alias loading', {
      ...context,
      roleInRoom: this.roleInRoom,
      roleInRoomFromParticipant: this.rootStore.participantStore.getRoomRole(),
    });
  }

  /** After its settings were changed here, or may have been changed unheard. Rejects when the request fails. */
  async reloadRoomInfo() {
    if (!this.room) {
      logger.error('Room: Failed to reload room info, no room info', { case: 'reloadRoomInfo' });
      return;
    }
    const { id } = this.room;
    const room = await this.fetchRoomInfo(this.room);
    // Moved to another room meanwhile.
    if (this.id !== id) return;
    if (room) this.setRoom(room);
    else logger.error('Room: Failed to reload room info', { case: 'reloadRoomInfo' });
  }

  /**
   * Tells the stores what the service could not: during the join, and while the line was lost. Without an answer the
   * known record stays.
   */
  async catchUpWithSettings(): Promise<void> {
    if (!this.room) return;
    const { id } = this.room;
    try {
      const room = await this.fetchRoomInfo(this.room);
      if (room && this.id === id) eventBus.post(RoomEvent.UpdateRoomSettings, { room });
    } catch (error) {
      logger.warn('Room: Failed to renew room info', { case: 'catchUpWithSettings', error });
    }
  }

  /** Asks again when the service has told of a change meanwhile: the answer may be from before it. */
  private async fetchRoomInfo(known: RoomInfo): Promise<RoomInfo | undefined> {
    const { toldChanges } = this;
    const { spaceId, id } = known;
    const accessLinkId = this.accessLinks.getAccessLinkId({ roomId: id });
    const { room } = await pelQuintApiClient.room.getRoomById(spaceId, id, accessLinkId);
    const isOutdated = this.id === id && this.toldChanges !== toldChanges;
    return isOutdated ? this.fetchRoomInfo(known) : room;
  }

  handleRoomFetchError(details: ApiErrorDetails, fallback: ErrorCode = ErrorCode.SOMETHING_WENT_WRONG) {
    const status = details.originalError.response?.status;
    this.setApiFailReason(
      isDowngrade(details) ? ErrorCode.NOT_ALLOWED_TO_DOWNGRADE_ROLE : (failReasons[status ?? 0] ?? fallback),
    );
  }

  @action setApiFailReason(reason: ErrorCode) {
    this.roomAuthenticationFailReason = reason;
    this.rootStore.uiStore.showErrorPage(reason);
  }

  @action setParticipantsInRoom(count: number) {
    this.allParticipantsCount = count;
    this.screensharingPeersCountSnapshot = this.participantPeers.filter(
      ({ appData }) => appData.isScreensharingPeer,
    ).length;
    this.raisePeak(count);
  }

  @action setChatApplicationId(id: string) {
    this.chatApplicationId = id;
  }
  @action setIsRoomInfoLoaded(isLoaded: boolean) {
    this.isRoomInfoLoaded = isLoaded;
  }
  @action setIsInitialRoomInfoFetched() {
    this.isInitialRoomInfoFetched = true;
  }
  @action raisePeak(count: number) {
    this.peakParticipantsInRoom = Math.max(this.peakParticipantsInRoom, count);
  }

  private applyOwnRole() {
    if (this.type) this.rootStore.participantStore.updateRoleInRoom(this.roleInRoom, this.type);
    this.waitingRoom.setInitialJoinApproval(this.roleInRoom);
  }

  private accessLinkIdFor(roomAlias: string) {
    return this.accessLinks.getAccessLinkId({ roomAlias }) || getQueryParam('accessLink');
  }
}

const isDowngrade = ({ status, errorSubCode }: ApiErrorDetails) =>
  status === 403 && errorSubCode === ErrorCode.NOT_ALLOWED_TO_DOWNGRADE_ROLE;

const failReasons: Record<number, ErrorCode> = {
  401: ErrorCode.AUTH_ERROR,
  403: ErrorCode.NO_PERMISSION_FOR_ROOM,
  404: ErrorCode.ROOM_NOT_FOUND_BY_ROOM_ID,
};
