// @ts-check
import { EventEmitter } from 'node:events';

// As much of the shell's module as lets the built program start, and a page shown in a web view ask for something.

/**
 * Whatever is called on it and not given does nothing.
 * @param {Record<string, any>} own
 * @returns {any}
 */
const quiet = (own = {}) =>
  new Proxy(Object.assign(new EventEmitter(), own), {
    get: (target, name, receiver) => (name in target ? Reflect.get(target, name, receiver) : () => undefined),
  });

const newSession = () =>
  quiet({
    webRequest: quiet(),
    protocol: quiet({
      /** @param {string} scheme @param {Function} answer */
      handle: (scheme, answer) => (served[scheme] = answer),
    }),
    /** @param {Function} answer */
    setPermissionRequestHandler(answer) {
      this.answer = answer;
    },
  });

/** By scheme. */
export const served = /** @type {Record<string, Function>} */ ({});

/** A page with its session, known to the application as the shell makes it known. */
export function openPage(address = '') {
  const contents = quiet({
    getURL: () => contents.address,
    address,
    mainFrame: {},
    /** @param {Function} answer */
    setWindowOpenHandler(answer) {
      this.answerOpen = answer;
    },
  });
  app.emit('web-contents-created', {}, contents);
  return contents;
}

/** A web view shows a page in a session of its own. */
export function openWebView(address = '') {
  const own = newSession();
  app.emit('session-created', own);
  return Object.assign(openPage(address), { session: own });
}

Object.assign(process, {
  resourcesPath: process.cwd(),
  getSystemVersion: () => '1',
  getSystemMemoryInfo: () => ({ total: 1, free: 1 }),
});

export const app = quiet({
  isPackaged: true,
  getVersion: () => '1.0.0',
  getName: () => 'Vortaxel',
  getPath: () => process.env.DATA_FOLDER,
  getAppPath: () => process.cwd(),
  whenReady: async () => {},
  requestSingleInstanceLock: () => true,
  isDefaultProtocolClient: () => true,
  commandLine: quiet(),
});
export const session = { defaultSession: newSession() };
export const screen = quiet({
  getAllDisplays: () => [],
  getPrimaryDisplay: () => ({ id: 1, bounds: { x: 0, y: 0, width: 1440, height: 900 }, scaleFactor: 1 }),
});
export const desktopCapturer = { getSources: async () => [] };
export const openedOutside = /** @type {string[]} */ ([]);
export const shell = {
  /** @param {string} address */
  openExternal: async (address) => void openedOutside.push(address),
};
export const [autoUpdater, ipcMain, dialog, clipboard, protocol, globalShortcut, systemPreferences, webContents] =
  Array.from({ length: 8 }, () => quiet());

/** @type {any[]} */
const windows = [];

export class BrowserWindow extends EventEmitter {
  static getAllWindows = () => windows;
  /** @param {object} contents */
  static fromWebContents = (contents) => windows.find((window) => window.webContents === contents) ?? null;

  constructor() {
    super();
    const shown = quiet({
      webContents: openPage(),
      /** @param {string} address */
      loadURL: async (address) => {
        shown.webContents.address = address;
        shown.webContents.emit('did-navigate');
        shown.webContents.emit('did-finish-load');
      },
    });
    windows.push(shown);
    app.emit('browser-window-created', {}, shown);
    return shown;
  }
}
