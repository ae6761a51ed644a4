/*
 * Checks that bar and menu complement each other at widths on and just beside the limits. The
 * rules are evaluated for a given width without a browser, by a small reader of their media
 * queries.
 */
import { expect, test } from 'vitest';
import { getToolbarHideRules } from './getToolbarHideRules.ts';

/**
 * The order has to be that of the widths table, since toEqual compares arrays by position.
 */
const all = ['gridView', 'polls', 'announcements', 'users', 'demo', 'settings', 'chat'];

test.each([
  ['others', 741, []],
  ['others', 740, ['gridView', 'polls']],
  ['others', 680, ['gridView', 'polls', 'announcements']],
  ['others', 630, ['gridView', 'polls', 'announcements', 'users']],
  ['others', 567, ['gridView', 'polls', 'announcements', 'users', 'demo']],
  ['others', 460, ['gridView', 'polls', 'announcements', 'users', 'demo', 'chat']],
  ['webinar guest', 569, ['announcements', 'users']],
  ['webinar guest', 568, ['gridView', 'polls', 'announcements', 'users']],
  ['webinar guest', 567, ['gridView', 'polls', 'announcements', 'users', 'demo', 'settings']],
])('%s at %i px: what leaves the bar stands in the menu, and nothing else does', (who, width, inMenu) => {
  const isGuest = who === 'webinar guest';
  const hiddenBy = (isMaxWidth: boolean) =>
    getToolbarHideRules(isMaxWidth, isGuest)
      .filter(({ media }) => matches(media, width))
      .map(({ control }) => control);
  expect(hiddenBy(true)).toEqual(inMenu);
  // At 680 px the menu hides users, demo, settings and chat for others, which leaves the three
  // that the bar has dropped.
  expect(all.filter((control) => !hiddenBy(false).includes(control as never))).toEqual(inMenu);
});

function matches(media: string, width: number) {
  if (media === 'all') return true;
  // Any other form of query makes exec return null, and the destructuring throws, so the test
  // fails instead of passing unnoticed.
  const [, bound, pixels] = /^\((min|max)-width: (\d+)px\)$/.exec(media)!;
  return bound === 'max' ? width <= Number(pixels) : width >= Number(pixels);
}
