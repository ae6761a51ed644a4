/*
 * Runs downloads against a fake host that, like the application, drops its listeners after one
 * file. Whether downloads are followed is kept in the module, so both tests share it: the first
 * one registers the listener.
 */
import { expect, test, vi } from 'vitest';
import type { DesktopApi, DownloadResult } from '#bridge/types.ts';
import { showErrorNotice, showSuccessNotice } from '#ui-kit/toasts.tsx';
import { downloadOnDesktop } from './downloadOnDesktop.ts';

vi.mock('#ui-kit/toasts.tsx', () => ({ showErrorNotice: vi.fn(), showSuccessNotice: vi.fn() }));

test('every saved file is told of once, whatever was cancelled before', async () => {
  let listeners: ((file: DownloadResult) => void)[] = [];
  const host = {
    downloadFileByUrl: async () => {},
    onDownloadComplete: (listener: (file: DownloadResult) => void) => void listeners.push(listener),
  } as unknown as DesktopApi;
  const complete = (filename: string) => {
    // The list is swapped before anybody is told, because a listener registers again while it
    // runs; pushing into the array being walked would never end.
    const told = listeners;
    listeners = [];
    for (const listener of told) listener({ path: `/${filename}`, filename });
  };

  // Three downloads share one listener. With one for each, the first file would bring three
  // notices.
  for (const address of ['cancelled', 'first', 'second']) await downloadOnDesktop(host, address);
  complete('first');
  expect(showSuccessNotice).toHaveBeenCalledTimes(1);
  complete('second');
  expect(showSuccessNotice).toHaveBeenCalledTimes(2);
});

test('a file that can’t be saved is told of until the person closes the notice', async () => {
  const downloadFileByUrl = () => Promise.reject(new Error('The server answered with 404'));
  await downloadOnDesktop({ downloadFileByUrl, onDownloadComplete: () => {} } as unknown as DesktopApi, 'gone');
  expect(showErrorNotice).toHaveBeenCalledWith(expect.anything(), { autoClose: false });
});
