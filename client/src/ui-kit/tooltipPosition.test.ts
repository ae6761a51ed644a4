/*
 * Runs positionTooltip over a table of triggers in a 1000 by 600 window. Each row lays its changes
 * over the shared rules, and toMatchObject compares just the fields that the row names.
 */
import { expect, test } from 'vitest';
import { positionTooltip } from './tooltipPosition.ts';

const viewport = { width: 1000, height: 600 };
const box = { width: 100, height: 40 };
const middle = { left: 450, top: 300, width: 60, height: 20 };
const atBottom = { ...middle, top: 560 };
const atLeftEdge = { ...middle, left: 0 };
const rules = {
  placement: 'bottom',
  flip: true,
  keepInsideViewport: false,
  constrainVerticalHeight: false,
  viewportPadding: 0,
} as const;

// In the first row the trigger's centre is 450 + 30 = 480, so the box starts at 480 - 50 = 430 and
// its top is 300 + 20 + 10 = 330. With the trigger at 560 the room below is 600 - 560 - 20 - 10 =
// 10, less than the 40 needed.
test.each([
  ['stands centred below', middle, {}, { side: 'bottom', left: 430, top: 330, arrow: 50 }],
  ['starts where its trigger starts', middle, { placement: 'top-start' }, { side: 'top', left: 450, top: 250 }],
  ['flips where there is no room', atBottom, {}, { side: 'top', top: 510 }],
  ['stays below when told to', atBottom, { flip: false }, { side: 'bottom', top: 590 }],
  ['gives way to the edge, its arrow still points at the trigger', atLeftEdge, {}, { left: 0, arrow: 30 }],
  ['leaves the window with its trigger', { ...middle, left: -400 }, {}, { left: -340 }],
  ['stays in the window without it', { ...middle, left: -400 }, { keepInsideViewport: true }, { left: 0 }],
  ['takes the side with the most room', atBottom, { placement: 'auto' }, { side: 'top' }],
  [
    'is cut to the room that is left, never below nothing',
    { ...middle, top: 595 },
    { flip: false, constrainVerticalHeight: true },
    { availableHeight: 0 },
  ],
] as const)('%s', (_, trigger, changes, expected) => {
  expect(positionTooltip(trigger, box, viewport, { ...rules, ...changes })).toMatchObject(expected);
});
