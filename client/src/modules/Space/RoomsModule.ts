import { action, computed, observable, observableRef, runInAction } from 'mobx';
import { getErrorText } from '../Api/apiErrors.ts';
import type { RoomApi, RoomsCounters, RoomsListQuery } from '../Api/families/RoomApi.ts';
import type { SpaceApi } from '../Api/families/SpaceApi.ts';
import { lock } from '../Api/lock.ts';
import { isEmptyObject } from '#shared/records.ts';
import type { RoomInfo, RoomSettings } from '../Api/records.ts';
import type { TrackLabel } from '#shared/media.ts';
import { Poller } from '#shared/Poller.ts';
import type { RoomType } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';
import { type JoinSettings, RoomsListStore } from './RoomsListStore.ts';

/** The rooms of one space for those who administer it: listed, made, changed and deleted, with who is in them now. */
export class RoomsModule {
  readonly store = new RoomsListStore();
  readonly pageLimit = 20;

  /** Of the last operation that failed, until another one begins. */
  @observable accessor error: RoomErrorText | null = null;
  @observable accessor errorCode: RoomErrorCode | null = null;
  /** A room is being made, changed or deleted. Reading the list and its counts keeps nobody from that. */
  @observable accessor isBusy = false;
  @observable accessor isLoading = false;
  @observable accessor isRoomsFetched = false;
  /** The first page did not come, and nobody has asked for it again. */
  @observable accessor isRoomsFetchFailed = false;
  @observable accessor isRoomToEditFetching = false;
  /** Of the rooms that fit the filter. */
  @observableRef accessor roomsCounters: RoomsCounters = { total: 0, favorites: 0, webinars: 0, conferences: 0 };
  /** Of the whole space. */
  @observableRef accessor totalRoomsCounters: RoomsCounters = { ...this.roomsCounters };

  readonly totalUsersByRoomPoller = new Poller<UsersByRoom>({
    fetchCallback: () => this.fetchUsersByRoom(),
    intervalInMs: 10_000,
  });
  /** Where the list goes on. */
  private lastFetchRoomsParams: RoomsListQuery = {};
  private firstPagesAsked = 0;
  private mouseMovedAt = -Infinity;

  constructor(readonly params: RoomsModuleParams) {}

  @computed get totalUsersByRoom(): ReadonlyMap<string, number> {
    const { data, error } = this.totalUsersByRoomPoller;
    return new Map(error ? [] : Object.entries(data?.totalByRooms ?? {}));
  }

  /** Rooms with people in them come first, the fullest at the top. */
  @computed get roomsSortedByUsers(): readonly RoomInfo[] {
    const count = ({ id }: RoomInfo) => this.totalUsersByRoom.get(id) ?? 0;
    return this.store.rooms.toSorted((a, b) => count(b) - count(a));
  }

  /** The first page of the filter, or without one of the last filter again. */
  @lock('isLoading')
  async fetchRooms(filter?: RoomsListQuery): Promise<void> {
    this.resetError();
    const query = { limit: this.pageLimit, ...(filter ?? { ...this.lastFetchRoomsParams, offset: 0 }) };
    const { rooms } = this.store;
    const isMore = Boolean(query.offset);
    if (!isMore) {
      this.firstPagesAsked += 1;
      runInAction(() => (this.isRoomsFetchFailed = false));
    }
    const { firstPagesAsked } = this;

    const { data, error } = await this.params.roomApi.getRooms(this.params.spaceId, query);
    // People type on while the service looks: the list must end as the last filter wants it.
    if (firstPagesAsked !== this.firstPagesAsked || (isMore && rooms !== this.store.rooms)) return;
    if (!data) {
      this.handleError(error ?? 'No data', 'admin.rooms.loadFail', RoomErrorCode.LoadRooms);
      if (!isMore) runInAction(() => (this.isRoomsFetchFailed = true));
      return;
    }

    const { items, ...counters } = data;
    runInAction(() => {
      if (isMore) this.store.appendRooms(items);
      else {
        this.store.setRooms(items);
        this.setRoomsCounters(counters);
        if (!query.name && !query.type && !query.isFavorite) this.setTotalRoomsCounters(counters);
      }
      this.store.setLastPage(items);
      this.isRoomsFetched = true;
    });
    this.lastFetchRoomsParams = { ...query, offset: (query.offset ?? 0) + items.length };
  }

  async fetchRoomsMore(): Promise<void> {
    if (this.store.lastPage.length >= this.pageLimit) await this.fetchRooms(this.lastFetchRoomsParams);
  }

  async fetchTotalRooms(): Promise<void> {
    const { data } = await this.params.roomApi.getTotalRoomsCount(this.params.spaceId);
    if (data) this.setTotalRoomsCounters(data);
  }

  /** The room as it is now, opened for its settings. */
  @lock('isRoomToEditFetching')
  async fetchRoomToEdit(roomId: string): Promise<RoomInfo | undefined> {
    this.resetError();
    const { roomToEdit } = this.store;
    const { room, error } = await this.findRoom(roomId);
    // Meanwhile the person may have closed the settings, and opened those of another room.
    if (roomToEdit !== this.store.roomToEdit) return room;
    if (room) this.store.setRoomToEdit(room);
    else this.handleError(error, 'admin.rooms.roomToEditFetchError', RoomErrorCode.FetchRoomToEdit);
    return room;
  }

  /** Rejects when there is no such room. */
  @lock()
  async fetchRoomById(roomId: string): Promise<RoomInfo> {
    const { room } = await this.findRoom(roomId);
    if (room) return room;
    this.handleError('Room is not found', 'admin.rooms.loadByIdFail', RoomErrorCode.LoadRoomById);
    throw new Error('Room is not found');
  }

  /** `error` tells whether all went well. The room may be made without what people are asked for before they join. */
  @lock()
  async createRoom({ joinSettings, ...settings }: NewRoomSettings): Promise<RoomInfo | undefined> {
    const { spaceId, roomApi, metrics } = this.params;
    const { data: room, error } = await roomApi.createRoom({ spaceId, ...settings });
    if (room) metrics.marketing.trackRoomCreation(room.alias);
    this.resetError();
    if (error !== undefined) this.handleError(error, 'admin.rooms.saveFail', RoomErrorCode.CreateRoom);
    else if (joinSettings && room) await this.updateJoinSettings(room.id, joinSettings);
    return room;
  }

  /** Takes what is to change. What people are asked for before they join is a request of its own. */
  @lock()
  async updateRoom(roomId: string, changes: RoomChanges): Promise<void> {
    if (isEmptyObject(changes)) return;
    const { joinSettings, ...settings } = changes;
    this.resetError();

    if (!isEmptyObject(settings)) {
      const { spaceId, roomApi } = this.params;
      const { error } = await roomApi.updateRoom({ id: roomId, spaceId, ...settings });
      if (error !== undefined) {
        this.handleError(error, 'admin.rooms.saveFail', RoomErrorCode.UpdateRoom);
        return;
      }
    }
    if (joinSettings && !isEmptyObject(joinSettings)) await this.updateJoinSettings(roomId, joinSettings);
  }

  /** The list stays as it is: load it again. */
  @lock()
  async deleteRoom(roomId: string): Promise<{ error?: string }> {
    this.resetError();
    const { error } = await this.params.roomApi.deleteRoom(this.params.spaceId, roomId);
    if (error !== undefined) {
      const isInUse = error === 'Not allowed to delete room with active call';
      const text = isInUse ? 'errors.cantDeleteActiveCallRoom' : 'admin.rooms.deleteFail';
      this.handleError(error, text, RoomErrorCode.DeleteRoom);
    }
    return { error };
  }

  async updateJoinSettings(roomId: string, { fields }: JoinSettings): Promise<void> {
    this.resetError();
    const { spaceId, roomApi } = this.params;
    const { error } = await roomApi.updateJoinFields({ spaceId, roomId, fields });
    if (error === undefined) return;
    this.handleError(error, 'admin.rooms.saveJoinSettingsFail', RoomErrorCode.UpdateJoinSettings);
  }

  restrictDevicesAtRoom(roomId: string, labels: TrackLabel[]) {
    return this.params.roomApi.restrictDevicesAtRoom({ spaceId: this.params.spaceId, roomId, labels });
  }

  revokeAllRoles(roomId: string) {
    return this.params.roomApi.revokeAllTemporaryRoles({ spaceId: this.params.spaceId, roomId });
  }

  startPollUsersCountInRooms() {
    void this.totalUsersByRoomPoller.start({ doPollAtStart: true });
  }

  /** Over the list. */
  noteMouseMove() {
    this.mouseMovedAt = performance.now();
  }

  dispose() {
    this.totalUsersByRoomPoller.stop();
  }

  @action setRoomsCounters(counters: RoomsCounters) {
    this.roomsCounters = counters;
  }
  @action setTotalRoomsCounters(counters: RoomsCounters) {
    this.totalRoomsCounters = counters;
  }
  @action resetError() {
    this.error = null;
    this.errorCode = null;
  }

  @action handleError(error: string, text: RoomErrorText, errorCase: RoomErrorCode) {
    this.error = text;
    this.errorCode = errorCase;
    logger.error(`Rooms: ${error}`, { case: errorCase, roomToEditId: this.store.roomToEdit?.id });
  }

  private async findRoom(roomId: string): Promise<{ room?: RoomInfo; error: string }> {
    try {
      return { ...(await this.params.roomApi.getRoomById(this.params.spaceId, roomId)), error: '' };
    } catch (error) {
      return { error: getErrorText(error) };
    }
  }

  /** Nobody looks at a hidden page: it keeps what it shows. */
  private async fetchUsersByRoom(): Promise<{ data?: UsersByRoom; error?: string }> {
    const shown = this.totalUsersByRoomPoller.data ?? undefined;
    if (document.visibilityState === 'hidden') return { data: shown };
    const answer = await this.params.spaceApi.getStats(this.params.spaceId);
    // Under a hand that is about to press, another room would take the place of the one that is meant.
    return shown && performance.now() - this.mouseMovedAt < HAND_MS ? { data: shown } : answer;
  }
}

/** So long after its last move a hand may press. */
const HAND_MS = 1000;

/** Which operation failed, for the log. */
export const RoomErrorCode = {
  FetchRoomToEdit: 'fetch_room_to_edit_failed',
  UpdateRoom: 'update_room_failed',
  CreateRoom: 'create_room_failed',
  DeleteRoom: 'delete_room_failed',
  LoadRoomById: 'load_room_by_id_failed',
  LoadRooms: 'load_rooms_failed',
  UpdateJoinSettings: 'update_join_settings_failed',
} as const;
export type RoomErrorCode = (typeof RoomErrorCode)[keyof typeof RoomErrorCode];

type RoomErrorText =
  | `admin.rooms.${'roomToEditFetchError' | 'saveFail' | 'deleteFail' | 'loadByIdFail' | 'loadFail' | 'saveJoinSettingsFail'}`
  | 'errors.cantDeleteActiveCallRoom';

interface UsersByRoom {
  totalByRooms: Record<string, number>;
}

interface RoomsModuleParams {
  spaceId: string;
  metrics: Metrics;
  spaceApi: SpaceApi;
  roomApi: RoomApi;
}

export type RoomChanges = Partial<RoomSettings> & { joinSettings?: JoinSettings };
export type NewRoomSettings = RoomChanges & { name: string; type: RoomType };
