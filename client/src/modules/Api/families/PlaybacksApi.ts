/*
 * Turns calls about a space's playbacks and their timelines into HTTP requests on one axios
 * instance. Ids go into the address, while creating, listing and changing pick the fields to send
 * by name. The method bodies catch nothing themselves: the decorator above a method settles what a
 * failure looks like, so a caller must know whether it holds a text result or an API result. A
 * timeline has an address of its own below its playback and is read, uploaded and deleted apart
 * from it.
 */
import type { AxiosInstance } from 'axios';
import { LONG_REQUEST_TIMEOUT_MS } from '#shared/constants.ts';
import { type ApiResponse, type ApiResult, catchApiErrors } from '../catchApiErrors.ts';
import { catchErrorText, type TextResult } from '../failures.ts';
import { SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';
import type { ItemsPage, JoinField } from '../records.ts';
import type { PlaybackJoinResult, PlaybackEventType } from './PlaybackEventsApi.ts';

/** Recorded shows of a space. */
export class PlaybacksApi {
  constructor(readonly api: AxiosInstance) {}

  @catchErrorText()
  async createPlayback({ spaceId, ...playback }: NewPlayback): Promise<TextResult<{ data: Playback }>> {
    const { name, recordId, type, joinSettingsFields } = playback;
    // Picked by name, so further properties of a wider object stay out of the request. Undefined
    // fields vanish when the body becomes JSON, while a `recordId` of null is sent.
    const body = { name, recordId, type, joinSettingsFields };
    const { data } = await this.api.post(path`spaces/${spaceId}/playbacks`, body, { ...SENT_ONCE, reads: 'id' });
    return { data };
  }

  @catchErrorText()
  async fetchPlaybacks({ spaceId, ...filter }: PlaybacksQuery): Promise<TextResult<{ data: ItemsPage<Playback> }>> {
    const { recordId, limit, offset, name } = filter;
    // Axios leaves undefined params out of the query, so an unset filter isn't sent, but an
    // `offset` of 0 is.
    const { data } = await this.api.get(path`spaces/${spaceId}/playbacks`, {
      params: { recordId, limit, offset, name },
      reads: 'items',
    });
    return { data };
  }

  /** Pages that show it tell by the status what is wrong. */
  @catchApiErrors()
  async fetchPlayback({ id, spaceId }: PlaybackId): Promise<ApiResult<{ data: Playback }>> {
    const { data } = await this.api.get(path`spaces/${spaceId}/playbacks/${id}`, { reads: 'id' });
    return { data };
  }

  /**
   * The timeline comes back as `unknown`: a caller has to check its shape before use.
   */
  @catchErrorText()
  async fetchPlaybackTimeline({ id, spaceId }: PlaybackId): Promise<TextResult<{ data: unknown }>> {
    const { data } = await this.api.get(path`spaces/${spaceId}/playbacks/${id}/timeline`, { reads: 'chat' });
    return { data };
  }

  @catchApiErrors()
  async deletePlaybackTimeline({ id, spaceId }: PlaybackId): Promise<ApiResponse> {
    return this.api.delete(path`spaces/${spaceId}/playbacks/${id}/timeline`);
  }

  @catchApiErrors()
  async uploadPlaybackTimeline({
    id,
    spaceId,
    timeline,
  }: PlaybackId & { timeline: object }): Promise<ApiResponse<unknown>> {
    const options = { timeout: 30_000, reads: 'chat' };
    // The spread sends a shallow copy as a plain object. An array would go out with its indexes as
    // keys, so ['a'] would become {"0":"a"}.
    return this.api.put(path`spaces/${spaceId}/playbacks/${id}/timeline`, { ...timeline }, options);
  }

  @catchErrorText()
  async removePlayback({ id, spaceId }: PlaybackId): Promise<TextResult<{ data: true }>> {
    await this.api.delete(path`spaces/${spaceId}/playbacks/${id}`);
    return { data: true };
  }

  /** A video of null removes the playback's own. */
  @catchErrorText()
  async updatePlayback({ id, spaceId, ...change }: PlaybackChange): Promise<TextResult<{ data: Playback }>> {
    const { name, readinessStatus, joinSettingsFields, recordId, assetId, duration } = change;
    // Leaving a field out and setting it to null differ: a change of name 'A' and `assetId` null
    // is sent as {"name":"A","assetId":null}, without the other four fields.
    const body = { name, readinessStatus, joinSettingsFields, recordId, assetId, duration };
    const { data } = await this.api.put(path`spaces/${spaceId}/playbacks/${id}`, body, {
      timeout: LONG_REQUEST_TIMEOUT_MS,
      reads: 'id',
    });
    return { data };
  }

  /** Shows an editor the playback as its viewers would join it. */
  @catchApiErrors()
  async previewPlayback({ id, spaceId }: PlaybackId): Promise<ApiResult<{ data: PlaybackJoinResult }>> {
    // The undefined holds the place of the body, since axios takes the options of a POST as its
    // third argument.
    const { data } = await this.api.post(path`spaces/${spaceId}/playbacks/${id}/preview`, undefined, {
      reads: 'playbackId',
    });
    // The answer calls the id `playbackId`, so it is copied to `id`. Both fields stand after the
    // spread and win over the answer's own: `recordId` is null whatever came.
    return { data: { ...data, id: data.playbackId, recordId: null } };
  }
}

export interface Playback {
  id: string;
  spaceId: string;
  name: string;
  type: PlaybackEventType;
  readinessStatus: 'published' | 'draft';
  assetId: string | null;
  recordId: string | null;
  /** In milliseconds. */
  duration: number | null;
  /**
   * Read nested here, but written as the flat `joinSettingsFields` when creating or changing.
   */
  joinSettings: { fields: JoinField[] };
  isFavorite?: boolean;
  /** Lists tell them. */
  counters?: PlaybackCounters;
  /**
   * Lets undeclared fields be read as `unknown`; a misspelt field name therefore compiles too.
   */
  [field: string]: unknown;
}

export interface PlaybackCounters {
  /** Schedules of each kind. */
  recurring: number;
  nonRecurring: number;
  persistent: number;
  sessionsRunning: number;
  sessionsCompleted: number;
  /** People in all sessions. */
  participated: number;
}

interface PlaybackId {
  id: string;
  spaceId: string;
}

interface NewPlayback {
  spaceId: string;
  name: string;
  recordId?: string | null;
  type: PlaybackEventType;
  joinSettingsFields?: JoinField[];
}

interface PlaybacksQuery {
  spaceId: string;
  limit?: number;
  offset?: number;
  recordId?: string;
  name?: string;
}

export interface PlaybackChange extends PlaybackId {
  name?: string;
  joinSettingsFields?: JoinField[];
  recordId?: string | null;
  assetId?: string | null;
  readinessStatus?: Playback['readinessStatus'];
  duration?: number | null;
}
