/*
 * Imports the device flags anew for each faked navigator and window, because they are worked out
 * once, when their module is first loaded.
 */
import { expect, test, vi } from 'vitest';

test.each([
  ['a tablet that asks for the pages of computers', {}, true],
  ['a laptop with a touch screen', { getDisplayMedia() {} }, false],
])('%s', async (_, mediaDevices, isMobile) => {
  vi.stubGlobal('navigator', { userAgent: '', maxTouchPoints: 5, mediaDevices });
  Object.assign(globalThis, { innerWidth: 1280, innerHeight: 800 });
  vi.resetModules();
  expect((await import('./device.ts')).isMobileDevice).toBe(isMobile);
});
