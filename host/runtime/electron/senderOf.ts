import { BrowserWindow, webContents, type WebContents, type WebFrameMain } from 'electron';
import type { Sender } from '../runtime.ts';
import { ElectronWindow } from './ElectronWindow.ts';

/** There is no frame any more when its page has gone on meanwhile. */
export function senderOf(frame: WebFrameMain | null): Sender {
  const contents = (frame && webContents.fromFrame(frame)) ?? null;
  return {
    window: windowOf(contents),
    isTopFrame: !!contents && frame === contents.mainFrame,
    origin: frame?.origin ?? '',
  };
}

/** The window whose own page this is. The shell counts a site embedded in the page to the same window. */
export function windowOf(contents: WebContents | null) {
  const window = contents && BrowserWindow.fromWebContents(contents);
  return window?.webContents === contents ? ElectronWindow.of(window!) : undefined;
}
