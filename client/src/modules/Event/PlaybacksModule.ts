import { action, observable, observableRef, runInAction } from 'mobx';
import type { Playback, PlaybacksApi } from '../Api/families/PlaybacksApi.ts';
import { lock } from '../Api/lock.ts';
import type { JoinField } from '../Api/records.ts';

/** The recorded shows of one space for those who administer it: listed page by page, made, changed and removed. */
export class PlaybacksModule {
  /** Of overlapping calls the first that settles clears it. */
  @observable accessor isBusy = false;
  /** The key of the text, until it is reset. */
  @observable accessor error: PlaybacksError | null = null;
  @observableRef accessor store = new PlaybacksListStore();
  /** Of the list. A list that was asked for with other ones comes too late. */
  private filters: PlaybacksFilters = {};

  constructor(readonly params: { spaceId: string; playbacksApi: PlaybacksApi }) {}

  @lock()
  async fetchPlaybacks(filters: PlaybacksFilters = {}) {
    this.filters = filters;
    const page = await this.fetchPlaybacksWithOffset(0, filters);
    if (page && filters === this.filters) this.store.setPage(page.items, page.total);
  }

  /** Goes on with the same filters. */
  @lock()
  async fetchPlaybacksMore() {
    const { filters, store } = this;
    const { playbacks } = store;
    if (playbacks.length >= store.totalCount) return;
    const page = await this.fetchPlaybacksWithOffset(playbacks.length, filters);
    if (page && playbacks === store.playbacks) store.setPage([...playbacks, ...page.items], page.total);
  }

  @lock()
  async createPlayback(playback: Omit<Parameters<PlaybacksApi['createPlayback']>[0], 'spaceId'>) {
    const answer = await this.params.playbacksApi.createPlayback({ ...playback, spaceId: this.params.spaceId });
    if (!answer.data) this.handleApiError('admin.playbacks.createError');
    return answer;
  }

  /** What is not given stays as it is. */
  @lock()
  async updatePlayback({ id, name, readinessStatus, joinSettingsFields }: PlaybackSettings & { id: string }) {
    const { playbacksApi, spaceId } = this.params;
    const answer = await playbacksApi.updatePlayback({ id, spaceId, name, readinessStatus, joinSettingsFields });
    if (answer.data) countChange();
    else this.handleApiError('admin.playbacks.updateError');
    return answer;
  }

  @lock()
  async fetchPlayback(id: string) {
    const answer = await this.params.playbacksApi.fetchPlayback({ id, spaceId: this.params.spaceId });
    if (!answer.data) this.handleApiError('admin.playbacks.fetchPlaybackError');
    return answer;
  }

  @lock()
  async removePlayback(id: string) {
    const answer = await this.params.playbacksApi.removePlayback({ id, spaceId: this.params.spaceId });
    if (answer.data) countChange();
    else this.handleApiError('admin.playbacks.removePlaybackError');
    return answer;
  }

  @action resetError() {
    this.error = null;
  }
  @action handleApiError(error: PlaybacksError) {
    this.error = error;
  }
  @action dispose() {
    this.store = new PlaybacksListStore();
    this.resetError();
  }

  private async fetchPlaybacksWithOffset(offset: number, filters: PlaybacksFilters) {
    const { playbacksApi, spaceId } = this.params;
    const { data } = await playbacksApi.fetchPlaybacks({ spaceId, limit: PLAYBACKS_PAGE_SIZE, offset, ...filters });
    if (!data) runInAction(() => this.handleApiError('admin.playbacks.fetchPlaybacksError'));
    return data;
  }
}

/** How many changes the service has taken, from any module: the list and the editor have one each. */
export const playbackChanges = observable.box(0);
export const countChange = action(() => playbackChanges.set(playbackChanges.get() + 1));

/** The last save of each playback's settings: an editor that opens shows what the one before it still sends. */
export const settingsSaves = new Map<string, Promise<void>>();

class PlaybacksListStore {
  /** In the order of the service. */
  @observableRef accessor playbacks: readonly Playback[] = [];
  /** How many the service has. */
  @observable accessor totalCount = 0;
  /** Before that nobody knows whether there are any. */
  @observable accessor isFetched = false;

  @action setPage(playbacks: readonly Playback[], totalCount: number) {
    this.playbacks = playbacks;
    this.totalCount = totalCount;
    this.isFetched = true;
  }
}

const PLAYBACKS_PAGE_SIZE = 100;

export interface PlaybacksFilters {
  name?: string;
  recordId?: string;
}

export interface PlaybackSettings extends Partial<Pick<Playback, 'name' | 'readinessStatus'>> {
  joinSettingsFields?: JoinField[];
}

export type PlaybacksError =
  `admin.playbacks.${'createError' | 'updateError' | 'fetchPlaybacksError' | 'fetchPlaybackError' | 'removePlaybackError'}`;
