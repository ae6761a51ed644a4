/*
 * Checks how a saved window place is fitted to a display, and what the state service writes to its
 * file as a window changes. The second test drives a fake window through a real file in the
 * runtime's data folder.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { LogFile, LoggerComponent } from '../app/LoggerComponent.ts';
import { clampInto } from '../screen/frameBounds.ts';
import { MainWindowStateService } from './MainWindowStateService.ts';
import { FakeRuntime, FakeWindow } from '../runtime/fakeRuntime.ts';

const area = { x: -1000, y: 25, width: 1000, height: 700 };

// The area lies left of the origin and its right edge is at 0, so a window 500 wide stops at x =
// -500.
test.each([
  ['inside it stays', [-900, 100, 500, 400], [-900, 100, 500, 400]],
  ['off to the right it comes to the edge', [4000, 100, 500, 400], [-500, 100, 500, 400]],
  ['above and left of it likewise', [-5000, -50, 500, 400], [-1000, 25, 500, 400]],
  ['larger than the display it shrinks to it', [-900, 100, 3000, 2000], [-1000, 25, 1000, 700]],
])('%s', (_, saved, fitted) => expect(clampInto(rectangle(saved), area)).toEqual(rectangle(fitted)));

test('records what happens to the window unless it is locked, and keeps what else the file holds', () => {
  const runtime = new FakeRuntime();
  const file = join(runtime.userDataFolder, 'main-window-state.json');
  // A malformed `x` makes the whole bounds count as absent, while the unknown `later` must survive
  // the next write.
  writeFileSync(file, '{"later":1,"bounds":{"x":"left"}}');
  const state = new MainWindowStateService(
    new LoggerComponent(new LogFile(join(runtime.userDataFolder, 'log'))),
    runtime,
  );
  expect([state.bounds, state.isMaximized]).toEqual([undefined, false]);

  const window = new FakeWindow('');
  state.register(window);
  window.setBounds(rectangle([10, 20, 800, 600]));
  window.maximize();
  state.lock();
  window.unmaximize();
  window.setBounds(rectangle([0, 0, 300, 100]));
  state.unlock();

  // The text is compared exactly, so key order matters too. Unlocking must not record what
  // happened under the lock.
  const saved = '{"later":1,"bounds":{"x":10,"y":20,"width":800,"height":600},"isMaximized":true}';
  expect(readFileSync(file, 'utf8')).toBe(saved);
});

function rectangle([x = 0, y = 0, width = 0, height = 0]: number[]) {
  return { x, y, width, height };
}
