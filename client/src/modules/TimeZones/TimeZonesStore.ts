import { action, computed, observable, observableRef, observableShallow, runInAction } from 'mobx';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { singleFlight } from '../Api/singleFlight.ts';
import { logger } from '../Telemetry/logger.ts';

export interface TimeZoneItem {
  id: string;
  title: string;
  /** Minutes from UTC, east positive. */
  offset: number;
}

export interface TimeZoneEntry extends TimeZoneItem {
  /** "Moscow (GMT+3)" */
  titleWithOffset: string;
}

type TimeZonesLanguage = 'en' | 'ru';

/** The time zones by their names in the interface language, for everything that is scheduled. */
export class TimeZonesStore {
  @observableRef accessor timeZonesMap: ReadonlyMap<string, TimeZoneEntry> | null = null;
  /** The key of a text. */
  @observable accessor error: string | null = null;
  @observable accessor isBusy = false;
  @observableShallow accessor _timeZonesListsCollection: Record<TimeZonesLanguage, readonly TimeZoneItem[] | null> = {
    en: null,
    ru: null,
  };
  private latestLanguage: TimeZonesLanguage | undefined;

  @computed get timeZonesList(): TimeZoneEntry[] | null {
    return this.timeZonesMap && [...this.timeZonesMap.values()];
  }

  /** Puts the list of the language in use; asks the service only for one that is not here yet. */
  async setActualTimeZonesList(language: TimeZonesLanguage) {
    this.latestLanguage = language;
    const items = this._timeZonesListsCollection[language];
    if (items) this.updateTimeZonesMap(items);
    else await this.fetchTimeZones(language);
  }

  /** A change of the language is told from several places at once. */
  @singleFlight()
  @lock('isBusy')
  async fetchTimeZones(language: TimeZonesLanguage) {
    const { data, error } = await pelQuintApiClient.static.getTimeZones(language);
    if (error || !data) {
      logger.debug('AppInit: failed to fetch time zones', { case: 'fetchTimeZones', error });
      runInAction(() => (this.error = 'errors.failedToFetchTimeZones'));
      return;
    }
    this.setTimeZonesListInCollection(language, data.items);
    // The person may have switched on, or back, while the list was on its way.
    if (language === (this.latestLanguage ?? language)) this.updateTimeZonesMap(data.items);
  }

  findTimeZoneById(id: string): TimeZoneEntry | undefined {
    if (!this.timeZonesMap) throw new Error('TimeZones: not fetched yet');
    return this.timeZonesMap.get(id);
  }

  @action setTimeZonesListInCollection(language: TimeZonesLanguage, items: readonly TimeZoneItem[]) {
    this._timeZonesListsCollection[language] = items;
  }

  @action updateTimeZonesMap(items: readonly TimeZoneItem[]) {
    this.timeZonesMap = new Map(
      items.map(({ id, title, offset }) => [id, { id, title, offset, titleWithOffset: withOffset(title, offset) }]),
    );
  }
}

function withOffset(title: string, offset: number) {
  return `${title} (GMT${offset > -1 ? '+' : ''}${offset / 60})`;
}

export const timeZonesStore = new TimeZonesStore();
