/*
 * Runs BrowserPermissions against a stubbed navigator, once with a browser that knows only the
 * microphone and once with the local storage switch set.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { BrowserPermissions } from './permissions.ts';

afterEach(() => vi.unstubAllGlobals());

test('the page hears of every permission that the browser answers for', async () => {
  // Every query returns this one object, so a new state reaches both the change listener and
  // isPermissionDenied.
  const microphone = Object.assign(new EventTarget(), { state: 'prompt' });
  const query = async ({ name }: { name: string }) => {
    if (name === 'camera') throw new TypeError('Unknown name');
    return microphone;
  };
  vi.stubGlobal('navigator', { permissions: { query } });
  const warn = vi.spyOn(logger, 'warn').mockImplementation(() => {});
  const permissions = new BrowserPermissions();
  const changes: string[] = [];
  const stop = permissions.notifyPermissionsChanged(['camera', 'microphone'], (name, state) =>
    changes.push(`${name} ${state}`),
  );
  // Watching starts asynchronously. Once the camera's refusal has been logged, the microphone's
  // listener is in place too, and the event below is not missed.
  await vi.waitFor(() => expect(warn).toHaveBeenCalledTimes(1));

  microphone.state = 'denied';
  microphone.dispatchEvent(new Event('change'));
  expect(changes).toEqual(['microphone denied']);
  expect(await permissions.isPermissionDenied('microphone')).toBe(true);

  stop();
  microphone.dispatchEvent(new Event('change'));
  expect(changes).toHaveLength(1);
});

test('switched off, it answers nothing', async () => {
  vi.stubGlobal('navigator', { permissions: { query: async () => ({ state: 'granted' }) } });
  // Answers for any key, so the switch counts as set although query exists.
  vi.stubGlobal('localStorage', { getItem: () => 'true' });
  const permissions = new BrowserPermissions();
  expect(permissions.isAPISupported).toBe(false);
  await expect(permissions.hasCameraPermission()).rejects.toThrow('Browser permissions API is not supported');
  // This method throws at once instead of rejecting, hence the wrapping function.
  expect(() => permissions.notifyPermissionsChanged(['camera'], () => {})).toThrow('not supported');
});
