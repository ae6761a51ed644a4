/*
 * Reads the active call and past calls of a room, and changes its announcements, pins and view
 * settings. Methods marked with `catchErrorText` log a failure under their own message and answer
 * `{ error }`, so a result without `error` means success. Fetching the active call is the one
 * request with a retry policy of its own, `activeCallRetries`, which adds a missing call to the
 * failures worth another try. That constant stands below the class, which works because it is read
 * only when the method runs.
 */
import type { AxiosError, AxiosInstance } from 'axios';
import type { IAxiosRetryConfig } from 'axios-retry';
import { logger } from '../../Telemetry/logger.ts';
import { getApiErrorMessage } from '../apiErrors.ts';
import { type ApiResponse, catchApiErrors } from '../catchApiErrors.ts';
import { catchErrorText, type TextResult } from '../failures.ts';
import { API_RETRY_CONFIG, SENT_ONCE } from '../httpBase.ts';
import { path } from '#shared/path.ts';
import { singleFlight } from '../singleFlight.ts';

/** The active call of a room and the list of past calls. */
export class CallsApi {
  constructor(readonly api: AxiosInstance) {}

  /** The service begins a call a moment after the first participant has joined, so a missing one is asked for again. */
  @catchErrorText('RoomCalls: Failed to fetch active call data')
  async fetchActiveCallData(spaceId: string, roomId: string): Promise<TextResult<{ data: ActiveCallState }>> {
    const { data } = await this.api.get<ActiveCallState>(path`spaces/${spaceId}/rooms/${roomId}/active-call-data`, {
      'axios-retry': activeCallRetries,
    });
    // Both fields of the state may be null, so an answer without `error` doesn't yet mean that a
    // call is on.
    return { data };
  }

  /**
   * Decorators wrap from the bottom up, so `singleFlight` gets the method whose failures have
   * already become `{ error }`.
   */
  @singleFlight()
  @catchErrorText('RoomCalls: Failed to fetch calls')
  async fetchCalls(
    spaceId: string,
    roomId: string,
    date: Date | string,
    dateTo?: Date | string,
  ): Promise<TextResult<{ data: PastCall[] }>> {
    // Axios writes a `Date` into the query as an ISO string and leaves out an undefined `dateTo`.
    const params = { roomId, date, dateTo };
    const { data } = await this.api.get<{ items: PastCall[] }>(path`spaces/${spaceId}/analytics/calls`, {
      params,
      reads: 'items',
    });
    return { data: data.items };
  }

  @catchErrorText('Announcements: Failed to post announcement')
  async postAnnouncement(
    spaceId: string,
    roomId: string,
    announcement: object,
  ): Promise<TextResult<{ data: { id: string; [field: string]: unknown } }>> {
    const { data } = await this.api.post(path`spaces/${spaceId}/rooms/${roomId}/calls/announcements`, announcement, {
      ...SENT_ONCE,
      reads: 'id',
    });
    return { data };
  }

  @catchErrorText('Announcements: Failed to delete announcement')
  async deleteAnnouncement(spaceId: string, roomId: string, announcementId: string): Promise<TextResult<object>> {
    await this.api.delete(path`spaces/${spaceId}/rooms/${roomId}/calls/announcements/${announcementId}`);
    // The empty object stands for success: the caller only has to see that `error` is absent.
    return {};
  }

  @catchApiErrors()
  async pinSlots({ spaceId, roomId, pins, shouldReplace }: PinsToAdd): Promise<ApiResponse> {
    // The service's name for `shouldReplace` is `replace`.
    const body = { pins, replace: shouldReplace };
    return this.api.post(path`spaces/${spaceId}/rooms/${roomId}/calls/pins`, body, SENT_ONCE);
  }

  @catchApiErrors()
  async unPinSlots({ spaceId, roomId, pinsIds }: PinsToRemove): Promise<ApiResponse> {
    // The second argument of axios's `delete` is the options, not a body, so the ids travel in the
    // query.
    const options = { params: { pinsIds }, ...SENT_ONCE };
    return this.api.delete(path`spaces/${spaceId}/rooms/${roomId}/calls/pins`, options);
  }

  @catchApiErrors()
  async syncGridViewSettings({
    spaceId,
    roomId,
    participantId,
    gridViewSettings,
  }: GridViewSettingsChange): Promise<ApiResponse> {
    const body = { viewSettings: gridViewSettings, participantId };
    return this.api.put(path`spaces/${spaceId}/rooms/${roomId}/calls/view-settings`, body);
  }
}

/**
 * These options take the place of the shared ones for this request, field by field. The new
 * `retryCondition` therefore has to call the shared one itself; without that call, only a missing
 * call would be tried again.
 */
const activeCallRetries: IAxiosRetryConfig = {
  retries: 10,
  // Attempts count from 1, so the pauses grow from 500 ms to 5000 ms and add up to 27.5 s if all
  // ten retries run.
  retryDelay: (attempt) => attempt * 500,
  onRetry: (attempt, failure) =>
    logger.warn(`Retrying fetch active call data... Attempt #${attempt}`, { error: getApiErrorMessage(failure) }),
  retryCondition: (failure) => isCallMissing(failure) || API_RETRY_CONFIG.retryCondition!(failure),
};

/**
 * True for a 404 from the active call address alone. The pattern wants the end, a slash or a
 * question mark after the name, so `rooms/r1/active-call-data?x=1` matches and
 * `active-call-database` doesn't. A failure without a response, such as a lost network, gives
 * false and is left to the shared condition.
 */
function isCallMissing({ response, config }: AxiosError) {
  return response?.status === 404 && /\/active-call-data($|\/|\?)/.test(config?.url ?? '');
}

export interface ActiveCallState {
  activeCall: { id: string; [field: string]: unknown } | null;
  /** Announcements, demonstrations, restrictions and view settings. */
  activeCallData: Record<string, unknown> | null;
}

export interface PastCall {
  id: string;
  startedAt: string;
  finishedAt?: string | null;
  uniqueParticipantsCount?: number;
  [field: string]: unknown;
}

export interface PinRecord {
  /** A participant's peer id, a slot's id, or the demonstration id of a board or broadcast. */
  targetId: string;
  type: 'participant' | 'screensharing' | 'board' | 'broadcast';
  meta: { slotViewType?: string; slotId?: string };
}

interface PinsToAdd {
  spaceId: string;
  roomId: string;
  pins: PinRecord[];
  /** Whether these pins take the place of all others. */
  shouldReplace: boolean;
}

interface PinsToRemove {
  spaceId: string;
  roomId: string;
  pinsIds: string[];
}

interface GridViewSettingsChange {
  spaceId: string;
  roomId: string;
  /** Who changed them. */
  participantId: string;
  gridViewSettings: GridViewSettingRecord[];
}

export interface GridViewSettingRecord {
  slug: string;
  enabled: boolean;
  availableFor: 'admin' | 'all';
}
