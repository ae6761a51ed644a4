import { action, observable, observableRef, runInAction } from 'mobx';
import type { PlaybackEventSession, PlaybackEventsApi } from '../Api/families/PlaybackEventsApi.ts';
import { lock } from '../Api/lock.ts';
import { PlaybackScheduleBuilder, type SessionsDateRange, type SortOrder } from './PlaybackScheduleBuilder.ts';

/** Sessions to come are found here from the schedule; the service tells the others. */
export type SessionsSource = 'schedule' | 'sessions-running' | 'sessions-completed';

const SCHEDULE_PAGE_SIZE = 32;
const SESSIONS_PAGE_SIZE = 100;

/** The sessions of a recorded show, loaded page by page from one source at a time. */
export class SessionsProvider {
  @observableRef accessor items: readonly PlaybackEventSession[] = [];
  /** The key of a text. */
  @observable accessor error: string | null = null;
  /** A page of the list did not come. */
  @observable accessor isFailed = false;
  @observable accessor isBusy = false;
  @observable accessor source: SessionsSource = 'schedule';
  @observableRef accessor dateRange: SessionsDateRange | null = null;
  @observable accessor hasMoreItems = true;
  private sortOrder: SortOrder = 'asc';
  /** Of the showings as they were when it was first asked for. */
  private schedule: PlaybackScheduleBuilder | null = null;
  /** Counts the lists that were begun. A page that comes for an earlier one is dropped. */
  private list = 0;

  constructor(
    readonly params: {
      spaceId: string;
      playbackId: string;
      playbackEventsApi: Pick<PlaybackEventsApi, 'fetchPlaybackEvents' | 'fetchPlaybackEventSessions'>;
    },
  ) {}

  load() {
    this.reset();
    return this.loadMore();
  }

  @lock('isBusy', false)
  async loadMore() {
    let list: number;
    do {
      list = this.list;
      if (!this.hasMoreItems) return;
      await this.loadPage(list);
    } while (list !== this.list);
  }

  @action setSource(source: SessionsSource) {
    this.source = source;
    this.reset();
  }
  /** For the next load. */
  setSortOrder(order: SortOrder) {
    this.sortOrder = order;
  }
  @action setDateRange(range: SessionsDateRange | null) {
    this.dateRange = range;
    this.schedule?.setDateRange(range);
    this.reset();
  }
  @action resetError() {
    this.error = null;
  }

  @action reset() {
    this.list += 1;
    this.items = [];
    this.isFailed = false;
    this.hasMoreItems = true;
    this.schedule?.reset();
  }

  @action dispose() {
    this.reset();
    this.hasMoreItems = false;
  }

  private async loadPage(list: number) {
    if (this.source === 'schedule') {
      this.schedule ??= await this.createSchedule();
      if (list !== this.list) return;
      if (this.schedule) this.append(this.schedule.nextSessions(this.sortOrder));
      else this.fail();
      return;
    }

    const { playbackEventsApi, spaceId, playbackId } = this.params;
    const { data } = await playbackEventsApi.fetchPlaybackEventSessions({
      spaceId,
      playbackId,
      offset: this.items.length,
      limit: SESSIONS_PAGE_SIZE,
      dateFrom: this.dateRange?.startDate,
      dateTo: this.dateRange?.endDate,
      group: this.source === 'sessions-running' ? 'active' : 'finished',
      order: this.sortOrder,
    });
    if (list !== this.list) return;
    if (!data) return this.fail();
    runInAction(() => {
      this.append(data.items);
      if (data.items.length === data.total) this.hasMoreItems = false;
    });
  }

  @action private append(page: readonly PlaybackEventSession[]) {
    if (page.length) this.items = [...this.items, ...page];
    else this.hasMoreItems = false;
  }

  /** Nothing more comes until the list is loaded anew. */
  @action private fail() {
    this.error = 'events.failedToFetchSessions';
    this.isFailed = true;
    this.hasMoreItems = false;
  }

  private async createSchedule() {
    const { playbackEventsApi, spaceId, playbackId } = this.params;
    const { data } = await playbackEventsApi.fetchPlaybackEvents({ spaceId, playbackId, limit: SESSIONS_PAGE_SIZE });
    if (!data) return null;
    const schedule = new PlaybackScheduleBuilder({ events: data.items, limit: SCHEDULE_PAGE_SIZE });
    schedule.setDateRange(this.dateRange);
    return schedule;
  }
}
