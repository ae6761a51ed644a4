/*
 * Puts Electron behind the `Runtime` interface. The constructor subscribes to the shell's events
 * and emits them again under the interface's names, while most methods pass one call on. Windows
 * leave here as `ElectronWindow` objects, one for each window of the shell, and the page's
 * messages arrive with a `Sender` in place of the shell's event. Differences between platforms are
 * settled here, above all those of Wayland. Order matters: the listeners for new windows and pages
 * see only what is created after they are added, so they have to be in place before the first
 * window.
 */
import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import {
  app,
  autoUpdater as shellUpdater,
  BrowserWindow,
  clipboard,
  desktopCapturer,
  dialog,
  globalShortcut,
  ipcMain,
  screen,
  shell,
  systemPreferences,
  type IpcMainEvent,
  type IpcMainInvokeEvent,
} from 'electron';
import { autoUpdater } from 'electron-updater';
import { FeedUpdater } from '../FeedUpdater.ts';
import { NativeModules } from '../nativeModules.ts';
import type {
  BoxParent,
  CaptureQuery,
  MediaKind,
  MessageBox,
  NewWindowRequest,
  Point,
  Rectangle,
  Runtime,
  RuntimeCaptureSource,
  RuntimeEvents,
  RuntimeWindow,
  Sender,
  WindowOptions,
} from '../runtime.ts';
import { registerAppImage } from './appImage.ts';
import { createBoxParent } from './boxParent.ts';
import { ElectronSession } from './ElectronSession.ts';
import { ElectronWindow } from './ElectronWindow.ts';
import { layerOptions, showLayer } from './layer.ts';
import { pageOriginSwitch } from './pageOriginSwitch.ts';
import { senderOf, windowOf } from './senderOf.ts';

const folder = import.meta.dirname;
/** Linux: the one file that holds the whole application, when it runs from such a one. */
const appImage = process.env['APPIMAGE'];
/**
 * Linux: there the system itself asks the person at each listing of what can be captured, and names what it finds anew.
 * Nor can a window be placed over the screen, or a program move the pointer.
 */
const isWaylandSession = process.env['XDG_SESSION_TYPE'] === 'wayland';
/**
 * The bridge scripts lie in a folder beside this module's own, so moving either one breaks the
 * path.
 */
const bridgeFile = (name: string) => join(folder, '..', 'bridge', name);

/** The desktop shell that people install. It holds no rules, only calls. */
export class ElectronRuntime extends EventEmitter<RuntimeEvents> implements Runtime {
  /**
   * Fields are set in the order they stand in. `linkCommand` and `native` read `resourcesFolder`,
   * which therefore has to stay above them.
   */
  readonly platform = process.platform;
  readonly version = app.getVersion();
  readonly isPackaged = app.isPackaged;
  readonly isTranslatedOnArm = app.runningUnderARM64Translation;
  /**
   * Under Wayland this is true only if the shell was told to run through X11. The switch is read
   * once, at construction, so one that is appended later doesn't count.
   */
  readonly hasTransparentWindows = !isWaylandSession || app.commandLine.getSwitchValue('ozone-platform') === 'x11';
  /**
   * A packaged application has only the program before its arguments. Started from the sources,
   * the second word is the path of the application, so two are dropped.
   */
  readonly launchArguments = process.argv.slice(app.isPackaged ? 1 : 2);
  readonly resourcesFolder = join(folder, '..', '..');
  readonly session = new ElectronSession();
  /** Windows: started from the sources, the shell alone would take a link for the application to run. */
  private readonly linkCommand: [program?: string, words?: string[]] = app.isPackaged
    ? []
    : [process.execPath, [this.resourcesFolder]];
  /** Of the picker's last question. Without the pictures, since what the start gets is logged. */
  private offeredSources: RuntimeCaptureSource[] = [];
  /** macOS: the shell closes all windows for an update, and then starts the application again. */
  private isRestarting = false;
  /**
   * The callback looks up `this` when it is called, so what is missing reaches whoever listens to
   * `notSupported` at that moment.
   */
  private readonly native = new NativeModules(this.resourcesFolder, (what) => this.emit('notSupported', what));
  /**
   * Functions and not values: the shell's `screen` can't be used before the application is ready,
   * and displays come and go.
   */
  readonly displays = {
    all: () => screen.getAllDisplays(),
    primary: () => screen.getPrimaryDisplay(),
    matching: (bounds: Rectangle) => screen.getDisplayMatching(bounds),
    toPhysical: (point: Point) => screen.dipToScreenPoint(point),
  };
  readonly updater = new FeedUpdater(() => autoUpdater);
  readonly clipboard = {
    read: async () => clipboard.readText(),
    write: async (text: string) => clipboard.writeText(text),
  };
  readonly machine = {
    osVersion: process.getSystemVersion(),
    memory: () => ({ ...process.getSystemMemoryInfo() }),
    gpu: async () => ({
      info: (await app.getGPUInfo('complete')) as Record<string, unknown>,
      features: app.getGPUFeatureStatus(),
    }),
    processes: async () => app.getAppMetrics(),
  };

  constructor() {
    super();
    app.on('will-finish-launching', () => this.emit('willFinishLaunching'));
    // The display listeners wait for `ready` because `screen` can't be used earlier. They are
    // added before the event is passed on, so that whoever acts on `ready` already hears of
    // changes.
    app.on('ready', () => {
      screen.on('display-added', () => this.emit('displaysChanged', 'display-added'));
      screen.on('display-removed', () => this.emit('displaysChanged', 'display-removed'));
      screen.on('display-metrics-changed', () => this.emit('displaysChanged', 'display-metrics-changed'));
      this.emit('ready');
    });
    app.on('activate', () => this.emit('activate'));
    // Once only: an update that fails leaves the application running.
    if (process.platform === 'darwin') {
      shellUpdater.once('before-quit-for-update', () => (this.isRestarting = true));
    }
    app.on('window-all-closed', () => {
      // Whoever quits here ends the application before its restart is prepared.
      if (!this.isRestarting) this.emit('windowAllClosed');
      // The flag holds back one closing only. If the update fails and the person later closes the
      // last window, `windowAllClosed` is emitted as usual.
      this.isRestarting = false;
    });
    app.on('second-instance', (_, commandLine) => this.emit('secondInstance', commandLine));
    // This can fire while `createWindow` is still running. Both go through `ElectronWindow.of`, so
    // the listener and the caller get the same object.
    app.on('browser-window-created', (_, window) => this.emit('windowCreated', ElectronWindow.of(window)));
    app.on('open-url', (event, link) => {
      // Tells the system that the application takes care of the link itself.
      event.preventDefault();
      this.emit('openLink', link);
    });
    app.on('continue-activity', (event, type, _, { webpageURL }) => {
      event.preventDefault();
      this.emit('continueActivity', type, webpageURL);
    });
    app.on('web-contents-created', (_, contents) =>
      contents.on('will-attach-webview', (_event, preferences) => {
        // An embedded site gets neither the bridge nor anything else of the host.
        delete preferences.preload;
        // Set here, before the site's contents exist, so these values win over whatever the page
        // wrote on its webview tag.
        preferences.nodeIntegration = false;
        preferences.nodeIntegrationInSubFrames = false;
        preferences.contextIsolation = true;
        preferences.sandbox = true;
      }),
    );
  }

  /**
   * Undefined under Wayland, so callers have to manage without it. Elsewhere it is whatever the
   * native modules offer.
   */
  get input() {
    return isWaylandSession ? undefined : this.native.input;
  }

  get userDataFolder() {
    return app.getPath('userData');
  }

  setName(name: string) {
    app.setName(name);
  }

  /**
   * To be called before the shell is ready, since the browser reads its switches while starting.
   */
  appendSwitch(name: string, value?: string) {
    app.commandLine.appendSwitch(name, value);
  }

  /**
   * False means that another instance holds the lock. That one then hears of this start through
   * its `secondInstance` event, and this one is expected to end.
   */
  async requestSingleInstanceLock(data: Record<string, unknown>) {
    return app.requestSingleInstanceLock(data);
  }

  releaseSingleInstanceLock() {
    app.releaseSingleInstanceLock();
  }

  quit() {
    app.quit();
  }

  isLinkHandler(scheme: string) {
    // The file may have been moved since its last start.
    if (appImage) return false;
    // Has to pass the same program and words as the registration below. Windows compares the whole
    // command, so a difference would make a registered application look unregistered.
    return app.isDefaultProtocolClient(scheme, ...this.linkCommand);
  }

  becomeLinkHandler(scheme: string) {
    if (appImage) registerAppImage(appImage, scheme);
    else app.setAsDefaultProtocolClient(scheme, ...this.linkCommand);
  }

  /**
   * The shell has this call and the next on macOS only, so callers must check the platform first.
   */
  isInApplicationsFolder() {
    return app.isInApplicationsFolder();
  }

  moveToApplicationsFolder() {
    // When the move succeeds, the shell quits and starts the application from its new place. Code
    // after this call can't count on running.
    app.moveToApplicationsFolder();
  }

  /**
   * Works for windows created after this call, since it listens for their creation.
   */
  enableDeveloperTools() {
    app.on('browser-window-created', (_, { webContents }) =>
      webContents.on('before-input-event', (event, { type, code, control, meta, shift, alt }) => {
        // `code` names the place of the key and not its letter, so the combination stays on the
        // same keys in every keyboard layout.
        const isCombination = code === 'KeyI' && ((control && shift) || (meta && alt));
        // Releasing a key is reported as well. Without the check for `keyDown`, one press would
        // open the tools and close them again.
        if (type !== 'keyDown' || !(code === 'F12' || isCombination)) return;
        // Else the menu's entry with the same keys closes them again.
        event.preventDefault();
        if (webContents.isDevToolsOpened()) webContents.closeDevTools();
        else webContents.openDevTools({ mode: 'detach' });
      }),
    );
  }

  /**
   * The size is that of the page, without the frame. The options of a layer come after the size
   * and position and can replace them, but `webPreferences` comes last, so a layer can't change
   * the isolation of the page. A page without `bridge` gets no preload, and a layer can't embed
   * sites.
   */
  async createWindow({ width, height, x, y, bridge, layer }: WindowOptions) {
    const window = new BrowserWindow({
      width,
      height,
      x,
      y,
      useContentSize: true,
      autoHideMenuBar: true,
      ...(layer && layerOptions(layer)),
      webPreferences: {
        sandbox: true,
        contextIsolation: true,
        webviewTag: !layer,
        ...(bridge && {
          preload: bridgeFile(`${bridge.script}.electron.cjs`),
          additionalArguments: [pageOriginSwitch + bridge.pageOrigin],
        }),
      },
    });
    if (layer) showLayer(window);
    return ElectronWindow.of(window);
  }

  windows() {
    return BrowserWindow.getAllWindows().map((window) => ElectronWindow.of(window));
  }

  async focusedWindow() {
    const window = BrowserWindow.getFocusedWindow();
    return window ? ElectronWindow.of(window) : undefined;
  }

  /**
   * Applies to pages created after this call, those in newly opened windows included, since they
   * are announced by the same event.
   */
  ruleNewWindows(isAllowed: (request: NewWindowRequest) => boolean) {
    // A new window would take over its opener's bridge.
    const overrideBrowserWindowOptions = { webPreferences: { preload: bridgeFile('none.cjs') } };
    app.on('web-contents-created', (_, contents) =>
      contents.setWindowOpenHandler(({ url: address, disposition }) => {
        // The shell says `foreground-tab` or `background-tab` for a tab and `new-window` for a
        // window, so the ending is enough to tell them apart.
        const request = { opener: windowOf(contents), address, isTab: disposition.endsWith('-tab') };
        return isAllowed(request) ? { action: 'allow', overrideBrowserWindowOptions } : { action: 'deny' };
      }),
    );
  }

  createBoxParent(title?: string): BoxParent {
    return ElectronWindow.of(createBoxParent(title));
  }

  /**
   * Under Wayland a query of width 0 gets what the last query with pictures found, or an empty
   * list if there was none. Listing again would ask the person a second time and give new ids, so
   * the source picked before could no longer be found. On other systems every query lists anew.
   */
  async captureSources(wanted: CaptureQuery) {
    // Only the picker wants pictures.
    if (isWaylandSession && !wanted.thumbnailSize.width) return this.offeredSources;
    const sources = await desktopCapturer.getSources(wanted);
    const found = sources.map(({ id, name, display_id: displayId, thumbnail }) => ({
      id,
      name,
      displayId,
      ...(!thumbnail.isEmpty() && { thumbnailUrl: thumbnail.toDataURL() }),
    }));
    this.offeredSources = found.map(({ id, name, displayId }) => ({ id, name, displayId }));
    return found;
  }

  /**
   * Serves both ways a page can use a channel: a request, whose result or error goes back, and a
   * message, which gets nothing back. Call the returned function before handling the same channel
   * again, since the shell accepts one request handler for each channel and throws at a second.
   */
  handle(channel: string, answer: (sender: Sender, ...values: unknown[]) => unknown) {
    const onRequest = (event: IpcMainInvokeEvent, ...values: unknown[]) =>
      answer(senderOf(event.senderFrame), ...values);
    const onMessage = async (event: IpcMainEvent, ...values: unknown[]) => {
      try {
        // Awaited so that a rejected promise also ends in the `catch` and doesn't become an
        // unhandled rejection.
        await answer(senderOf(event.senderFrame), ...values);
      } catch {
        // A message has no reply that could tell the page.
      }
    };
    ipcMain.handle(channel, onRequest);
    ipcMain.on(channel, onMessage);
    return () => {
      ipcMain.removeHandler(channel);
      // Has to be the same function object that was added above. Other listeners of the channel
      // stay.
      ipcMain.off(channel, onMessage);
    };
  }

  findProgramWindow(id: number) {
    const window = this.native.findProgramWindow(id);
    if (!window || process.platform !== 'win32') return window;
    // Windows gives physical pixels, while the rest of the shell counts in scaled ones. On a
    // display at 150 %, a window 1500 pixels wide becomes 1000. With `null` for the window, the
    // scale is that of the display nearest to the rectangle.
    return { ...window, bounds: screen.screenToDipRect(null, window.bounds) };
  }

  /**
   * Resolves with the index of the pressed button, or with `cancelButton` if the box is closed
   * without a choice. `noLink` keeps Windows from drawing the buttons as large command links.
   * Without a parent of this runtime the box stands alone and blocks no window.
   */
  async showMessageBox({ kind, defaultButton, cancelButton, parent, ...box }: MessageBox) {
    const options = { ...box, type: kind, defaultId: defaultButton, cancelId: cancelButton, noLink: true };
    const { response } = await (parent instanceof ElectronWindow
      ? dialog.showMessageBox(parent.window, options)
      : dialog.showMessageBox(options));
    return response;
  }

  async showSaveBox({ fileName, parent }: { fileName: string; parent: RuntimeWindow }) {
    // The cast holds only for windows that this runtime made.
    const { window } = parent as ElectronWindow;
    const defaultPath = join(app.getPath('downloads'), fileName);
    const { canceled, filePath } = await dialog.showSaveDialog(window, { defaultPath });
    // Undefined stands for a cancelled box, so callers needn't check for an empty path.
    return canceled ? undefined : filePath;
  }

  async showErrorBox(title: string, text: string) {
    dialog.showErrorBox(title, text);
  }

  openExternal(address: string) {
    return shell.openExternal(address);
  }

  mediaAccess(kind: MediaKind) {
    // Linux keeps no such status.
    return process.platform === 'linux' ? 'granted' : systemPreferences.getMediaAccessStatus(kind);
  }

  async askForMediaAccess(kind: 'camera' | 'microphone') {
    // macOS asks the person once and afterwards returns the kept answer without a question. The
    // other systems have no such question, hence true.
    return process.platform === 'darwin' ? systemPreferences.askForMediaAccess(kind) : true;
  }

  hasAccessibilityAccess() {
    // False only looks up the state. The same call with true, below, also shows the system's
    // prompt, but it doesn't wait for the person's decision.
    return systemPreferences.isTrustedAccessibilityClient(false);
  }

  askForAccessibilityAccess() {
    systemPreferences.isTrustedAccessibilityClient(true);
  }

  blockShortcuts(accelerators: readonly string[]) {
    // The system would ask the person for shortcuts of the whole computer.
    if (isWaylandSession) return;
    // Registering is enough to keep the keys from the system and other programs, so the callback
    // does nothing. A shortcut that another program already holds is refused without an error, and
    // the loop goes on.
    for (const accelerator of accelerators) globalShortcut.register(accelerator, () => {});
  }

  unblockShortcuts() {
    // Releases every global shortcut of the application, not just those taken by `blockShortcuts`.
    globalShortcut.unregisterAll();
  }
}
