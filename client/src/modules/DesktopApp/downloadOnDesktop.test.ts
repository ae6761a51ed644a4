import { expect, test, vi } from 'vitest';
import type { DesktopApi, DownloadResult } from '#bridge/types.ts';
import { showSuccessNotice } from '#ui-kit/toasts.tsx';
import { downloadOnDesktop } from './downloadOnDesktop.ts';

vi.mock('#ui-kit/toasts.tsx', () => ({ showSuccessNotice: vi.fn() }));

test('every saved file is told of once, whatever was cancelled before', async () => {
  let listeners: ((file: DownloadResult) => void)[] = [];
  const host = {
    downloadFileByUrl: async () => {},
    onDownloadComplete: (listener: (file: DownloadResult) => void) => void listeners.push(listener),
  } as unknown as DesktopApi;
  const complete = (filename: string) => {
    const told = listeners;
    listeners = [];
    for (const listener of told) listener({ path: `/${filename}`, filename });
  };

  for (const address of ['cancelled', 'first', 'second']) await downloadOnDesktop(host, address);
  complete('first');
  expect(showSuccessNotice).toHaveBeenCalledTimes(1);
  complete('second');
  expect(showSuccessNotice).toHaveBeenCalledTimes(2);
});
