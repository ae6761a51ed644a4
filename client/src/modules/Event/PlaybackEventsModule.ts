import { action, observable, observableRef, runInAction } from 'mobx';
import type { PlaybackEventsApi } from '../Api/families/PlaybackEventsApi.ts';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { Holder } from '../Root/Holder.ts';
import { PlaybackEventsListStore } from './PlaybackEventsListStore.ts';

type Request<Method extends keyof PlaybackEventsApi> = PlaybackEventsApi[Method] extends (
  request: infer Record,
) => unknown
  ? Record
  : never;

/**
 * The scheduled showings of recorded shows. Those who edit them read failures from `error`, the text or the key of one;
 * an event page gets the service's answers as they are.
 */
export class PlaybackEventsModule {
  /** Of overlapping calls the first that settles clears it. */
  @observable accessor isBusy = false;
  @observable accessor error: string | null = null;
  @observableRef accessor store = new PlaybackEventsListStore();
  /** Of the last list. */
  @observableRef accessor lastFetchParams: Request<'fetchPlaybackEvents'> | undefined;

  constructor(readonly PlaybackEventsApi: PlaybackEventsApi = pelQuintApiClient.playbackEvents) {}

  @lock() async createPlaybackEvent(event: Request<'createPlaybackEvent'>) {
    const answer = await this.PlaybackEventsApi.createPlaybackEvent(event);
    if (answer.error) this.handleApiError('admin.playbackEdit.createError');
    return answer;
  }

  @lock() async updatePlaybackEvent(event: Request<'updatePlaybackEvent'>) {
    const answer = await this.PlaybackEventsApi.updatePlaybackEvent(event);
    if (answer.error) this.handleApiError('admin.playbackEdit.updateError');
    return answer;
  }

  /** Without an offset the page replaces the list. */
  @lock() async fetchPlaybackEvents(params: Request<'fetchPlaybackEvents'>) {
    runInAction(() => (this.lastFetchParams = { ...params }));
    const { data, error } = await this.PlaybackEventsApi.fetchPlaybackEvents(params);
    if (!data) return this.handleApiError(error || 'No data');

    const { offset = 0 } = params;
    runInAction(() => {
      this.store.setTotalCount(data.total);
      if (!offset) this.store.setPlaybackEvents(data.items);
      // Whoever scrolls back and forth meanwhile asks for the same page again.
      else if (offset === this.store.playbackEvents.length) this.store.appendPlaybackEvents(data.items);
      this.store.setLastPage(data.items);
    });
  }

  async fetchPlaybackEventsMore() {
    const { totalCount, playbackEvents } = this.store;
    if (!this.lastFetchParams || totalCount <= playbackEvents.length) return;
    // Not where the last page ended: what was removed since then has moved the others up.
    await this.fetchPlaybackEvents({ ...this.lastFetchParams, offset: playbackEvents.length });
  }

  @lock() async removePlaybackEvent(id: string, spaceId: string) {
    this.markDeleted(id, true);
    const { error } = await this.PlaybackEventsApi.removePlaybackEvent({ id, spaceId });
    if (error) {
      this.markDeleted(id, false);
      this.handleApiError('admin.playbackEvents.remove.fail');
      return;
    }
    this.store.setPlaybackEvents(this.store.playbackEvents.filter((event) => event.id !== id));
  }

  @lock() fetchPlaybackEvent(event: Request<'fetchPlaybackEvent'>) {
    return this.PlaybackEventsApi.fetchPlaybackEvent(event);
  }
  @lock() fetchPlaybackEventById(id: string) {
    return this.PlaybackEventsApi.fetchPlaybackEventById({ id });
  }
  @lock() fetchPlaybackEventByAlias(alias: string) {
    return this.PlaybackEventsApi.fetchPlaybackEventByAlias({ alias });
  }
  @lock() joinPlaybackEvent(viewer: Request<'joinPlaybackEvent'>) {
    return this.PlaybackEventsApi.joinPlaybackEvent(viewer);
  }
  @lock() joinPlaybackEventByAlias(viewer: Request<'joinPlaybackEventByAlias'>) {
    return this.PlaybackEventsApi.joinPlaybackEventByAlias(viewer);
  }
  @lock() fetchPlaybackEventTimeline(event: Request<'fetchPlaybackEventTimeline'>) {
    return this.PlaybackEventsApi.fetchPlaybackEventTimeline(event);
  }

  @action resetError() {
    this.error = null;
  }
  @action handleApiError(error: string | undefined) {
    if (error) this.error = error;
  }
  @action dispose() {
    this.store = new PlaybackEventsListStore();
    this.resetError();
  }

  @action private markDeleted(id: string, isDeleting: boolean) {
    const event = this.store.findPlaybackEvent(id);
    if (event) event.isDeleting = isDeleting;
    this.store.setPlaybackEvents([...this.store.playbackEvents]);
  }
}

/** The one of the screens that schedule showings. */
export const playbackEventsHolder = new Holder(() => new PlaybackEventsModule());
