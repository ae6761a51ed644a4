import { BrowserWindow, webContents, type WebFrameMain } from 'electron';
import type { Sender } from '../runtime.ts';
import { ElectronWindow } from './ElectronWindow.ts';

/** There is no frame any more when its page has gone on meanwhile. */
export function senderOf(frame: WebFrameMain | null): Sender {
  const contents = frame && webContents.fromFrame(frame);
  const window = contents && BrowserWindow.fromWebContents(contents);
  return {
    window: window ? ElectronWindow.of(window) : undefined,
    isTopFrame: !!contents && frame === contents.mainFrame,
    origin: frame?.origin ?? '',
  };
}
