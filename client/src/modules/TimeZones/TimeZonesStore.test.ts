/*
 * Covers the offset shown in titles and the way the store fetches, keeps and switches lists, with
 * the API method mocked. Answers are queued, so the order of the requests decides which list gets
 * which title.
 */
import { expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { TimeZonesStore } from './TimeZonesStore.ts';

// The offset is divided by 60: 330 gives 5.5, and -30 gives -0.5, which brings its own minus sign.
test.each([
  [0, 'Zone (GMT+0)'],
  [180, 'Zone (GMT+3)'],
  [-300, 'Zone (GMT-5)'],
  [330, 'Zone (GMT+5.5)'],
  [-30, 'Zone (GMT-0.5)'],
])('an offset of %i minutes reads "%s"', (offset, title) => {
  const store = new TimeZonesStore();
  store.updateTimeZonesMap([{ id: 'zone', title: 'Zone', offset }]);
  expect(store.findTimeZoneById('zone')?.titleWithOffset).toBe(title);
});

/**
 * The id stays the same in both languages, so the title alone tells which list is in use.
 */
const answer = (title: string) => ({ data: { items: [{ id: 'msk', title, offset: 180 }] } }) as never;

test('each language is asked for once, a failed one again', async () => {
  const request = vi.spyOn(pelQuintApiClient.static, 'getTimeZones');
  const store = new TimeZonesStore();
  expect(() => store.findTimeZoneById('msk')).toThrow('TimeZones: not fetched yet');

  // A failure stores no list, so the next call for this language asks again.
  request.mockResolvedValueOnce({ error: 'down' } as never);
  await store.setActualTimeZonesList('ru');
  expect([store.timeZonesList, store.error]).toEqual([null, 'errors.failedToFetchTimeZones']);

  request.mockResolvedValueOnce(answer('Москва')).mockResolvedValueOnce(answer('Moscow'));
  for (const language of ['ru', 'en', 'ru', 'en'] as const) {
    // The menu and the page's root tell of the same change.
    await Promise.all([store.setActualTimeZonesList(language), store.setActualTimeZonesList(language)]);
  }
  // One failed request, then one for each language: paired calls share a request, and the second
  // round uses the kept lists.
  expect(request).toHaveBeenCalledTimes(3);
  expect(store.timeZonesList?.[0]?.title).toBe('Moscow');
});

test('a list that comes after the language was switched back is only kept', async () => {
  const request = vi.spyOn(pelQuintApiClient.static, 'getTimeZones');
  request.mockResolvedValueOnce(answer('Moscow')).mockResolvedValueOnce(answer('Москва'));
  const store = new TimeZonesStore();
  await store.setActualTimeZonesList('en');
  // The English list is put at once while the Russian one is still on its way.
  await Promise.all([store.setActualTimeZonesList('ru'), store.setActualTimeZonesList('en')]);
  expect(store.timeZonesList?.[0]?.title).toBe('Moscow');
  expect(store._timeZonesListsCollection.ru).toHaveLength(1);
});
