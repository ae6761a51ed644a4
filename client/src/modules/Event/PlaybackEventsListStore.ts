import { action, computed, observable, observableRef } from 'mobx';
import type { PlaybackEvent } from '../Api/families/PlaybackEventsApi.ts';

export interface ListedPlaybackEvent extends PlaybackEvent {
  /** Its removal runs. */
  isDeleting?: boolean;
}

/** One without an id is new. */
export type EditedPlaybackEvent = Partial<ListedPlaybackEvent> &
  Pick<PlaybackEvent, 'recurrence' | 'startDate' | 'endDate' | 'timezone'>;

/** The loaded showings of a recorded show, and the one in the editor. */
export class PlaybackEventsListStore {
  /** In the order of the service. */
  @observable accessor playbackEvents: ListedPlaybackEvent[] = [];
  /** Before that nobody knows whether there are any. */
  @observable accessor isFetched = false;
  /** How many the service has. */
  @observable accessor totalCount = 0;
  @observableRef accessor lastPage: readonly ListedPlaybackEvent[] = [];
  @observable accessor playbackEventToEdit: EditedPlaybackEvent | null = null;

  @computed get isNewPlaybackEventToEdit() {
    return !this.playbackEventToEdit?.id;
  }
  @computed get hasPlaybackEvents() {
    return this.playbackEvents.length > 0;
  }

  @action setPlaybackEventToEdit(id: string) {
    const event = this.findPlaybackEvent(id);
    // A copy each time: the one before may still be being saved.
    if (event) this.playbackEventToEdit = { ...event };
  }
  @action setBlankPlaybackEventToEdit() {
    this.playbackEventToEdit = this.createBlankPlaybackEvent();
  }
  @action resetPlaybackEventToEdit() {
    this.playbackEventToEdit = null;
  }

  @action setPlaybackEvents(events: ListedPlaybackEvent[]) {
    this.playbackEvents = events;
    this.isFetched = true;
  }
  @action appendPlaybackEvents(events: readonly ListedPlaybackEvent[]) {
    this.playbackEvents = [...this.playbackEvents, ...events];
  }
  @action setTotalCount(count: number) {
    this.totalCount = count;
  }
  @action setLastPage(events: readonly ListedPlaybackEvent[]) {
    this.lastPage = events;
  }

  findPlaybackEvent(id: string): ListedPlaybackEvent | null {
    return this.playbackEvents.find((event) => event.id === id) ?? null;
  }

  createBlankPlaybackEvent(): EditedPlaybackEvent {
    return { recurrence: null, startDate: null, endDate: null, timezone: '' };
  }
}
