/*
 * Plays one row of clicks through toggleSubPanel and checks the open list after each of them.
 */
import { expect, test } from 'vitest';
import { type SubPanel, toggleSubPanel } from './subPanels.ts';

test('panels open one under the other, and the people alone', () => {
  const clicks: SubPanel[] = ['annotations', 'reactions', 'annotations', 'users', 'grid', 'users', 'users'];
  let opened: readonly string[] = [];
  // Each click starts from the list the one before has left. The second 'annotations' closes only
  // itself and leaves 'reactions'.
  const seen = clicks.map((panel) => (opened = toggleSubPanel(opened, panel)).join('+'));
  expect(seen).toEqual(['annotations', 'annotations+reactions', 'reactions', 'users', 'grid', 'users', '']);
});
