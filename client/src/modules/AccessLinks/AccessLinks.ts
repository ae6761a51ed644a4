/*
 * Loads, creates, changes and deletes access links for one chosen room and holds the state its
 * dialog shows. The requests go through `callApi`, which adds the room's ids, so `openDialog` or
 * `setRoomInfo` has to come first. Creating, changing and deleting leave `accessLinks` as it is; a
 * new list takes another `fetchAccessLinks`.
 */
import { action, observable, observableRef, runInAction } from 'mobx';
import type { ApiErrorDetails } from '../Api/apiErrors.ts';
import type { ApiFailure, ApiResult } from '../Api/catchApiErrors.ts';
import type { AccessLink } from '../Api/families/AccessLinkApi.ts';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { RoomInfo } from '../Api/records.ts';
import type { RoomRole } from '#shared/roles.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { logger } from '../Telemetry/logger.ts';
import { AccessLinkType } from './AccessLinkType.ts';

/** The access links of one room, as the invites dialog lists them. */
export class AccessLinks {
  @observable accessor isBusy = false;
  /** Of the last request that failed. */
  @observableRef accessor error: AccessLinksError | null = null;
  /**
   * Null until a search has succeeded, which differs from an empty list: that one means nothing
   * was found.
   */
  @observableRef accessor accessLinks: readonly AccessLink[] | null = null;
  @observable accessor nameFilter: string | null = null;
  @observable accessor isDialogOpen = false;
  /** The room whose links these are. */
  @observableRef accessor roomInfo: RoomInfo | null = null;
  /** Stands for the last request for the list: the answer to an earlier one comes too late. */
  private awaitedList: object | null = null;

  get all() {
    return this.accessLinks;
  }

  /**
   * Null and an empty name both become `undefined`, a request without a filter. A name passed in
   * is not kept as `nameFilter`. When the request is refused, the old list stays.
   */
  @lock()
  async fetchAccessLinks(name = this.nameFilter): Promise<void> {
    // A fresh object is equal only to itself: if 'anna' is asked for after 'an', the answer to
    // 'an' finds another object here and is dropped.
    const list = (this.awaitedList = {});
    const request = (room: RoomId) => api.getAccessLinks({ ...room, name: name || undefined });
    const { data } = await this.callApi(request, 'usersRoles.failedToLoadLinks', 'fetchAccessLinks');
    if (data && this.awaitedList === list) runInAction(() => (this.accessLinks = data));
  }

  @lock()
  async getAccessLink(linkId: string): Promise<AccessLink | null> {
    const request = (room: RoomId) => api.getAccessLinkById({ ...room, linkId });
    const { data } = await this.callApi(request, 'usersRoles.failedToLoad', 'getAccessLink');
    return data ?? null;
  }

  /**
   * Resolves after a refusal too; the caller learns of it from `error`.
   */
  @lock()
  async deleteAccessLink(linkId: string): Promise<void> {
    const request = (room: RoomId) => api.deleteAccessLink({ ...room, linkId });
    await this.callApi(request, 'usersRoles.failedToDelete', 'deleteAccessLink');
  }

  /**
   * The answer is null after a refusal, with the reason in `error`. `type` comes after the spread,
   * so nothing in `link` can replace it.
   */
  @lock()
  async createCallAccessLink(link: { name: string; role: RoomRole }): Promise<AccessLink | null> {
    const request = (room: RoomId) => api.createAccessLink({ ...room, ...link, type: AccessLinkType.Permanent });
    const { data } = await this.callApi(request, 'usersRoles.failedToSave', 'createAccessLink');
    return data ?? null;
  }

  @lock()
  async updateAccessLink(change: { linkId: string; name?: string; role?: RoomRole }): Promise<AccessLink | null> {
    const request = (room: RoomId) => api.updateAccessLink({ ...room, ...change });
    const { data } = await this.callApi(request, 'usersRoles.failedToSave', 'updateAccessLink');
    return data ?? null;
  }

  /**
   * Room 'daily' and link 'abc' give `/room/daily?accessLink=abc` behind the origin;
   * `RoomAccessLinks` reads that parameter when the person enters.
   */
  async copyLinkToClipboard(linkId: string): Promise<void> {
    if (!this.roomInfo) throw new Error('Missing room to edit');
    await copyText(`${CURRENT_ORIGIN}/room/${this.roomInfo.alias}?accessLink=${linkId}`);
  }

  @action openDialog(room: RoomInfo) {
    this.roomInfo = room;
    this.isDialogOpen = true;
  }
  /** The next room to open has links of its own. */
  @action closeDialog() {
    // No request's object equals null, so an answer still under way cannot fill the list of the
    // next room.
    this.awaitedList = null;
    this.accessLinks = null;
    this.nameFilter = null;
    this.roomInfo = null;
    this.isDialogOpen = false;
  }
  /**
   * Starts no search: the next `fetchAccessLinks` without an argument uses the name.
   */
  @action setNameFilter(name: string | null) {
    this.nameFilter = name;
  }
  /**
   * Chooses the room for requests without opening the dialog.
   */
  @action setRoomInfo(room: RoomInfo) {
    this.roomInfo = room;
  }
  @action resetRoomInfo() {
    this.roomInfo = null;
  }
  /**
   * A later success does not clear the error, nor does `closeDialog`; that takes this method or
   * `reset`.
   */
  @action resetError() {
    this.error = null;
  }

  @action reset() {
    this.error = null;
    this.closeDialog();
  }
  /**
   * Calls the subclass's `reset` where there is one, so disposing of `RoomAccessLinks` also clears
   * its stored link.
   */
  dispose() {
    this.reset();
  }

  /** Rejects when no room was chosen. A refusal of the service is answered and kept as `error`, for the person to see. */
  protected async callApi<Answer extends object>(
    request: (room: RoomId) => Promise<ApiResult<Answer>>,
    errorTextKey: AccessLinksError['errorTextKey'],
    errorCase: string,
  ): Promise<ApiResult<Answer>> {
    if (!this.roomInfo) throw new Error('AccessLinks: Missing room to edit');
    // Read before the request starts, so closing the dialog meanwhile does not change which room
    // it is for.
    const { spaceId, id: roomId } = this.roomInfo;
    if (!roomId || !spaceId) {
      const error = 'AccessLinks: roomId and spaceId are required';
      logger.error(error, { case: errorCase });
      // This failure is logged but not put in `error`. The cast marks the answer's own fields as
      // absent, which lets callers destructure `data` as usual.
      return { error } as ApiFailure & { [Field in Exclude<keyof Answer, keyof ApiFailure>]?: undefined };
    }
    const answer = await request({ spaceId, roomId });
    if (answer.error !== undefined) {
      const { errorDetails } = answer;
      const { errorCode, errorSubCode, errorMessage } = errorDetails ?? {};
      logger.error('AccessLinks: Request error', { errorCase, errorCode, errorSubCode, errorMessage });
      runInAction(() => (this.error = { errorTextKey, errorCase, errorDetails: errorDetails ?? {} }));
    }
    return answer;
  }
}

export interface AccessLinksError {
  errorTextKey: `usersRoles.failedTo${'LoadLinks' | 'Load' | 'Delete' | 'Save' | 'Activate'}`;
  errorCase: string;
  /** Empty when the failure did not come from the service. */
  errorDetails: Partial<ApiErrorDetails>;
}

interface RoomId {
  spaceId: string;
  roomId: string;
}

/**
 * The methods use this constant only when called, after the whole module has been evaluated, so it
 * may stand below the class.
 */
const api = pelQuintApiClient.accessLink;
