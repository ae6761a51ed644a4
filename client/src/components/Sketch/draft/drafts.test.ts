/*
 * Checks the arithmetic of drafts without rendering anything: from press and pointer to a box,
 * from one surface size or handle position to another, and from a box to the stored fractions. The
 * expected numbers include the frame of 4 on each side.
 */
import { expect, test } from 'vitest';
import { createDraftGeometry, resizeDraftGeometry, scaleDraftGeometry } from './draftGeometry.ts';
import { convertDraftToPrimitive, type DraftState } from './draftStates.ts';

const figure = { defaultSize: { width: 80, height: 60 }, minSize: { width: 20, height: 20 }, contentInset: 4 };
const bounds = { width: 300, height: 200 };

// In the third case the pointer is 50 left and 60 above the press, so x is 100 - 50 - 4 = 46 and
// the width 50 + 8 = 58. In the last one the pointer is first held to (296, 4), 4 inside the
// surface.
test.each([
  ['a click makes a box of its usual size', [10, 10], [12, 12], [10, 10, 80, 60, 'topLeftToBottomRight']],
  ['a click at the corner keeps the box inside', [295, 195], [295, 195], [220, 140, 80, 60, 'topLeftToBottomRight']],
  ['press and pointer are the corners of the figure', [100, 100], [50, 40], [46, 36, 58, 68, 'bottomRightToTopLeft']],
  ['a short way makes the smallest box', [100, 100], [95, 101], [84, 96, 20, 20, 'topRightToBottomLeft']],
  ['a pointer outside stays at the edge', [250, 50], [900, -90], [246, 0, 54, 54, 'bottomLeftToTopRight']],
])('%s', (_, [startX, startY], [x, y], [left, top, width, height, direction]) => {
  const box = createDraftGeometry({ x: startX!, y: startY! }, { x: x!, y: y! }, { ...figure, bounds });
  expect(box).toEqual({ x: left, y: top, width, height, direction });
});

test('a box follows its surface and never leaves it', () => {
  const box = { x: 200, y: 100, width: 60, height: 50 };
  const half = { width: 150, height: 200 };
  expect(scaleDraftGeometry(box, bounds, half, { width: 40, height: 20 })).toMatchObject({ x: 100, width: 40 });
  // The width scales to 6, is raised to the minimum of 40 and then cut to 30: the surface wins
  // over the minimum size.
  expect(scaleDraftGeometry(box, bounds, { width: 30, height: 200 }, { width: 40, height: 20 })).toMatchObject({
    x: 0,
    width: 30,
  });
  const pull = (handle: 'nw' | 'e', x: number, y: number) =>
    resizeDraftGeometry(box, handle, { x, y }, bounds, figure.minSize);
  // The right side stays at 260, so the left one stops at 260 - 20 = 240; the top stops at 0.
  expect(pull('nw', 500, -500)).toEqual({ x: 240, y: 0, width: 20, height: 150 });
  expect(pull('e', 500, 40)).toEqual({ ...box, width: 100 });
});

/**
 * Less the frame this is 200 by 100 at (100, 50), a round 0.2 and 0.1 of the 1000 by 500 content
 * used below.
 */
const geometry = { x: 96, y: 46, width: 208, height: 108 };
const ink = { strokeColor: '#f00', strokeWidth: 10 };
const line = { type: 'line', color: '#f00', strokeWidth: 8 } as const;
const note = { type: 'textBox', fontSize: 20, lineHeight: 24, lines: ['Hi'], color: '#000', bgColor: '#ff0' } as const;

test.each<[string, DraftState, object | null]>([
  [
    'a figure',
    { type: 'figureBox', figureType: 'ellipse', geometry, ...ink },
    { x: 0.1, y: 0.1, width: 0.2, height: 0.2, strokeWidth: 0.01 },
  ],
  [
    'a figure without an inside',
    { type: 'figureBox', figureType: 'ellipse', geometry: { ...geometry, width: 8 }, ...ink },
    null,
  ],
  [
    'a level line, by its ends',
    { ...line, arrowheads: 'none', geometry: { x: 90, y: 40, width: 220, height: 20 } },
    { x: 0.1, y: 0.1, width: 0.2, height: 0, direction: 'topLeftToBottomRight' },
  ],
  ['a line that has no width', { ...line, strokeWidth: 0, arrowheads: 'end', geometry }, null],
  ['a note', { ...note, geometry }, { x: 0.1, y: 0.1, fontSize: 0.04, lineHeight: 0.048, rotation: 0 }],
])('%s is stored in fractions of the content', (_, state, expected) => {
  // Stroke widths are divided by the content's width, 10 / 1000 = 0.01, but font sizes by its
  // height, 20 / 500 = 0.04.
  const primitive = convertDraftToPrimitive(state, { width: 1000, height: 500 });
  if (expected) expect(primitive?.data).toMatchObject(expected);
  else expect(primitive).toBeNull();
});
