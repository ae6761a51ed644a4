import type { AxiosInstance } from 'axios';
import { isIOS, isSafari } from '#shared/clientInfo.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '#shared/constants.ts';
import { type ApiResponse, type ApiResult, catchApiErrors } from '../catchApiErrors.ts';
import { catchErrorText, type TextResult } from '../failures.ts';
import { path } from '#shared/path.ts';
import { downloadOnDesktop } from '../../DesktopApp/downloadOnDesktop.ts';
import type { CloudRecord, ItemsPage, RecordPublicationStatus } from '../records.ts';
import type { JoinCredentials } from './CallApi.ts';

/** Cloud recording of a room and its records. */
export class RecordApi {
  constructor(readonly api: AxiosInstance) {}

  @catchApiErrors()
  async start({ spaceId, roomId }: RoomId): Promise<ApiResponse> {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/records/start`);
  }

  @catchApiErrors()
  async pause({ spaceId, roomId }: RoomId): Promise<ApiResponse> {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/records/pause`);
  }

  @catchApiErrors()
  async resume({ spaceId, roomId }: RoomId): Promise<ApiResponse> {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/records/resume`);
  }

  @catchApiErrors()
  async stop({ spaceId, roomId }: RoomId): Promise<ApiResponse> {
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/records/stop`);
  }

  /** While nothing is recorded it fails with 404 or "record_not_found", or the answer is empty. */
  @catchApiErrors()
  async getCurrentRecord({ spaceId, roomId }: RoomId): Promise<ApiResponse<CloudRecord>> {
    return this.api.get(path`spaces/${spaceId}/rooms/${roomId}/records/current`);
  }

  /** Exchanges the recorder's secret for the tokens with which it joins the call. */
  async checkSecret({ spaceId, roomId, recordId, secret }: RecordId & { secret: string }): Promise<JoinCredentials> {
    const address = path`spaces/${spaceId}/rooms/${roomId}/records/check-secret`;
    const { data } = await this.api.put<JoinCredentials>(address, { recordId, secret }, { reads: 'signalingToken' });
    return data;
  }

  @catchErrorText()
  async getRecords({
    spaceId,
    roomId,
    ...filter
  }: RecordsQuery): Promise<TextResult<{ data: ItemsPage<CloudRecord> }>> {
    const { dateFrom, dateTo, offset, limit, name, publicationStatus, recordId } = filter;
    const params = { dateFrom, dateTo, offset, limit, name, publicationStatus, recordId };
    const { data } = await this.api.get(path`spaces/${spaceId}/rooms/${roomId}/records/`, { params, reads: 'items' });
    return { data };
  }

  async getDownloadRecordUrl({ spaceId, roomId, recordId }: RecordId): Promise<string | undefined> {
    const address = path`spaces/${spaceId}/rooms/${roomId}/records/download/${recordId}`;
    const { data } = await this.api.get<string>(address);
    return data || undefined;
  }

  async downloadRecord(record: RecordId) {
    const address = await this.getDownloadRecordUrl(record);
    // The file of a running recording comes later.
    if (!address) return;

    const { desktopApi } = globalThis;
    if (desktopApi) await downloadOnDesktop(desktopApi, address);
    else downloadInBrowser(address);
  }

  async deleteRecord({ spaceId, roomId, recordId }: RecordId) {
    await this.api.delete(path`spaces/${spaceId}/rooms/${roomId}/records/${recordId}`);
  }

  @catchApiErrors()
  async getPublicationMeta({
    spaceId,
    roomId,
    recordId,
  }: RecordId): Promise<ApiResult<{ data: RecordPublicationMeta }>> {
    const address = path`spaces/${spaceId}/rooms/${roomId}/records/${recordId}/publication-meta`;
    const { readinessStatusChangedAt: changedAt, totalViews } = (await this.api.get(address, { reads: 'totalViews' }))
      .data;
    return { data: { readinessStatusChangedAt: changedAt ? new Date(changedAt) : undefined, totalViews } };
  }

  /** What all records of the space take. */
  async getSizeInSpace(spaceId: string): Promise<{ size: number }> {
    return (await this.api.get(path`spaces/${spaceId}/records/size`, { reads: 'size' })).data;
  }

  async updateRecord({ spaceId, roomId, recordId, name, publicationStatus }: RecordChange): Promise<CloudRecord> {
    if (!name && !publicationStatus) throw new Error('Name or PublicationStatus must be exists');

    const address = path`spaces/${spaceId}/rooms/${roomId}/records/${recordId}`;
    const options = { timeout: LONG_REQUEST_TIMEOUT_MS, reads: 'id' };
    const { data } = await this.api.put(address, { name, publicationStatus }, options);
    return data;
  }

  async getTranscription({ spaceId, roomId, recordId }: RecordId): Promise<RecordTranscription> {
    const address = path`spaces/${spaceId}/rooms/${roomId}/records/${recordId}/transcription`;
    const { data } = await this.api.get<{ transcription: RecordTranscription }>(address, { reads: 'transcription' });
    return data.transcription;
  }

  /** Fails with "not_found" when the record has no sound. */
  @catchApiErrors()
  async requestTranscription({ spaceId, roomId, recordId }: RecordId): Promise<ApiResponse> {
    const address = path`spaces/${spaceId}/rooms/${roomId}/records/${recordId}/transcribe`;
    return this.api.post(address, {}, { params: { makeSummary: true } });
  }
}

/**
 * In a tab of its own, which closes at once for a file: an address that turns out to be a page must not end a call.
 * Safari's engine, which all browsers on iPads have too, opens no tab so long after the click.
 */
function downloadInBrowser(address: string) {
  const link = Object.assign(document.createElement('a'), { href: address, download: '', rel: 'noopener' });
  if (!isSafari() && !isIOS) link.target = '_blank';
  link.click();
}

interface RoomId {
  spaceId: string;
  roomId: string;
}

interface RecordId extends RoomId {
  recordId: string;
}

export interface RecordsQuery extends RoomId {
  dateFrom?: Date;
  dateTo?: Date;
  offset?: number;
  limit?: number;
  name?: string;
  publicationStatus?: RecordPublicationStatus;
  recordId?: string;
}

export interface RecordChange extends RecordId {
  name?: string;
  publicationStatus?: RecordPublicationStatus;
}

export interface RecordPublicationMeta {
  /** When the record was last published or withdrawn. */
  readinessStatusChangedAt?: Date;
  totalViews: number;
}

export interface RecordTranscription {
  summary?: string;
  /** The segments as Base64 text. */
  segmentsBufferString: string;
}
