/*
 * Holds what a page about one recorded show needs: the show itself, a provider of its sessions and
 * the key of the last failure. Loading starts the requests for the show and for its sessions side
 * by side and waits for neither, so each part appears when its own answer comes. Reports are
 * fetched on demand and saved as files without touching that state.
 */
import { action, observable, observableRef, runInAction } from 'mobx';
import type { PlaybackEventsApi } from '../Api/families/PlaybackEventsApi.ts';
import type { Playback, PlaybacksApi } from '../Api/families/PlaybacksApi.ts';
import type { SpaceAnalyticsApi } from '../Api/families/SpaceAnalyticsApi.ts';
import { lock } from '../Api/lock.ts';
import { saveFile } from '#shared/page.ts';
import { SessionsProvider } from './SessionsProvider.ts';

interface PlaybackSessionsParams {
  spaceId: string;
  playbacksApi: PlaybacksApi;
  playbackEventsApi: PlaybackEventsApi;
  analyticsApi: SpaceAnalyticsApi;
}

/** A recorded show with its sessions. */
export class PlaybackSessionsStore {
  /**
   * Null until the first answer; a failed fetch leaves the earlier show in place.
   */
  @observableRef accessor playback: Playback | null = null;
  @observableRef accessor sessionsProvider: SessionsProvider | null = null;
  @observable accessor isBusy = false;
  /** The key of a text. */
  @observable accessor error: string | null = null;

  constructor(readonly params: PlaybackSessionsParams) {}

  @action load(playbackId: string) {
    const { spaceId, playbackEventsApi } = this.params;
    void this.fetchPlayback(playbackId);
    this.sessionsProvider?.dispose();
    // A provider belongs to one show, so another show gets a new one, after the old one is
    // disposed. The source is chosen before the first page is asked for.
    this.sessionsProvider = new SessionsProvider({ spaceId, playbackId, playbackEventsApi });
    this.sessionsProvider.setSource('sessions-running');
    void this.sessionsProvider.loadMore();
  }

  @lock()
  async fetchPlayback(id: string) {
    const { playbacksApi, spaceId } = this.params;
    const { data } = await playbacksApi.fetchPlayback({ id, spaceId });
    // Code after an `await` runs outside any MobX action, so the assignment needs one of its own.
    if (data) runInAction(() => (this.playback = data));
    else this.handleApiError('events.failedToFetchSessions');
  }

  /** Saves the service's spreadsheet about one session. */
  @lock()
  async downloadAnalyticsReport(playbackEventId: string, playbackEventSessionId: string) {
    const { analyticsApi, spaceId } = this.params;
    const { data } = await analyticsApi.getPlaybackAnalytics({ spaceId, playbackEventId, playbackEventSessionId });
    if (data) saveFile(new Blob([data.report], { type: SPREADSHEET }), data.filename ?? 'report.xlsx');
    else this.handleApiError('events.failedToDownloadReport');
  }

  @action handleApiError(error: string) {
    this.error = error;
  }
  @action resetError() {
    this.error = null;
  }
  /**
   * Only the current provider is left to dispose; `load` has disposed the earlier ones.
   */
  dispose() {
    this.sessionsProvider?.dispose();
  }
}

const SPREADSHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
