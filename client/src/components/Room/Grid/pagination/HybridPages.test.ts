/*
 * Checks how one row of pages is made of the big tiles and the pages of small ones, by turning
 * them on a test grid.
 */
import { expect, test } from 'vitest';
import { SlotViewType } from '#modules/Grid/slotViews.ts';
import { TestGrid } from '#modules/Grid/testGrid.fixture.ts';
import { TrackLabel } from '#shared/media.ts';
import { HybridPages } from './HybridPages.ts';

/**
 * The sharers are the first people to join, p000, p001 and so on. With any sharers the pages start
 * at the big tiles, otherwise at the small ones.
 */
function openPages(people: number, sharers: number) {
  const call = new TestGrid();
  call.grid.gridComposer.setBounds(600, 500);
  call.joinMany(people);
  for (let index = 0; index < sharers; index += 1) call.publish(`p00${index}`, TrackLabel.ScreenVideo);
  call.pagination.setPaginatedSlotsViewType(sharers ? SlotViewType.Big : SlotViewType.Small);
  return new HybridPages(call.slots);
}

// The total of 4 is one big page and three small ones, so page 3 is the last small page.
test('the big tiles are the first of the pages, which go round', () => {
  const pages = openPages(30, 2);
  const seen = () => `${pages.activePage} of ${pages.totalPages}, ${pages.activeSlots}`;
  expect(seen()).toBe('0 of 4, big');
  pages.nextPage();
  expect(seen()).toBe('1 of 4, small');
  pages.prevPage();
  pages.prevPage();
  expect(seen()).toBe('3 of 4, small');
  pages.nextPage();
  expect(seen()).toBe('0 of 4, big');
  pages.gotoPage(2);
  expect(seen()).toBe('2 of 4, small');
});

test('without big tiles there are only small pages', () => {
  const pages = openPages(15, 0);
  expect([pages.activePage, pages.totalPages]).toEqual([0, 2]);
  pages.prevPage();
  expect([pages.activePage, pages.activeSlots]).toEqual([1, 'small']);
});
