import type { BrowserWindow, BrowserWindowConstructorOptions } from 'electron';
import type { LayerOptions } from '../runtime.ts';

/** How the shell makes a window that is only a layer over the screen. */
export const layerOptions = ({
  isResizable,
  isFocusable,
  minimumSize,
}: LayerOptions): BrowserWindowConstructorOptions => ({
  show: false,
  frame: false,
  titleBarStyle: 'hidden',
  transparent: true,
  hasShadow: false,
  roundedCorners: false,
  skipTaskbar: true,
  fullscreenable: false,
  enableLargerThanScreen: true,
  resizable: isResizable,
  focusable: isFocusable,
  // A layer seldom is the active window, and macOS would take each press only as a wish to make it so.
  acceptFirstMouse: true,
  ...(minimumSize && { minWidth: minimumSize.width, minHeight: minimumSize.height }),
});

export function showLayer(window: BrowserWindow) {
  if (process.platform === 'win32') {
    // The system gives the window an entry again each time.
    window.on('show', () => window.setSkipTaskbar(true));
    window.on('focus', () => window.setSkipTaskbar(true));
  }
  if (process.platform === 'darwin') {
    window.webContents.once('did-finish-load', () => {
      window.setHiddenInMissionControl(true);
      window.setWindowButtonVisibility(false);
    });
  }
  window.showInactive();
}
