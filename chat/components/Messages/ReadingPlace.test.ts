/*
 * Checks how a reader's place survives changes of the list: first against new sets of row keys,
 * then by scrolling. Each case scrolls a fresh place before asking it, since its answers depend on
 * the last look.
 */
import { expect, test } from 'vitest';
import { ReadingPlace } from './ReadingPlace.ts';

const look = (place: ReadingPlace, scrollTop: number, row = 0, clientHeight = 100) =>
  place.look({ scrollTop, clientHeight, scrollHeight: 1000 } as Element, row);

test.each([
  ['an older page comes', 'xyabcde', true],
  ['a new message comes', 'abcdef', false],
  ['one above goes', 'bcde', true],
  ['one further down goes', 'abce', false],
  ['the row itself goes', 'abde', true],
  ['everything below goes', 'ab', false],
  ['nothing changes', 'abcde', false],
])('somebody reads the third of five rows: %s', (_, keys, isAbove) => {
  const place = new ReadingPlace([...'abcde']);
  look(place, 200, 2);
  expect(place.isChangedAbove([...keys])).toBe(isAbove);
});

// The list is 1000 high. At 900 nothing is left below; with the height cut to 50 there are 50
// left, yet scrollTop has not fallen. 800 leaves the end, and 890 is back within the tolerance of
// 24.
test('only who scrolls up leaves the end', () => {
  const place = new ReadingPlace(['a']);
  look(place, 900);
  look(place, 900, 0, 50);
  expect([place.isAtEnd, place.take(['a', 'b'])]).toEqual([true, true]);
  look(place, 800);
  expect([place.isAtEnd, place.take(['a', 'b', 'c'])]).toEqual([false, false]);
  look(place, 890);
  expect(place.isAtEnd).toBe(true);
});
