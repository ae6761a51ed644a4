// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { isByKey } from './isByKey.ts';

test.each([
  ['a key right after a press of the mouse', ['mousedown', 'keydown'], 0, true],
  ['the space bar, let go while the mouse is down', ['keydown', 'mousedown', 'keyup'], 0, true],
  ['the mouse right after a key', ['keydown', 'keyup', 'mousedown'], 1, false],
  ['a screen reader whose own keys the page hears', ['keydown', 'mousedown'], 0, false],
])('%s', (_, presses, detail, expected) => {
  // The module remembers the latest press from one case to the next, so each row sends its own.
  // With a count of 0 the last event alone decides.
  for (const type of presses) document.body.dispatchEvent(new Event(type, { bubbles: true }));
  expect(isByKey({ detail })).toBe(expected);
});
