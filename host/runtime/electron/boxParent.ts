import { BrowserWindow } from 'electron';

const isMac = process.platform === 'darwin';

const page = `<!doctype html>
<style>body { background: white } @media (prefers-color-scheme: dark) { body { background: black } }</style>`;

/** A native box shows above everything only if the window that it belongs to does. Nothing of this one is seen. */
export function createBoxParent(title?: string) {
  const window = new BrowserWindow({
    width: 0,
    height: 0,
    minimizable: false,
    maximizable: false,
    closable: false,
    resizable: false,
    alwaysOnTop: true,
    center: true,
    skipTaskbar: true,
    frame: false,
    hasShadow: false,
    opacity: 0,
    ...(title && { title }),
    ...(!isMac && { type: 'toolbar' }),
  });
  window.setAlwaysOnTop(true, 'pop-up-menu');
  if (isMac) {
    window.setWindowButtonVisibility(false);
    window.setHiddenInMissionControl(true);
  } else {
    window.setSize(0, 0);
    window.setPosition(0, 0);
    window.removeMenu();
    window.setMenuBarVisibility(false);
  }
  window.loadURL(`data:text/html;charset=utf-8,${encodeURIComponent(page)}`).catch(() => {
    // The box has closed before.
  });
  return window;
}
