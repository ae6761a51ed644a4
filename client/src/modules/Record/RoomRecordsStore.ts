import { action, observable, observableRef } from 'mobx';
import { type ApiResult, catchApiErrors } from '../Api/catchApiErrors.ts';
import type { RecordApi, RecordsQuery as RoomRecordsQuery } from '../Api/families/RecordApi.ts';
import type { RoomApi } from '../Api/families/RoomApi.ts';
import { lock } from '../Api/lock.ts';
import type { CloudRecord, ItemsPage, RecordPublicationStatus, RoomInfo } from '../Api/records.ts';
import { saveFile } from '#shared/page.ts';
import { logger } from '../Telemetry/logger.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';
import { readSegments, toSubtitles, unpackSegments } from './transcript.ts';

/** The records of one room at a time, and what can be done with each, beside what all records of the space take. */
export class RoomRecordsStore {
  @observable accessor spaceId: string | undefined;
  /** All pages that were loaded for the present query. */
  @observableRef accessor records: CloudRecordsPage | undefined;
  /** The ids of the records whose video is being asked for. */
  @observableRef accessor downloads: readonly string[] = [];
  @observable accessor isLoadingRooms = false;
  @observable accessor isLoadingRecords = false;
  /** Something is being downloaded, be it the video itself. */
  @observable accessor isLoadingRecordTranscription = false;
  @observableRef accessor room: RoomInfo | null = null;
  /** The key of the text that tells what failed last. */
  @observable accessor error: string | null = null;
  @observable accessor isAllRecordsFetched = false;
  /** In bytes. */
  @observable accessor recordsSizeInSpace = 0;
  @observable accessor isRecordsSizeInSpaceFetched = false;
  @observable accessor isRecordsSizeInSpaceFetching = false;

  /** What the present list was asked with. */
  lastQuery: RecordsQuery = {};
  private wantedAlias = '';
  private listsAsked = 0;

  constructor(
    readonly roomApi: Pick<RoomApi, 'getRoomByAlias'>,
    readonly recordApi: RecordApi,
    readonly metrics: Metrics,
  ) {}

  @lock('isLoadingRooms')
  async fetchRoomByAlias(alias: string) {
    this.wantedAlias = alias;
    if (alias === this.room?.alias) return;
    const { data } = await this.roomApi.getRoomByAlias(alias);
    // Another room was chosen meanwhile, or this one twice.
    if (alias !== this.wantedAlias || alias === this.room?.alias) return;
    if (data) this.setRoom(data);
    else this.handleError('statistics.notifications.errorLoadingRoomInfo');
  }

  /** Null when there is no room or no answer. */
  @lock('isLoadingRecords')
  async fetchRoomRecords(query: RecordsQuery): Promise<CloudRecordsPage | null> {
    const { room } = this;
    if (!room) return null;
    const { data } = await this.recordApi.getRecords({
      limit: PAGE_SIZE,
      ...query,
      spaceId: room.spaceId,
      roomId: room.id,
    });
    // Another room was chosen meanwhile: its list must not show the records of this one.
    if (!data || this.room?.id !== room.id) return null;
    return { total: data.total, items: data.items.map(withDates) };
  }

  /**
   * Begins a new list, or without a query the present one again. Of several queries only the last one shows its records,
   * however late the others are answered.
   */
  async fetchRecords(query = this.lastQuery) {
    this.lastQuery = query;
    this.listsAsked += 1;
    const { listsAsked, records } = this;
    const page = await this.fetchRoomRecords(query);
    if (!page || listsAsked !== this.listsAsked) return;
    // One may have been renamed meanwhile: the answer still has its old name.
    if (records === this.records) this.setRecords(page);
    else await this.fetchRecords();
  }

  async fetchMore(query: Omit<RecordsQuery, 'recordId'>) {
    const { records } = this;
    const page = await this.fetchRoomRecords(query);
    // The list began anew meanwhile: what followed the old one does not follow it.
    if (!page || records !== this.records) return;
    this.setRecords({ total: page.total, items: [...(records?.items ?? []), ...page.items] });
  }

  async getSizeInSpace() {
    const { spaceId } = this;
    if (!spaceId) return;
    this.setIsRecordsSizeInSpaceFetching(true);
    const { size } = await this.fetchSizeInSpace(spaceId);
    if (spaceId !== this.spaceId) return;
    this.setRecordsSizeInSpace(size ?? 0);
    this.setIsRecordsSizeInSpaceFetched(size !== undefined);
    this.setIsRecordsSizeInSpaceFetching(false);
  }

  /** Hands the video over to the desktop application or the browser, which saves it. */
  @lock('isLoadingRecordTranscription')
  async downloadRecord(record: RoomRecord) {
    if (this.isRecordDownloading(record.id)) return;
    this.addDownload(record.id);
    this.metrics.marketing.trackRoomRecordDownload(record.name);
    try {
      await this.recordApi.downloadRecord(addressOf(record));
    } catch {
      this.handleError('errors.reportDownloadError');
    } finally {
      this.removeDownload(record.id);
    }
  }

  @lock('isLoadingRecordTranscription')
  async downloadSummary(record: RoomRecord) {
    try {
      const { summary } = await this.recordApi.getTranscription(addressOf(record));
      if (summary) saveText(summary, `${record.name}-summary.txt`);
    } catch {
      this.handleError('errors.downloadError');
    }
  }

  @lock('isLoadingRecordTranscription')
  async downloadTranscription(record: RoomRecord) {
    try {
      saveText(await this.getTranscriptionSegmentsBuffer(record), `${record.name}-transcription.txt`);
    } catch (error) {
      this.handleError('errors.downloadError');
      logger.error('Record: Failed to download transcription', { case: 'downloadTranscription', error });
    }
  }

  @lock('isLoadingRecordTranscription')
  async downloadSubtitles(record: RoomRecord) {
    try {
      const segments = readSegments(await this.getTranscriptionSegmentsBuffer(record));
      saveText(toSubtitles(segments), `${record.name}.vtt`);
    } catch (error) {
      this.handleError('errors.downloadError');
      logger.error('Record: Failed to download subtitles', { case: 'downloadSubtitles', error });
    }
  }

  /** The segments of the transcription as JSON text. */
  async getTranscriptionSegmentsBuffer(record: RoomRecord) {
    const { segmentsBufferString } = await this.recordApi.getTranscription(addressOf(record));
    return unpackSegments(segmentsBufferString);
  }

  /** Answers whether the service took it. What comes of it the list shows when it is loaded again. */
  async requestTranscription(record: RoomRecord): Promise<boolean> {
    const { error } = await this.recordApi.requestTranscription(addressOf(record));
    if (error === undefined) return true;
    const isSilent = error === 'not_found';
    this.handleError(`errors.failedToRequestTranscription${isSilent ? 'NoAudio' : ''}`);
    return false;
  }

  /** Nothing when the service does not give it. */
  async getDownloadRecordUrl(record: RoomRecord): Promise<string | undefined> {
    return orNothing(this.recordApi.getDownloadRecordUrl(addressOf(record)));
  }

  // Each answers the changed record, or nothing when it was not changed.
  async updateRecordName(record: RoomRecord, name: string) {
    return orNothing(this.recordApi.updateRecord({ ...addressOf(record), name }));
  }
  async PublishRecord(record: RoomRecord) {
    return orNothing(this.recordApi.updateRecord({ ...addressOf(record), publicationStatus: 'published' }));
  }
  async UnPublishRecord(record: RoomRecord) {
    return orNothing(this.recordApi.updateRecord({ ...addressOf(record), publicationStatus: 'unpublished' }));
  }

  @catchApiErrors()
  async deleteRecord(record: RoomRecord): Promise<ApiResult<object>> {
    try {
      await this.recordApi.deleteRecord(addressOf(record));
      return {};
    } catch (error) {
      this.handleError('errors.deleteRecordError');
      throw error;
    }
  }

  /** The space of the room comes with it. */
  @action setRoom(room: RoomInfo) {
    if (room.spaceId === this.spaceId) this.resetRoom();
    else this.setSpaceId(room.spaceId);
    this.room = room;
  }
  @action setSpaceId(spaceId: string) {
    this.resetSpace();
    this.spaceId = spaceId;
  }
  @action setRecords(records: CloudRecordsPage) {
    this.records = records;
    // There may be fewer by now: a colleague deletes some too.
    this.setIsAllRecordsFetched(records.items.length >= records.total);
  }

  /** The list does not wait for its next load to show a new name. */
  showRecordName(id: string, name: string) {
    if (!this.records) return;
    const items = this.records.items.map((record) => (record.id === id ? { ...record, name } : record));
    this.setRecords({ ...this.records, items });
  }

  isRecordDownloading(id: string) {
    return this.downloads.includes(id);
  }
  @action addDownload(id: string) {
    this.downloads = [...this.downloads, id];
  }
  @action removeDownload(id: string) {
    this.downloads = this.downloads.filter((each) => each !== id);
  }

  @action resetSpace() {
    this.spaceId = undefined;
    this.recordsSizeInSpace = 0;
    this.isRecordsSizeInSpaceFetched = false;
    this.isRecordsSizeInSpaceFetching = false;
    this.resetRoom();
  }
  @action resetRoom() {
    this.records = undefined;
    this.downloads = [];
    this.room = null;
    this.error = null;
    this.isAllRecordsFetched = false;
  }
  @action reset() {
    this.isLoadingRooms = false;
    this.isLoadingRecords = false;
    this.isLoadingRecordTranscription = false;
    this.resetSpace();
  }

  @action handleError(error: string) {
    this.error = error;
  }
  @action resetError() {
    this.error = null;
  }
  @action setIsAllRecordsFetched(value: boolean) {
    this.isAllRecordsFetched = value;
  }
  @action setRecordsSizeInSpace(size: number) {
    this.recordsSizeInSpace = size;
  }
  @action setIsRecordsSizeInSpaceFetched(value: boolean) {
    this.isRecordsSizeInSpaceFetched = value;
  }
  @action setIsRecordsSizeInSpaceFetching(value: boolean) {
    this.isRecordsSizeInSpaceFetching = value;
  }

  @catchApiErrors()
  private async fetchSizeInSpace(spaceId: string): Promise<ApiResult<{ size: number }>> {
    return this.recordApi.getSizeInSpace(spaceId);
  }
}

/** A record in the list of its room. */
export interface RoomRecord extends Omit<CloudRecord, RecordDate> {
  createdAt: Date;
  startedAt?: Date;
  stoppedAt?: Date;
  finishedAt?: Date;
}
type RecordDate = 'createdAt' | 'startedAt' | 'stoppedAt' | 'finishedAt';

export type CloudRecordsPage = ItemsPage<RoomRecord>;

export type RecordsQuery = Omit<RoomRecordsQuery, 'spaceId' | 'roomId'> & {
  publicationStatus?: RecordPublicationStatus;
};

const PAGE_SIZE = 25;

function withDates({ createdAt, startedAt, stoppedAt, finishedAt, ...record }: CloudRecord): RoomRecord {
  return {
    ...record,
    createdAt: new Date(createdAt),
    startedAt: toDate(startedAt),
    stoppedAt: toDate(stoppedAt),
    finishedAt: toDate(finishedAt),
  };
}

const toDate = (date: string | null | undefined) => (date ? new Date(date) : undefined);

const addressOf = ({ spaceId, roomId, id }: RoomRecord) => ({ spaceId, roomId, recordId: id });

const orNothing = <Answer>(answer: Promise<Answer>): Promise<Answer | undefined> => answer.catch(() => undefined);

const saveText = (text: BlobPart, fileName: string) =>
  saveFile(new Blob([text], { type: 'text/plain;charset=utf-8' }), fileName);
