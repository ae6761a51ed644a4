/*
 * Drives the pagination of a TestGrid and checks page number, shift and the tiles of the page
 * after people join, leave, speak or share and after the window changes. Each test assigns the
 * shared `call`, which the helpers `pages`, `share` and `speaker` read when they run, so a grid
 * has to exist before them. The grid is disposed after each test, and mocks and fake timers are
 * put back.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { TrackLabel } from '#shared/media.ts';
import { RoomType } from '#shared/rooms.ts';
import { GridViewSetting } from '#shared/ui.ts';
import { SlotViewType } from './slotViews.ts';
import { TestGrid } from './testGrid.fixture.ts';

let call: TestGrid;
afterEach(() => {
  call.dispose();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/** How many small tiles stand on each page. */
function pages() {
  const { pagination } = call;
  // Every page is visited in turn, and the tiles are collected before the page is turned back.
  const seen = Array.from({ length: pagination.pagesCount }, (_, pageNumber) => {
    pagination.gotoPage(pageNumber);
    return pagination.page.smallSlots;
  });
  pagination.gotoFirstPage();
  const others = seen.flat().filter(({ isDynamicSlot }) => !isDynamicSlot);
  // The set shows that nobody is missing and the length below that nobody stands on two pages. The
  // dynamic tile is left out, as it repeats on the pages.
  expect(new Set(others)).toEqual(new Set(call.slots.small));
  expect(others.length).toBe(call.slots.small.length);
  return seen.map(({ length }) => length);
}

const share = () => call.publish('p000', TrackLabel.ScreenVideo);
const speaker = () => {
  call.grid.viewSettings.setIsEnabled(GridViewSetting.DynamicSlot, true);
  call.speak('p000');
};

// The lengths follow from the places on a page. With the speaker on a phone, four places leave
// three for others, so seven people give 3 + 1, 3 + 1 and 1 + 1 tiles.
test.each<[string, number, boolean, (() => void) | null, number[], RoomType?]>([
  ['25 people', 25, false, null, [12, 12, 1]],
  ['a screen beside 25 people', 25, false, share, [4, 4, 4, 4, 4, 4, 1]],
  ['a phone', 9, true, null, [4, 4, 1]],
  ['a phone with a screen', 7, true, share, [3, 3, 1]],
  ['the speaker on every page of a phone', 7, true, speaker, [4, 4, 2]],
  ['nobody', 0, false, null, []],
  ['a webinar', 7, false, null, [3, 3, 1], RoomType.Webinar],
])('%s', (_, people, isPhone, change, expected, type = RoomType.Lesson) => {
  // The device is mocked before the grid is built, so that its limits are computed for a phone
  // from the start.
  if (isPhone) vi.spyOn(deviceDetector, 'isMobileByUserAgent', 'get').mockReturnValue(true);
  call = new TestGrid(type);
  call.joinMany(people);
  change?.();
  expect(pages()).toEqual(expected);
});

test('an empty page turns back, and a page that exists stays when the window changes', () => {
  call = new TestGrid();
  call.joinMany(25);
  const { pagination, grid } = call;
  pagination.gotoLastPage();
  const [last] = pagination.page.smallSlots;
  expect([pagination.pageNumber, pagination.isLastPage, last!.slotId]).toEqual([2, true, 'p024_camera']);
  // Of 25 people 24 stay, which fill two pages of 12, so page 2 is empty and page 1 takes its
  // place.
  call.leave('p024');
  expect([pagination.pageNumber, pagination.page.smallSlots.length]).toEqual([1, 12]);

  grid.gridComposer.setBounds(340, 500);
  // Four tiles fit now: page 1 is kept, its shift falls from 12 to 4, and 24 people need six
  // pages.
  expect([pagination.pageNumber, pagination.shift, pagination.pagesCount]).toEqual([1, 4, 6]);
  pagination.gotoPage(5);
  grid.gridComposer.setBounds(1280, 720);
  // Page 5 is gone once 12 tiles fit again, so the last of the two pages is taken.
  expect([pagination.pageNumber, pagination.shift]).toEqual([1, 12]);

  // Each visit starts where the one before it ended, so the order of the four matters.
  const visit = (turn: () => void) => (turn(), pagination.pageNumber);
  expect([
    visit(() => pagination.gotoNextPage(false)),
    visit(() => pagination.gotoNextPage()),
    visit(() => pagination.gotoPrevPage(false)),
    visit(() => pagination.gotoPrevPage()),
  ]).toEqual([1, 0, 0, 1]);
});

test('a page with one place is not the speaker’s: everybody can be reached', () => {
  vi.spyOn(deviceDetector, 'isMobileByUserAgent', 'get').mockReturnValue(true);
  call = new TestGrid();
  call.joinMany(6);
  call.grid.gridComposer.setBounds(844, 300);
  share();
  expect(pages()).toEqual([1, 1, 1, 1, 1, 1]);
  speaker();
  // One place on a page leaves none for the dynamic tile, so the speaker changes nothing.
  expect(pages()).toEqual([1, 1, 1, 1, 1, 1]);
});

test('a page that shows the speaker only turns back', () => {
  call = new TestGrid();
  call.joinMany(12);
  speaker();
  call.pagination.gotoLastPage();
  // The dynamic tile takes one of 12 places, so the first page holds eleven people and p011 moves
  // to the second.
  expect(call.pagination.page.smallSlots.map(({ slotId }) => slotId)).toEqual(['dynamic_slot', 'p011_camera']);
  call.leave('p011');
  expect([call.pagination.pageNumber, call.pagination.page.smallSlots.length]).toEqual([0, 12]);
});

test('going to a person turns the page and lets the tile flash', () => {
  // The clock is faked before the tile is highlighted, so that the end of the flash can be reached
  // by advancing it.
  vi.useFakeTimers();
  call = new TestGrid();
  call.joinMany(25);
  const person = call.peers.getPeer('p013')!;
  call.pagination.gotoPeer(person);
  expect([call.pagination.pageNumber, call.pagination.hasPeerOnPage('p013')]).toEqual([1, true]);
  expect(call.slotOf('p013').isHighlighted).toBe(true);
  vi.advanceTimersByTime(750);
  expect(call.slotOf('p013').isHighlighted).toBe(false);

  call.move('p013', SlotViewType.Big);
  call.pagination.gotoFirstPage();
  call.pagination.gotoPeer(person);
  // A big tile is not among the small ones that gotoPeer searches, so the page stays.
  expect(call.pagination.pageNumber).toBe(0);
  call.publish('p020', TrackLabel.ScreenVideo);
  // A shared screen does not count, so p020 is found by another tile.
  expect([call.pagination.hasPeerOnPage('p013', SlotViewType.Big), call.pagination.hasPeerOnPage('p020')]).toEqual([
    true,
    true,
  ]);
});

test('the tile that fills the screen is on the page wherever others push it', () => {
  call = new TestGrid();
  call.joinMany(12);
  const last = call.slotOf('p011');
  call.slots.fullScreen.open(last.slotId);
  share();
  // Twelve people take three pages of four beside the screen, and index 11 falls on page 2.
  expect([call.pagination.pageNumber, call.pagination.page.smallSlots.includes(last)]).toEqual([2, true]);
  call.pagination.setPaginatedSlotsViewType(SlotViewType.Big);
  expect(call.pagination.page.allSlots).toContain(last);
});

test('big and small tiles on pages of their own', () => {
  call = new TestGrid();
  call.joinMany(13);
  call.grid.gridComposer.setBounds(560, 480);
  const { pagination } = call;
  pagination.gotoLastPage();
  share();
  expect(pagination.pageNumber).toBe(0);
  const counts = () => {
    const { allSlots, bigSlots, smallSlots } = pagination.page;
    return [allSlots.length, bigSlots.length, smallSlots.length];
  };
  pagination.setPaginatedSlotsViewType(SlotViewType.Big);
  expect(counts()).toEqual([1, 1, 0]);
  pagination.setPaginatedSlotsViewType(SlotViewType.Small);
  expect(counts()).toEqual([12, 0, 12]);
  pagination.resetPaginatedSlotsViewType();
  // On a mixed page the big tile takes one of the 12 places, which leaves 11 small ones; with
  // pages of their own the small tiles have all 12.
  expect(counts()).toEqual([12, 1, 11]);
});
