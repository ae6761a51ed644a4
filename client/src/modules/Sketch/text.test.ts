/*
 * Checks how notes and name labels are measured, shortened and placed, with a fake canvas context
 * in place of a real one. Its widths follow from the font that is set on it, so expected sizes can
 * be worked out by hand. Its count of measurements tells whether a layout was measured or came
 * from the cache.
 */
import { expect, test } from 'vitest';
import { fitText, resolveCanvasLabels } from './canvasLabels.ts';
import type { DrawerRecord, TextBoxData } from './drawingModel.ts';
import { fitTextLayout, getTextLayout } from './textLayout.ts';

/** A font whose every character is as wide as half its size. */
function createContext() {
  const context = {
    font: '10px mono',
    measured: 0,
    measureText(text: string) {
      const size = Number.parseFloat(context.font);
      context.measured += 1;
      return {
        width: ([...text].length * size) / 2,
        actualBoundingBoxAscent: size * 0.7,
        actualBoundingBoxDescent: size * 0.1,
        fontBoundingBoxAscent: size * 0.8,
        fontBoundingBoxDescent: size * 0.2,
      };
    },
  };
  return context as typeof context & CanvasRenderingContext2D;
}

test.each([
  ['stays as large as it was made', { width: 300, height: 100 }, 20, 24],
  ['shrinks with its line height when too wide', { width: 50, height: 100 }, 10, 12],
])('the text of a note %s', (_, box, fontSizePx, lineHeightPx) => {
  // Ten characters at 20px are 100 wide, so a box of 50 gives a scale of 0.5: 10px text on 12px
  // lines, which fits exactly and ends the loop.
  const layout = fitTextLayout(createContext(), ['0123456789', ''], box, 20, 24);
  expect(layout).toMatchObject({ fontSizePx, lineHeightPx });
});

test('a note is measured once for each of its last two sizes', () => {
  const context = createContext();
  const entry = { data: { lines: ['Hello'] } as unknown as TextBoxData };
  const isMeasuredAt = (size: number) => {
    context.measured = 0;
    getTextLayout(context, entry, { width: 300, height: 100 }, size, size);
    return context.measured > 0;
  };
  // 20.001 shares the key of 20, as keys keep two decimals. 40 then pushes out 20, although it was
  // just read: a hit does not renew an entry.
  expect([20, 30, 20.001, 20, 40, 30, 20].map(isMeasuredAt)).toEqual([true, true, false, false, true, false, true]);
});

test.each([
  ['Anna', 'Anna'],
  ['0123456789', '0123456789'],
  ['0123456789A', '012345678…'],
  ['👋👋👋👋👋👋👋👋👋👋👋', '👋👋👋👋👋👋👋👋👋…'],
])('the name %s is shown as %s', (name, expected) => {
  // At 10px a character is 5 wide, so ten fit into 50, the ellipsis included.
  expect(fitText(createContext(), name, 50)).toBe(expected);
});

const record = (fields: Partial<DrawerRecord>): DrawerRecord => ({
  entries: [],
  currentIndex: 0,
  name: '',
  ...fields,
});

test('every drawer with a name and something to be seen has one label', () => {
  const drawers = new Map([
    ['anna', record({ name: 'Anna', labelAnchor: { x: 10, y: 20, align: 'center' } })],
    ['boris', record({ name: 'Boris' })],
    ['clara', record({ labelAnchor: { x: 1, y: 2, align: 'center' } })],
    ['dan', record({ name: 'Dan', labelAnchor: { x: 10, y: 20, align: 'right', valign: 'bottom' } })],
  ]);
  // Boris has no anchor and Clara no name, so neither gets a label.
  expect(resolveCanvasLabels(drawers, (_, name) => name)).toEqual([
    { text: 'Anna', x: 40, y: 50, align: 'center', valign: 'middle' },
    { text: 'Dan', x: 10, y: 16, align: 'right', valign: 'bottom' },
  ]);
});
