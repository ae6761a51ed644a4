/*
 * Sends the requests that manage a space's rooms and steer their calls: devices, breakout rooms,
 * demonstrations and the waiting room. The methods share the axios instance and remember nothing
 * between calls, so ids from one answer must be kept by the caller for the next request. Success
 * takes several forms: the whole response, an object built from its body, or undefined where a
 * returned value means failure. Errors are left to the decorators, except in `getRoomById`, which
 * rejects, and `verifyWaitingRoomTicket`, which answers false.
 */
import type { AxiosInstance } from 'axios';
import type { RoomRole } from '#shared/roles.ts';
import type { MediaKind, TrackLabel } from '#shared/media.ts';
import type { RoomType, WaitingRoomAudience } from '#shared/rooms.ts';
import type { ReactionType } from '#shared/ui.ts';
import { type ApiFailure, type ApiResponse, type ApiResult, catchApiErrors } from '../catchApiErrors.ts';
import { RequestHeader, SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';
import type { BreakoutSessionStatus, ItemsPage, RoomInfo, RoomJoinData, RoomSettings } from '../records.ts';

/** The rooms of a space and what happens in their calls. */
export class RoomApi {
  constructor(readonly api: AxiosInstance) {}

  @catchApiErrors()
  async getRoomByAlias(alias: string, accessLinkId?: string | null): Promise<ApiResponse<RoomInfo>> {
    return this.api.get(path`spaces/room-by-alias/${alias}`, { ...withAccessLink(accessLinkId), reads: 'id' });
  }

  /**
   * Hands back the page under `data` and not the axios response, so status and headers don't reach
   * the caller. The filter becomes the query as it is, without its undefined fields.
   */
  @catchApiErrors()
  async getRooms(spaceId: string, filter: RoomsListQuery = {}): Promise<ApiResult<{ data: RoomsPage }>> {
    const { data } = await this.api.get<RoomsPage>(path`spaces/${spaceId}/rooms`, {
      params: filter,
      timeout: 30_000,
      reads: 'items',
    });
    return { data };
  }

  /** Rejects when the request fails. */
  async getRoomById(spaceId: string, roomId: string, accessLinkId?: string | null): Promise<{ room: RoomInfo }> {
    const { data } = await this.api.get<RoomInfo>(path`spaces/${spaceId}/rooms/${roomId}`, {
      ...withAccessLink(accessLinkId),
      reads: 'id',
    });
    return { room: data };
  }

  @catchApiErrors()
  async createRoom(room: NewRoom): Promise<ApiResult<{ data: RoomInfo }>> {
    // The whole `room` is the body, `spaceId` included. Whatever else the caller's object holds
    // goes along, unlike in `updateRoom`, which sends listed settings.
    const { data } = await this.api.post<RoomInfo>(path`spaces/${room.spaceId}/rooms`, room, {
      timeout: 30_000,
      ...SENT_ONCE,
      reads: 'id',
    });
    return { data };
  }

  /** Changes the settings only: a whole room record may be given. */
  @catchApiErrors()
  async updateRoom(room: RoomChange): Promise<ApiResponse> {
    // A setting missing from `room` becomes undefined here and drops out of the JSON, so a partial
    // change sends no more than it was given. With `id`, `spaceId`, `name` 'A' and `isPublic`
    // false, the body is {"name":"A","isPublic":false}: false and null are kept, and the ids go
    // into the address.
    const settings = Object.fromEntries(changeableSettings.map((name) => [name, room[name]]));
    return this.api.put(path`spaces/${room.spaceId}/rooms/${room.id}`, settings, { timeout: 30_000 });
  }

  @catchApiErrors()
  async deleteRoom(spaceId: string, roomId: string): Promise<ApiResponse> {
    return this.api.delete(path`spaces/${spaceId}/rooms/${roomId}`, { timeout: 20_000 });
  }

  @catchApiErrors()
  async getTotalRoomsCount(spaceId: string): Promise<ApiResponse<RoomsCounters>> {
    return this.api.get(path`spaces/${spaceId}/rooms/count`, { reads: 'total' });
  }

  @catchApiErrors()
  async getRoomJoinData(alias: string, accessLinkId?: string | null): Promise<ApiResponse<RoomJoinData>> {
    return this.api.get(path`spaces/room-join-data/${alias}`, { ...withAccessLink(accessLinkId), reads: 'room' });
  }

  /** `peerId` is the sender's. */
  @catchApiErrors()
  async emitReaction(spaceId: string, roomId: string, type: ReactionType, peerId: string): Promise<ApiResponse> {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/reactions`, { type, peerId });
  }

  @catchApiErrors()
  async finishCallForEveryone(spaceId: string, roomId: string): Promise<ApiResponse> {
    // The ids go into the body as well as into the address.
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/finish-call`, { spaceId, roomId });
  }

  @catchApiErrors()
  async switchOffDevices(
    spaceId: string,
    roomId: string,
    auditory: unknown,
    devicesTypes: MediaKind[],
  ): Promise<ApiResult<object>> {
    // Nothing of the answer is passed on: the empty object stands for success, and `auditory` is
    // handed over unread.
    await this.api.post(path`spaces/${spaceId}/rooms/${roomId}/switch-off-devices`, { auditory, devicesTypes });
    return {};
  }

  /**
   * Undefined means success, so a caller tests the result itself and not a field of it. This one
   * names track labels and peers, whereas `switchOffDevices` takes media kinds.
   */
  @catchApiErrors()
  async turnOffDevices(
    spaceId: string,
    roomId: string,
    labels: TrackLabel[],
    peerIds: string[],
  ): Promise<ApiFailure | undefined> {
    await this.api.post(path`spaces/${spaceId}/rooms/${roomId}/turn-off-devices`, { labels, peerIds });
    return undefined;
  }

  /** `labels` are the tracks that nobody may publish any more. */
  @catchApiErrors()
  async restrictDevicesAtRoom({ spaceId, roomId, labels }: RoomId & { labels: TrackLabel[] }): Promise<ApiResponse> {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/restrict-devices`, { labels });
  }

  /**
   * `role` is a plain string, so the compiler doesn't check it against `RoomRole`.
   */
  @catchApiErrors()
  async createInvite(spaceId: string, roomId: string, role: string): Promise<ApiResponse<{ id: string }>> {
    const options = { ...SENT_ONCE, reads: 'id' };
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/invites`, { role }, options);
  }

  @catchApiErrors()
  async revokeAllTemporaryRoles({ spaceId, roomId }: RoomId): Promise<ApiResponse> {
    return this.api.delete(path`spaces/${spaceId}/rooms/${roomId}/temporary-roles`);
  }

  /**
   * By its type a successful answer may lack the `id` or give it as a number, so check it before
   * comparing it with a string id.
   */
  @catchApiErrors()
  async startDirectChat({
    spaceId,
    roomId,
    secondParticipantId,
    tabId,
  }: RoomId & { secondParticipantId: string; tabId: string }): Promise<ApiResponse<{ id?: string | number }>> {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/chat/create-direct`, { tabId, secondParticipantId });
  }

  @catchApiErrors()
  async getPreJoinParticipantList(spaceId: string, roomId: string): Promise<ApiResponse<PreJoinParticipants>> {
    // The limit is written into the address, so callers can't raise it. Because the list is cut
    // there, its length is no head count; `total` is a field of its own.
    return this.api.get(path`spaces/${spaceId}/rooms/${roomId}/pre-join-participants?limit=20`, { reads: 'items' });
  }

  /** The created rooms come in the order of their creation. */
  @catchApiErrors()
  async createBreakoutRooms({
    spaceId,
    roomId,
    ...fields
  }: RoomId & { namePrefix: string; amount: number; enumerationStartIdx: number }): Promise<
    ApiResponse<{ items: BreakoutRoom[] }>
  > {
    // `fields` is what is left once the ids are taken out: `namePrefix`, `amount` and
    // `enumerationStartIdx`. Another property added to the parameter would be sent too.
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/breakout-rooms`, fields, {
      timeout: 20_000,
      ...SENT_ONCE,
      reads: 'items',
    });
  }

  @catchApiErrors()
  async updateBreakoutRooms({
    spaceId,
    roomId,
    ...fields
  }: RoomId & { amount: number }): Promise<ApiResponse<{ items: BreakoutRoom[] }>> {
    // The same address as for creating, but with PUT and, by the parameter's type, just the
    // `amount`: prefix and numbering can't be given here.
    return this.api.put(path`spaces/${spaceId}/rooms/${roomId}/breakout-rooms`, fields, {
      timeout: 30_000,
      reads: 'items',
    });
  }

  @catchApiErrors()
  async getBreakoutRooms({ spaceId, roomId }: RoomId): Promise<ApiResponse<BreakoutRooms>> {
    return this.api.get(path`spaces/${spaceId}/rooms/${roomId}/breakout-rooms`, { reads: 'items' });
  }

  @catchApiErrors()
  async startBreakoutRooms({ spaceId, roomId, groups }: RoomId & { groups: BreakoutGroup[] }): Promise<ApiResponse> {
    // Starting and stopping share this address: POST with the groups opens the session, DELETE
    // ends it. The rooms themselves are handled one level up, at breakout-rooms.
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/breakout-rooms/session`, { groups });
  }

  @catchApiErrors()
  async stopBreakoutRooms({ spaceId, roomId }: RoomId): Promise<ApiResponse> {
    return this.api.delete(path`spaces/${spaceId}/rooms/${roomId}/breakout-rooms/session`);
  }

  @catchApiErrors()
  async updateJoinFields({ spaceId, roomId, fields }: RoomId & { fields: unknown[] }): Promise<ApiResponse> {
    return this.api.put(path`spaces/${spaceId}/rooms/${roomId}/join-settings/fields`, { fields });
  }

  /** Only whoever starts a broadcast gets the address and the key to send it to. */
  @catchApiErrors()
  async startBroadcast({
    clientUniqueId,
    ...room
  }: RoomId & { clientUniqueId: string }): Promise<
    ApiResponse<StartedDemonstration & { privateMeta: { rtmpLink: string; streamKey: string } }>
  > {
    // Of the four kinds only this one sends no `meta` and names a field to read, the `privateMeta`
    // in which the result type promises the link and the key.
    return this.startDemonstration('broadcast', room, { clientUniqueId }, 'privateMeta');
  }

  @catchApiErrors()
  async stopBroadcast(demonstration: DemonstrationToStop): Promise<ApiResponse> {
    return this.stopDemonstration('broadcast', demonstration);
  }

  /**
   * `meta` is passed on unread, so its shape is a matter between caller and service. Keep the
   * `startedDemonstrationId` of the answer, since stopping takes the id of a demonstration.
   */
  @catchApiErrors()
  async startMiro({ clientUniqueId, meta, ...room }: DemonstrationToStart): Promise<ApiResponse<StartedDemonstration>> {
    return this.startDemonstration('miro', room, { clientUniqueId, meta });
  }

  @catchApiErrors()
  async stopMiro(demonstration: DemonstrationToStop): Promise<ApiResponse> {
    return this.stopDemonstration('miro', demonstration);
  }

  @catchApiErrors()
  async startMicroboard({
    clientUniqueId,
    meta,
    ...room
  }: DemonstrationToStart): Promise<ApiResponse<StartedDemonstration>> {
    return this.startDemonstration('microboard', room, { clientUniqueId, meta });
  }

  @catchApiErrors()
  async stopMicroboard(demonstration: DemonstrationToStop): Promise<ApiResponse> {
    return this.stopDemonstration('microboard', demonstration);
  }

  @catchApiErrors()
  async startEmbeddedContent({
    clientUniqueId,
    meta,
    ...room
  }: DemonstrationToStart): Promise<ApiResponse<StartedDemonstration>> {
    return this.startDemonstration('embedded', room, { clientUniqueId, meta });
  }

  @catchApiErrors()
  async stopEmbeddedContent(demonstration: DemonstrationToStop): Promise<ApiResponse> {
    return this.stopDemonstration('embedded', demonstration);
  }

  /** The token connects the waiting person to the realtime service; asking again renews it. */
  @catchApiErrors()
  async getWaitingRoomUserJoinToken({
    spaceId,
    roomId,
    name,
    email,
  }: RoomId & { name: string; email?: string }): Promise<ApiResponse<{ token: string }>> {
    const address = path`spaces/${spaceId}/rooms/${roomId}/waitroom/join`;
    return this.api.post(address, { name, email }, { reads: 'token' });
  }

  /** Whether the ticket lets its owner in. Any failure means no. */
  async verifyWaitingRoomTicket({ spaceId, roomId, ticket }: RoomId & { ticket: string }): Promise<boolean> {
    try {
      const address = path`spaces/${spaceId}/rooms/${roomId}/waitroom/verify-ticket`;
      // The await has to stay inside the try: returning the bare promise would let a rejection
      // pass the catch and reach the caller. The test is for exactly 200, so another successful
      // status, such as 204, also gives false.
      return (await this.api.post(address, { ticket })).status === 200;
    } catch {
      return false;
    }
  }

  /** The token of a moderator's subscription to the channel of the waiting people. */
  @catchApiErrors()
  async getWaitingRoomAdminJoinToken({ spaceId, roomId }: RoomId): Promise<ApiResponse<{ token: string }>> {
    // The undefined fills the place of the body, so that the options arrive as the third argument.
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/waitroom/track-token`, undefined, { reads: 'token' });
  }

  @catchApiErrors()
  async allowEverybodyEnterRoom({ spaceId, roomId }: RoomId): Promise<ApiFailure | undefined> {
    // Without an id in the address the request concerns everybody who waits.
    // `allowParticipantEnterRoom` appends a `waitId` to the same address to let in one person;
    // declining works in the same two ways.
    await this.api.put(path`spaces/${spaceId}/rooms/${roomId}/waitroom/accept`);
    return undefined;
  }

  @catchApiErrors()
  async declineEverybodyEnterRoom({ spaceId, roomId }: RoomId): Promise<ApiFailure | undefined> {
    await this.api.put(path`spaces/${spaceId}/rooms/${roomId}/waitroom/decline`);
    return undefined;
  }

  @catchApiErrors()
  async allowParticipantEnterRoom({
    spaceId,
    roomId,
    waitId,
  }: RoomId & { waitId: string }): Promise<ApiFailure | undefined> {
    await this.api.put(path`spaces/${spaceId}/rooms/${roomId}/waitroom/accept/${waitId}`);
    return undefined;
  }

  @catchApiErrors()
  async declineParticipantEnterRoom({
    spaceId,
    roomId,
    waitId,
  }: RoomId & { waitId: string }): Promise<ApiFailure | undefined> {
    await this.api.put(path`spaces/${spaceId}/rooms/${roomId}/waitroom/decline/${waitId}`);
    return undefined;
  }

  /** Who waits, by connection. Each `user` is the waiting person's record as JSON text. */
  @catchApiErrors()
  async getWaitingRoomPresence({
    spaceId,
    roomId,
  }: RoomId): Promise<ApiResponse<{ presence: Record<string, { user: string }> }>> {
    const address = path`spaces/${spaceId}/rooms/${roomId}/waitroom/presence?list=false`;
    // The entries are keyed by connection, so somebody with two connections can appear twice.
    // `user` has to go through JSON.parse before its fields can be read.
    return this.api.get(address, { reads: 'presence' });
  }

  /**
   * Shared by the four public start methods. `body` is sent unchanged, and without `reads` the
   * option is passed as undefined, which is the case for all kinds but the broadcast.
   */
  private startDemonstration(kind: DemonstrationKind, { spaceId, roomId }: RoomId, body: object, reads?: string) {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/demonstrations/${kind}/start`, body, { reads });
  }

  /**
   * The demonstration's id goes into the address and `clientUniqueId` into the query, since this
   * DELETE carries no body; on starting, the same `clientUniqueId` travels in the body.
   */
  private stopDemonstration(
    kind: DemonstrationKind,
    { spaceId, roomId, clientUniqueId, demonstrationId }: DemonstrationToStop,
  ) {
    const address = path`spaces/${spaceId}/rooms/${roomId}/demonstrations/${kind}/stop/${demonstrationId}`;
    return this.api.delete(address, { params: { clientUniqueId } });
  }
}

/**
 * Null, undefined and an empty id all give undefined, and spreading undefined into the options
 * adds nothing, so no header is set then. The result holds a whole `headers` object: a caller that
 * spreads further `headers` after it would replace this one.
 */
function withAccessLink(accessLinkId: string | null | undefined) {
  return accessLinkId ? { headers: { [RequestHeader.AccessLink]: accessLinkId } } : undefined;
}

/**
 * The settings that `updateRoom` sends. A new room setting has to be added here too, or changes to
 * it are silently left out of the request. `satisfies` makes the compiler reject a name that
 * `RoomSettings` lacks, while `as const` keeps the exact names.
 */
const changeableSettings = [
  'name',
  'isScreensharingAllowed',
  'isChatAllowed',
  'isPublic',
  'waitingRoomAudience',
  'isAutoRecordingAllowed',
  'isMicrophonePublishingAllowed',
  'isScreenMediaPublishingAllowed',
  'isCustomMediaPublishingAllowed',
  'isCameraPublishingAllowed',
  'isAvatarsAllowed',
  'isSelfRenamingAllowed',
  'isHandRaisingAllowed',
  'isRemoteDrawingAllowed',
  'redirectUrl',
  'notificationSettings',
  'reactionSettings',
  'participantsCounterSettings',
] as const satisfies (keyof RoomSettings)[];

interface RoomId {
  spaceId: string;
  roomId: string;
}

/**
 * The two ids are required because they form the address; the settings may be given in part.
 */
export type RoomChange = Partial<RoomSettings> & { spaceId: string; id: string };

/**
 * Name and type are required on creation, and the remaining settings may be left out.
 */
export type NewRoom = Partial<RoomSettings> & {
  spaceId: string;
  name: string;
  type: RoomType;
  waitingRoomAudience?: WaitingRoomAudience;
};

export interface RoomsListQuery {
  limit?: number;
  offset?: number;
  name?: string;
  /** A field, such as "createdAt". */
  sort?: string;
  order?: 'asc' | 'desc';
  isFavorite?: boolean;
  type?: RoomType;
}

export interface RoomsCounters {
  total: number;
  favorites: number;
  webinars: number;
  conferences: number;
}

/**
 * A page of rooms with the same four counters that `getTotalRoomsCount` fetches without a list.
 */
export interface RoomsPage extends ItemsPage<RoomInfo>, RoomsCounters {}

export interface PreJoinParticipants {
  /** At most 20. */
  items: { id: string; name: string; roomRole: RoomRole; image?: string | null }[];
  /**
   * Partial: a role may be missing, so read a missing one as undefined and not as 0.
   */
  counters: Partial<Record<RoomRole, number>>;
  total: number;
}

export interface BreakoutRoom {
  id: string;
  alias: string;
  name?: string;
  /**
   * Optional, so a room without this field must not be taken for an empty one.
   */
  participants?: { id: string; name: string; clientUniqueId: string }[];
}

export interface BreakoutRooms {
  items: BreakoutRoom[];
  session: { status: BreakoutSessionStatus };
}

/**
 * One entry of the `groups` that `startBreakoutRooms` sends: a room and the ids of its
 * participants.
 */
export interface BreakoutGroup {
  roomId: string;
  participantIds: string[];
}

/**
 * These strings are part of the request address, so renaming one changes where the request goes.
 */
type DemonstrationKind = 'broadcast' | 'miro' | 'microboard' | 'embedded';

interface DemonstrationToStart extends RoomId {
  clientUniqueId: string;
  meta: object;
}

/**
 * Needs both the client's id and the demonstration's, as stopping sends them in different places.
 */
interface DemonstrationToStop extends RoomId {
  clientUniqueId: string;
  demonstrationId: string;
}

export interface StartedDemonstration {
  startedDemonstrationId: string;
}
