/*
 * Follows one updater through its checks: the quiet one at the start, the one forced by a 410, and
 * a retry by hand. The fake host only records the callbacks it is given, so the test itself
 * decides how a check ends.
 */
import axios from 'axios';
import { expect, test, vi } from 'vitest';
import { DesktopAppUpdaterStore } from './DesktopAppUpdaterStore.ts';

test('a version that the service no longer answers is updated without asking, and can be tried again', async () => {
  const checkForUpdates = vi.fn();
  vi.stubGlobal('desktopApi', { checkForUpdates });
  // Read at each request, so a later assignment changes the next answer.
  let status = 410;
  const api = axios.create({
    adapter: async (config) => {
      const response = { config, status, statusText: '', headers: {}, data: null };
      throw new axios.AxiosError('Refused', undefined, config, null, response);
    },
  });
  const updater = new DesktopAppUpdaterStore(api);
  expect(() => updater.tryCheckUpdates()).toThrow('DesktopAppUpdater is not ready');

  updater.init();
  updater.init();
  expect(checkForUpdates.mock.calls).toEqual([[expect.objectContaining({ shouldAskToUpdate: true })]]);
  // This check shows no progress, so finding no update is no error.
  checkForUpdates.mock.calls[0]![0].onUpdateNotAvailable();
  expect(updater.error).toBeUndefined();
  checkForUpdates.mock.calls[0]![0].onError(new Error('No feed'));
  // Only 410 starts a check; a 404 just fails for its caller.
  status = 404;
  await expect(api.get('/rooms')).rejects.toThrow('Refused');
  expect(updater.shouldShowUpdateProgress).toBe(false);

  status = 410;
  await expect(api.get('/rooms')).rejects.toThrow('Refused');
  expect(checkForUpdates).toHaveBeenCalledTimes(2);
  const host = checkForUpdates.mock.calls[1]![0];
  expect(host.shouldAskToUpdate).toBe(false);
  expect(updater).toMatchObject({ shouldShowUpdateProgress: true, error: undefined, progress: undefined });
  // Percentages are rounded: 37.6 becomes 38.
  host.onDownloadProgress(37.6);
  expect(updater.progress).toBe(38);
  host.onError(new Error('Disk full'));

  updater.tryCheckUpdates();
  expect(updater).toMatchObject({ shouldShowUpdateProgress: true, error: undefined, progress: undefined });
  // Here progress is shown, so the lack of an update becomes an error.
  checkForUpdates.mock.calls[2]![0].onUpdateNotAvailable();
  expect(updater).toMatchObject({ shouldShowUpdateProgress: true, error: expect.any(Error) });
});
