/*
 * Creates, reads, changes and joins playback events, and lists the past and running sessions of a
 * playback. Event records from the service pass through `preparePlaybackEvent`, which checks the
 * type and turns date strings into `Date` objects; the extended form adds the start of the
 * session. That conversion runs inside the decorated methods, so an error it throws takes the same
 * way as a failed request. Join results and timelines are handed on as they came, with their dates
 * still strings.
 */
import type { AxiosInstance } from 'axios';
import { type ApiResult, catchApiErrors } from '../catchApiErrors.ts';
import { catchErrorText, type TextResult } from '../failures.ts';
import { SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';
import type { ItemsPage, JoinField } from '../records.ts';

/**
 * The type below and the set `playableTypes` are both derived from this object, so a value added
 * here is accepted by the check in `preparePlaybackEvent` as well.
 */
export const PlaybackEventType = { Conference: 'conference', Webinar: 'webinar', Record: 'record' } as const;
export type PlaybackEventType = (typeof PlaybackEventType)[keyof typeof PlaybackEventType];

export const PlaybackSessionFrequency = {
  Permanent: 'permanent',
  OneTime: 'oneTime',
  Recurrent: 'recurrent',
} as const;
export type PlaybackSessionFrequency = (typeof PlaybackSessionFrequency)[keyof typeof PlaybackSessionFrequency];

/** Scheduled showings of recorded shows. */
export class PlaybackEventsApi {
  constructor(readonly api: AxiosInstance) {}

  /** Throws for an event that this client can't show. */
  preparePlaybackEvent(record: PlaybackEventRecord): PlaybackEvent {
    const { id, type, createdAt, startDate, endDate } = record;
    // A missing type becomes the string "undefined", which isn't in the set, so it's refused too.
    if (!playableTypes.has(String(type))) {
      throw new Error(`Not compatible PlaybackEvent type: playbackEventId=${id}, type=${type}`);
    }
    // The spread comes first so that the converted fields replace the raw strings. A start or end
    // that is missing, null or empty becomes null, so callers have one empty value to handle.
    return {
      ...record,
      type: type as PlaybackEventType,
      createdAt: new Date(createdAt),
      startDate: startDate ? new Date(startDate) : null,
      endDate: endDate ? new Date(endDate) : null,
    };
  }

  /**
   * Without a `sessionStartDate` the current time is taken, so converting the same record twice
   * can give two different moments. Throws for the same records as `preparePlaybackEvent`.
   */
  preparePlaybackEventExtended(record: PlaybackEventRecord): PlaybackEventExtended {
    const { sessionStartDate } = record;
    return {
      ...this.preparePlaybackEvent(record),
      sessionStartDate: sessionStartDate ? new Date(sessionStartDate) : new Date(),
    };
  }

  @catchErrorText()
  async createPlaybackEvent({ spaceId, playbackId, ...schedule }: NewPlaybackEvent): PreparedEvent {
    const body = { playbackId, ...scheduleFields(schedule) };
    const { data } = await this.api.post(path`spaces/${spaceId}/playback-events`, body, {
      ...SENT_ONCE,
      reads: 'id',
    });
    // The conversion runs after the service has answered, so an `{ error }` that comes from here
    // follows a request that succeeded.
    return { data: this.preparePlaybackEvent(data) };
  }

  /** One event that can't be shown fails the page. */
  @catchErrorText()
  async fetchPlaybackEvents({
    spaceId,
    playbackId,
    limit,
    offset,
  }: PlaybackEventsQuery): Promise<TextResult<{ data: ItemsPage<PlaybackEvent> }>> {
    const { data } = await this.api.get<ItemsPage<PlaybackEventRecord>>(path`spaces/${spaceId}/playback-events`, {
      params: { playbackId, limit, offset },
      reads: 'items',
    });
    // The spread keeps the other fields of the page, and only `items` is replaced.
    return { data: { ...data, items: data.items.map((item) => this.preparePlaybackEvent(item)) } };
  }

  @catchErrorText()
  async fetchPlaybackEvent({ id, spaceId }: PlaybackEventId): Promise<TextResult<{ data: PlaybackEventExtended }>> {
    const { data } = await this.api.get(path`spaces/${spaceId}/playback-events/${id}`, { reads: 'id' });
    return { data: this.preparePlaybackEventExtended(data) };
  }

  /**
   * Needs no space id, unlike `fetchPlaybackEvent`: the address starts at `events`. The same holds
   * for the lookup by alias and for both ways to join.
   */
  @catchApiErrors()
  async fetchPlaybackEventById({ id }: { id: string }): Promise<ApiResult<{ data: PlaybackEventExtended }>> {
    const { data } = await this.api.get(path`events/${id}`, { reads: 'id' });
    return { data: this.preparePlaybackEventExtended(data) };
  }

  @catchApiErrors()
  async fetchPlaybackEventByAlias({ alias }: { alias: string }): Promise<ApiResult<{ data: PlaybackEventExtended }>> {
    const { data } = await this.api.get(path`events/event-by-alias/${alias}`, { reads: 'id' });
    return { data: this.preparePlaybackEventExtended(data) };
  }

  @catchErrorText()
  async removePlaybackEvent({ id, spaceId }: PlaybackEventId): Promise<TextResult<{ data: true }>> {
    await this.api.delete(path`spaces/${spaceId}/playback-events/${id}`);
    return { data: true };
  }

  /**
   * The answer is passed on as `unknown`, so callers must check its shape before they use it.
   */
  @catchErrorText()
  async fetchPlaybackEventTimeline({ id, spaceId }: PlaybackEventId): Promise<TextResult<{ data: unknown }>> {
    const { data } = await this.api.get(path`spaces/${spaceId}/playback-events/${id}/timeline`, { reads: 'chat' });
    return { data };
  }

  @catchErrorText()
  async updatePlaybackEvent({ id, spaceId, ...schedule }: PlaybackEventId & Schedule): PreparedEvent {
    const address = path`spaces/${spaceId}/playback-events/${id}`;
    // Gets the whole schedule, not a difference: `name` is required, and the optional fields are
    // sent as far as they are given.
    const { data } = await this.api.put(address, scheduleFields(schedule), { reads: 'id' });
    return { data: this.preparePlaybackEvent(data) };
  }

  @catchApiErrors()
  async joinPlaybackEvent({
    id,
    clientUniqueId,
  }: {
    id: string;
    clientUniqueId: string;
  }): Promise<ApiResult<{ data: PlaybackJoinResult }>> {
    const { data } = await this.api.post(path`events/${id}/join`, { clientUniqueId }, { reads: 'id' });
    return { data };
  }

  /**
   * Differs from `joinPlaybackEvent` in the address alone, which ends in `play-record` rather than
   * `join`; the body and the result are of the same form.
   */
  @catchApiErrors()
  async joinPlaybackEventByAlias({
    alias,
    clientUniqueId,
  }: {
    alias: string;
    clientUniqueId: string;
  }): Promise<ApiResult<{ data: PlaybackJoinResult }>> {
    const address = path`events/event-by-alias/${alias}/play-record`;
    const { data } = await this.api.post(address, { clientUniqueId }, { reads: 'id' });
    return { data };
  }

  @catchApiErrors()
  async fetchPlaybackEventSessions({
    spaceId,
    playbackId,
    ...filter
  }: EventSessionsQuery): Promise<ApiResult<{ data: ItemsPage<PlaybackEventSession> }>> {
    // Names each filter that may reach the query, so other properties of the object aren't sent.
    // Undefined ones are left out by axios.
    const { offset, limit, order, sort, dateFrom, dateTo, group, frequencies } = filter;
    const { data } = await this.api.get(path`spaces/${spaceId}/playbacks/${playbackId}/event-sessions`, {
      params: { offset, limit, order, sort, dateFrom, dateTo, group, frequencies },
      reads: 'items',
    });
    // The cast describes the sessions as they arrive, with strings for dates. Null has to be kept
    // apart, because `new Date(null)` is the start of 1970 and a session that goes on would seem
    // to have ended then. Unlike events, sessions don't have their type checked.
    const items = (data as ItemsPage<PlaybackEventSession<string>>).items.map((session) => ({
      ...session,
      startDate: session.startDate ? new Date(session.startDate) : null,
      endDate: session.endDate ? new Date(session.endDate) : null,
    }));
    return { data: { ...data, items } };
  }
}

/**
 * Typed as a set of plain strings so that `has` accepts whatever type the service sends, not only
 * the known ones.
 */
const playableTypes = new Set<string>(Object.values(PlaybackEventType));

/**
 * Picks the five schedule fields, so nothing else a caller passes gets into the body. In JSON an
 * undefined field disappears while null stays: `{ name: 'Demo', endDate: null }` is sent with
 * `name` and `endDate` only. Dates become ISO strings.
 */
function scheduleFields({ name, recurrence, startDate, endDate, timezone }: Schedule): Schedule {
  return { name, recurrence, startDate, endDate, timezone };
}

/**
 * Includes the `Promise`, so a method uses it as its whole return type.
 */
type PreparedEvent = Promise<TextResult<{ data: PlaybackEvent }>>;

interface PlaybackEventFields {
  id: string;
  alias: string;
  name: string;
  spaceId: string;
  playbackId: string;
  /** A recurrence rule. */
  recurrence?: string | null;
  timezone: string;
  joinSettings: { fields: JoinField[] };
}

/** As the service answers it. */
export interface PlaybackEventRecord extends PlaybackEventFields {
  type: string;
  createdAt: string;
  startDate?: string | null;
  endDate?: string | null;
  sessionStartDate?: string;
}

/**
 * The form after conversion: `startDate` and `endDate` are there even when the record lacked them,
 * as null.
 */
export interface PlaybackEvent extends PlaybackEventFields {
  type: PlaybackEventType;
  createdAt: Date;
  startDate: Date | null;
  endDate: Date | null;
}

export interface PlaybackEventExtended extends PlaybackEvent {
  sessionStartDate: Date;
}

/** The viewer's own session of an event. */
export interface PlaybackJoinResult {
  id: string;
  mediaUrl: string;
  /** The platform that plays the video, such as "kinescope". */
  source: string;
  /**
   * Stays a string, since the join methods don't convert their answer.
   */
  startDate: string;
  endDate: string | null;
  chatChannelId?: string;
  recordId: string | null;
  accountId?: string;
  project?: string;
  [field: string]: unknown;
}

/**
 * `Moment` is `string` for a session as it arrives and `Date` once `fetchPlaybackEventSessions`
 * has converted it.
 */
export interface PlaybackEventSession<Moment = Date> {
  id: string;
  playbackEventId?: string;
  type: PlaybackEventType;
  startDate: Moment | null;
  /** Null for one that goes on. */
  endDate: Moment | null;
  recurrence?: string | null;
  /** Different people who came. */
  uniqueParticipantsCount: number;
  frequency: PlaybackSessionFrequency;
  timezone?: string;
}

interface PlaybackEventId {
  id: string;
  spaceId: string;
}

interface Schedule {
  name: string;
  recurrence?: string | null;
  startDate?: Date | null;
  endDate?: Date | null;
  timezone?: string;
}

interface NewPlaybackEvent extends Schedule {
  spaceId: string;
  playbackId: string;
}

interface PlaybackEventsQuery {
  spaceId: string;
  playbackId?: string;
  limit?: number;
  offset?: number;
}

interface EventSessionsQuery {
  spaceId: string;
  playbackId: string;
  offset?: number;
  limit?: number;
  order?: string;
  sort?: string;
  dateFrom?: Date;
  dateTo?: Date;
  /** Running sessions or past ones. */
  group?: 'active' | 'finished';
  frequencies?: string[];
}
