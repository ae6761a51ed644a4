// @vitest-environment happy-dom
import { EventEmitter } from 'node:events';
import type { BrowserWindow } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';
import { ElectronWindow } from './ElectronWindow.ts';

// The pointer stands still at 110, 220 on the screen, so each report to the page has the same
// place.
vi.mock('electron', () => ({ screen: { getCursorScreenPoint: () => ({ x: 110, y: 220 }) } }));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['linux', [[10, 20]]],
  ['win32', []],
] as const)('%s: the page of a window that lets clicks through hears of the pointer: %j', async (platform, heard) => {
  // Has to come before the window starts its interval, or that would run on the real clock.
  vi.useFakeTimers();
  vi.stubGlobal('process', { ...process, platform });
  const page = Object.assign(new EventEmitter(), {
    isDestroyed: () => false,
    // oxlint-disable-next-line no-new-func -- as the shell runs it in the page
    executeJavaScript: async (script: string) => new Function(script)(),
  });
  const shown = Object.assign(new EventEmitter(), {
    webContents: page,
    isDestroyed: () => false,
    setIgnoreMouseEvents: () => {},
    // The content begins at 100, 200, so the page should hear 110 − 100 = 10 and 220 − 200 = 20.
    getContentBounds: () => ({ x: 100, y: 200, width: 300, height: 200 }),
  });
  const moves: number[][] = [];
  addEventListener('mousemove', ({ clientX, clientY }) => moves.push([clientX, clientY]));

  const window = ElectronWindow.of(shown as unknown as BrowserWindow);
  window.setClickThrough(true, true);
  // Exactly one interval long, which makes one report on Linux. On Windows the shell forwards the
  // moves itself, so no timer runs.
  vi.advanceTimersByTime(100);
  window.setClickThrough(false);
  // Time for five more reports. The list stays as it was only if switching off has stopped the
  // timer.
  vi.advanceTimersByTime(500);
  expect(moves).toEqual(heard);
});
