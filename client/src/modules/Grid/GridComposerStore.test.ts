/*
 * Checks which grid template the composer picks for a window and how it shares the space between
 * big and small tiles. compose builds a store for a window, two tile counts and a device, and
 * describeLayout turns the result into a short string, so that whole layouts can be compared as
 * table cells. The later tests cover windows between the template sizes, small numbers of tiles,
 * phones, broken templates, and the CSS for areas and last rows.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { findGridTemplate, gridBesideBigSlots, GridComposerStore, resolveAreas } from './GridComposerStore.ts';
import { gridRootAreasStyle, lastRowCenteringRules } from './gridStyles.ts';

// compose replaces the device getter on a shared object; without this the last mocked device would
// leak into the next test.
afterEach(() => {
  vi.restoreAllMocks();
});

function compose(window: string, big: number, small: number, { isMax = false, isMobile = false } = {}) {
  // Mocked before the store is built, and in force until the next call. Describe each store before
  // composing one for another device.
  vi.spyOn(deviceDetector, 'isMobileDevice', 'get').mockReturnValue(isMobile);
  // A window such as '1024x640' becomes a width of 1024 and a height of 640.
  const [width, height] = window.split('x').map(Number) as [number, number];
  const counts = { bigSlotPeersNumber: big, smallSlotPeersNumber: small };
  return new GridComposerStore({ width, height, isMaxSmallSlotsModeOn: isMax, ...counts });
}

/** Direction and shares of the areas, direction of the big tiles; grid, direction and number of the small ones. */
function describeLayout(composer: GridComposerStore): string {
  const { currentTemplateOptions: options, smallSlotsGridData: grid, maxSmallSlotsOnPage } = composer;
  const big = [options.areasDirection, `${options.bigAreaInPercent}/${options.smallAreaInPercent}`];
  // The last number is the page limit, which need not equal columns times rows: '5x2 row 12' has
  // ten cells and a limit of twelve.
  const small = [`${grid.columns}x${grid.rows}`, options.smallSlotsDirection, maxSmallSlotsOnPage];
  // Without big tiles the shares of the areas mean nothing and are left out, so '3x4 row 12'
  // describes the small grid alone.
  const parts = composer.hasBigSlots ? [...big, options.bigSlotsDirection, ...small] : small;
  return parts.join(' ').replaceAll('column', 'col');
}

/** With ten small tiles, beside: one big | the same in max mode | two big | none | one, on a phone in max mode. */
const layouts = `
  1024x1024 | row 60/40 col 2x4 row 8  | =                        | =                        | 3x4 row 12 | row 60/40 col 2x3 row 3
  1024x800  | row 81/19 col 1x4 col 4  | row 62/38 col 2x4 col 8  | =                        | 4x3 row 12 | row 81/19 col 1x3 col 3
  1024x640  | row 81/19 col 1x4 col 4  | row 62/38 col 2x4 col 8  | col 68/32 row 5x1 row 5  | 4x3 row 12 | row 81/19 col 1x3 col 3
  1024x520  | row 62/38 col 2x4 row 8  | =                        | =                        | 4x3 row 12 | row 62/38 col 2x3 row 3
  1024x480  | row 40/60 col 3x3 row 9  | =                        | =                        | 5x2 row 12 | row 40/60 col 3x3 row 3
  1024x340  | row 40/60 row 4x2 row 8  | =                        | =                        | 5x2 row 12 | row 40/60 row 3x2 row 3
  1024x180  | row 62/38 row 2x1 row 2  | =                        | =                        | 4x1 row 4  | =
  880x1024  | col 75/25 col 5x1 row 5  | col 62/38 col 5x2 row 10 | =                        | 4x3 row 12 | col 75/25 col 3x1 row 3
  880x800   | col 66/34 row 4x1 row 4  | col 58/42 row 4x2 row 8  | =                        | 4x3 row 12 | col 66/34 row 3x1 row 3
  880x640   | row 81/19 col 1x4 col 4  | row 62/38 col 2x4 col 8  | =                        | 4x3 row 12 | row 81/19 col 1x3 col 3
  880x480   | row 81/19 col 1x3 col 3  | row 62/38 col 2x3 col 6  | col 56/44 row 5x1 row 5  | 4x3 row 12 | =
  880x340   | row 81/19 row 1x2 col 2  | row 62/38 row 2x2 col 4  | =                        | 4x2 row 8  | =
  880x180   | row 81/19 row 1x1 col 1  | row 62/38 row 2x1 col 2  | =                        | 4x1 row 4  | =
  560x1024  | col 75/25 col 3x1 row 3  | col 62/38 col 3x2 row 6  | =                        | 3x4 row 12 | =
  560x800   | col 75/25 row 3x1 row 3  | col 56/44 row 3x2 row 6  | row 75/25 col 1x4 col 4  | 3x4 row 12 | =
  560x640   | col 62/38 row 3x1 row 3  | col 56/44 row 3x2 row 6  | row 75/25 col 1x4 col 4  | 3x4 row 12 | =
  560x480   | row 75/25 col 1x4 row 12 | row 56/44 col 2x4 row 12 | col 75/25 row 2x1 row 12 | 4x3 row 12 | row 75/25 col 1x3 row 4
  560x340   | row 75/25 row 1x2 col 2  | =                        | =                        | 2x1 row 2  | =
  560x180   | row 66/34 row 1x1 col 1  | =                        | =                        | 2x1 row 2  | =
  460x480   | row 66/34 col 1x3 col 3  | =                        | =                        | 2x2 row 4  | =
  460x340   | row 66/34 col 1x3 col 3  | =                        | =                        | 2x2 row 4  | =
  460x180   | row 66/34 col 1x1 col 1  | =                        | =                        | 2x1 row 2  | =
  375x480   | col 58/42 row 2x1 row 2  | =                        | =                        | 2x2 row 4  | =
  375x340   | col 58/42 row 2x1 row 2  | =                        | =                        | 2x2 row 4  | =
  375x180   | row 66/34 col 1x1 col 1  | =                        | =                        | 2x1 row 2  | =
  320x480   | col 58/42 row 2x1 row 2  | =                        | =                        | 2x2 row 4  | =
  320x340   | col 58/42 row 2x1 row 2  | =                        | =                        | 2x2 row 4  | =
  320x180   | row 66/34 col 1x1 col 1  | =                        | =                        | 2x1 row 2  | =
`;

/**
 * One array per window: its size first, then the five expected layouts in the order of the table's
 * columns.
 */
const rows = layouts
  .trim()
  .split('\n')
  .map((line) => line.split('|').map((cell) => cell.trim()));

test.each(rows)('%s', (window, oneBig, ...others) => {
  // An equals sign stands for the first layout of its row, not for the cell to its left. For
  // 1024x180, max mode, two big tiles and the phone all expect 'row 62/38 row 2x1 row 2'.
  const [inMaxMode, twoBig, noBig, onPhone] = others.map((layout) => (layout === '=' ? oneBig : layout));
  // The windows of the table are the template sizes themselves, so each row must select its own
  // template and not a neighbour's.
  expect(compose(window!, 1, 10).templateId).toMatch(new RegExp(`^${window}-`));
  // The order has to match the columns of the table. Each store is described as soon as it is
  // composed, while its mocked device still holds.
  expect([
    describeLayout(compose(window!, 1, 10)),
    describeLayout(compose(window!, 1, 10, { isMax: true })),
    describeLayout(compose(window!, 2, 10)),
    describeLayout(compose(window!, 0, 10)),
    describeLayout(compose(window!, 1, 10, { isMax: true, isMobile: true })),
  ]).toEqual([oneBig, inMaxMode, twoBig, noBig, onPhone]);
});

// The template is the largest that fits, by width and then by height: 1023 is one pixel short of
// 1024 and falls to 880, and a height of 479 falls from 480 to 340. Windows smaller than every
// template, even 0x0, get 320x180.
test.each([
  ['1023x640', '880x640'],
  ['1024x479', '1024x340'],
  ['1100x300', '1024x180'],
  ['459x1000', '375x480'],
  ['200x100', '320x180'],
  ['0x0', '320x180'],
])('a window of %s takes the template %s', (window, template) => {
  expect(compose(window, 0, 4).templateId).toMatch(new RegExp(`^${template}-`));
});

// Here the number of tiles or the device changes the result. Three small tiles beside a big one
// take three rows where four take four. Max mode widens the small area for ten tiles at 1024x640,
// but four still fit the narrow one. A pair stands side by side on a desktop and one above the
// other on an upright phone, where five tiles get a page of four.
test.each([
  ['few tiles leave a row out', '1280x720', 1, 3, {}, 'row 81/19 col 1x3 col 3'],
  ['max mode waits until it is needed', '1280x720', 1, 4, { isMax: true }, 'row 81/19 col 1x4 col 4'],
  ['only big tiles take it all', '1280x720', 1, 0, {}, 'row 100/0 col 0x0 col 0'],
  ['the smallest special grid that holds them', '1100x300', 1, 1, {}, 'row 81/19 row 1x1 row 1'],
  ['one person', '1280x720', 0, 1, {}, '1x1 row 12'],
  ['a pair', '1280x720', 0, 2, {}, '2x1 row 12'],
  ['a phone held upright', '390x700', 0, 5, { isMobile: true }, '2x2 row 4'],
  ['a pair on it', '390x700', 0, 2, { isMobile: true }, '1x2 row 2'],
  ['a phone lying', '700x390', 0, 3, { isMobile: true }, '2x2 row 4'],
  ['a very flat one', '900x200', 0, 9, { isMobile: true }, '4x1 row 4'],
])('%s', (_, window, big, small, device, expected) => {
  expect(describeLayout(compose(window, big, small, device))).toBe(expected);
});

test('a broken template is told, not drawn', () => {
  // The messages are matched as written, so rewording them in the store breaks this test.
  expect(broken('row')).toThrow('Row areas direction should has rows property');
  expect(broken('column')).toThrow('Column areas direction should has columns property');
  expect(() => findGridTemplate({ width: 1, height: 2 }, [])).toThrow('No grid template for 1x2');
});

test('a last row that is not full stands in the middle', () => {
  expect(columnsOf(11, 4)).toEqual([
    [8, '2 / span 2'],
    [9, '4 / span 2'],
    [10, '6 / span 2'],
  ]);
  // A full last row, twelve tiles in four columns, needs no rules, and neither does a single
  // column.
  expect([columnsOf(12, 4), columnsOf(3, 1)]).toEqual([[], []]);
});

test('the areas stand as the template says', () => {
  const { currentTemplateOptions } = compose('1280x720', 2, 10);
  const panels = { isSpeakerPanelOn: false, isRaisedHandsPanelOn: false, hasSeveralHybridPages: false };
  // The gap of 8 is split between the two areas: each gives up 4px, so 68% and 32% plus the gap
  // fill the height exactly.
  const areas = { ...currentTemplateOptions, ...panels, gap: 8, hasBigSlots: true, hasSmallSlots: true };
  expect(gridRootAreasStyle(areas)).toEqual({
    gridTemplateColumns: 'minmax(0, 1fr)',
    gridTemplateRows: 'calc(68% - 4px) calc(32% - 4px)',
  });
});

/**
 * The empty pattern has neither rows nor columns, so either direction lacks what it needs. A
 * function is returned because toThrow has to make the call itself to catch the error.
 */
function broken(areasDirection: 'row' | 'column') {
  const options = { areasDirection, areasDistribution: { big: 75, small: 25 }, withBigSlotSmallGridPattern: {} };
  return () => gridBesideBigSlots(resolveAreas(options, 3, false), 3);
}

function columnsOf(count: number, columns: number) {
  const rules = lastRowCenteringRules('row', { columns, rows: 3 }, count);
  // Only the index and the column placement are compared; other properties of the style may change
  // freely.
  return [...rules].map(([index, style]) => [index, style.gridColumn]);
}
