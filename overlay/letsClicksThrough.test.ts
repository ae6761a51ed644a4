/*
 * Checks when clicks pass the frame: a free one keeps them, a pinned or maximised one lets them
 * through, and the buttons stay usable.
 */
import { expect, test } from 'vitest';
import { letsClicksThrough } from './letsClicksThrough.ts';

const buttons = { left: 0, top: 0, right: 76, bottom: 40 };
const free = { isPinned: false, isMaximized: false, isDrawing: false };

// The buttons end at 76 and 40, and a pointer exactly there still counts as on them.
test.each([
  ['a free frame takes every click', free, { clientX: 300, clientY: 200 }, false],
  ['a pinned frame lets clicks through', { ...free, isPinned: true }, { clientX: 300, clientY: 200 }, true],
  ['a maximised one too, wherever the pointer is', { ...free, isMaximized: true }, undefined, true],
  [
    'its buttons can be pressed, their edge included',
    { ...free, isDrawing: true },
    { clientX: 76, clientY: 40 },
    false,
  ],
])('%s', (_, frame, pointer, isThrough) => expect(letsClicksThrough(frame, buttons, pointer)).toBe(isThrough));
