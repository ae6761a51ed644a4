/*
 * Starts a Chromium and steers it by DevTools commands. `setName` comes first, as the data folder
 * hangs on it; `launch` then starts the browser and emits `ready` at its end. From there each new
 * page, frame or worker arrives in `receive` and is prepared in `attach`, and a page that no other
 * session brought becomes a window in `addWindow`. Later events go to the network session and to
 * the window they belong to, until `detach` drops them. Windows that the host asks for itself are
 * recognised by their address, which must be unique and noted before the browser is asked.
 */
import { spawn } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { delimiter, join } from 'node:path';
import { FeedUpdater } from '../FeedUpdater.ts';
import { NativeModules } from '../nativeModules.ts';
import type {
  CaptureQuery,
  MessageBox,
  NewWindowRequest,
  Runtime,
  RuntimeEvents,
  RuntimeWindow,
  Sender,
  WindowOptions,
} from '../runtime.ts';
import { BoxParent } from './BoxParent.ts';
import { ChromiumClipboard } from './ChromiumClipboard.ts';
import { ChromiumDisplays } from './ChromiumDisplays.ts';
import { ChromiumMachine } from './ChromiumMachine.ts';
import { ChromiumSession } from './ChromiumSession.ts';
import { ChromiumWindow, type WindowOwner } from './ChromiumWindow.ts';
import { DevTools, DevToolsSession } from './DevTools.ts';
import { DownloadingUpdater } from './DownloadingUpdater.ts';
import { InstanceLock } from './instanceLock.ts';
import { askForPath, messagePage, runBox } from './messageBox.ts';
import { allowCookiesOfOtherSites } from './profile.ts';
import { captureChannel, withoutCapture } from './screenCapture.ts';

/**
 * A window counts as settled at the first look that finds no change, so this is also about how
 * long after a move `settled` comes.
 */
const lookIntervalMs = 150;
const screensIntervalMs = 2000;

/** As the browser's own picker calls it. Of several screens, the person picks there. */
const screenName = 'Entire screen';

/** By which a page knows that it runs in the desktop application, whatever the shell. */
const shellToken = 'Electron/45.0.0';

/** The desktop shell on a plain Chromium, for machines without Electron and for checks. */
export class ChromiumRuntime extends EventEmitter<RuntimeEvents> implements Runtime, WindowOwner {
  readonly platform = process.platform;
  readonly isPackaged = false;
  readonly isTranslatedOnArm = false;
  readonly hasTransparentWindows = false;
  readonly launchArguments = process.argv.slice(2);
  /**
   * The session gets a function because the browser starts only in `launch`; until then `send`
   * rejects.
   */
  readonly session = new ChromiumSession(() => ({ send: (method, params) => this.send(method, params) }));

  readonly displays = new ChromiumDisplays((reason) => this.emit('displaysChanged', reason));
  readonly machine = new ChromiumMachine((method) => this.send(method));
  readonly clipboard = new ChromiumClipboard(
    (method, params) => this.send(method, params),
    (sessionId) => new DevToolsSession(this.devTools!, sessionId),
  );
  /**
   * The name is still empty while this field is set up. The inner function reads it, and the data
   * folder with it, only when it is called.
   */
  readonly updater = new FeedUpdater(
    () =>
      new DownloadingUpdater({
        name: this.name,
        version: this.version,
        dataFolder: this.userDataFolder,
        cannotInstall: () => this.notSupported('installing an update'),
      }),
  );

  private readonly native: NativeModules;
  private name = '';
  private devTools?: DevTools;
  private userAgent = '';
  private lock?: InstanceLock;
  private isQuitting = false;
  private readonly timers: NodeJS.Timeout[] = [];
  /**
   * A value of `undefined` means a switch without one, written as the bare name.
   */
  private readonly switches = new Map<string, string | undefined>();
  /**
   * By target id. Frames and workers have none here, only the pages that `addWindow` took in.
   */
  private readonly openWindows = new Map<string, ChromiumWindow>();
  /**
   * By session id, for pages, frames and workers alike. The target id leads from a session to its
   * window, if it has one.
   */
  private readonly sessions = new Map<string, { session: DevToolsSession; targetId: string }>();
  private readonly handlers = new Map<string, (sender: Sender, ...values: unknown[]) => unknown>();
  private readonly toldAsNotSupported = new Set<string>();
  /** Windows that the host has asked the browser for, by the address that they come with. */
  private readonly expected = new Map<string, (window: ChromiumWindow) => void>();
  /** The browser starts with one window, which the host's first one takes over. */
  private firstWindow?: Promise<ChromiumWindow>;
  /**
   * Until a rule is set, a window that a page asks for is closed again.
   */
  private isWindowAllowed?: (request: NewWindowRequest) => boolean;

  constructor(
    readonly version: string,
    readonly resourcesFolder: string,
  ) {
    super();
    this.native = new NativeModules(resourcesFolder, (what) => this.notSupported(what));
  }

  get input() {
    return this.native.input;
  }

  get userDataFolder() {
    // Hangs on the name, so `setName` must come before whatever keeps files here: the browser's
    // profile, the lock and the updates.
    return join(dataFolder(), this.name);
  }

  /** Starts the browser and the application's events. Call it once the host has subscribed to them. */
  async launch() {
    if (this.isQuitting) return;
    for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => this.quit());
    this.emit('willFinishLaunching');

    allowCookiesOfOtherSites(this.browserFolder);
    const address = blankPage();
    // The address is noted before the browser starts, since its window is recognised by nothing
    // else when it attaches.
    this.firstWindow = this.expectWindow(address);
    this.devTools = new DevTools(findChromium(), [...this.browserSwitches(), `--app=${address}`]);
    this.devTools.on('event', (sessionId, method, params) => this.receive(sessionId, method, params));
    // The one place where a started browser's end also ends this process: with code 0 after
    // `quit`, with 1 when nobody asked for it.
    this.devTools.on('end', () => {
      if (this.isQuitting) return this.exit();
      console.error('Chromium has ended unexpectedly. It needs a screen: is DISPLAY set?');
      this.exit(1);
    });

    // The user agent must be known before targets attach, because `attach` hands it to each of
    // them.
    const { product } = await this.send('Browser.getVersion');
    this.userAgent = userAgentOf(`${this.name}/${this.version}`, product);
    // New targets stand still until `attach` lets them run, so no script of a page gets ahead of
    // the preparation. With `flatten`, events carry the id of their session, by which `receive`
    // sorts them.
    await this.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true });
    // The screens are read through a page, so this waits for the first window. It is done before
    // `ready`, whose listeners may then ask for the primary display.
    await this.displays.read(await this.firstWindow);
    this.timers.push(
      setInterval(() => {
        for (const window of this.openWindows.values()) void window.look();
      }, lookIntervalMs),
      setInterval(() => {
        // Any window sees the same screens, so the oldest open one is asked. If it closes
        // meanwhile, the next round asks again.
        const [window] = this.openWindows.values();
        if (window) this.displays.read(window).catch(() => {});
      }, screensIntervalMs),
    );
    this.emit('ready');
  }

  setName(name: string) {
    this.name = name;
    mkdirSync(this.userDataFolder, { recursive: true });
  }

  appendSwitch(name: string, value?: string) {
    const before = this.switches.get(name);
    // Lists of features add up: `A` and then `B` give `A,B`. For other switches the last value
    // counts.
    this.switches.set(name, before && value && name.endsWith('-features') ? `${before},${value}` : value);
  }

  requestSingleInstanceLock() {
    this.lock = new InstanceLock(this.userDataFolder, (commandLine) => this.emit('secondInstance', commandLine));
    return this.lock.take(process.argv.slice(1));
  }

  releaseSingleInstanceLock() {
    this.lock?.release();
  }

  quit() {
    if (this.isQuitting) return;
    // Set before the windows go, so that `detach` does not report the last one as
    // `windowAllClosed` and the browser's end is not taken for a failure. The process itself ends
    // when the browser has.
    this.isQuitting = true;
    if (!this.devTools) return this.exit();
    for (const window of this.openWindows.values()) window.destroy();
    this.send('Browser.close').catch(() => {});
  }

  isLinkHandler() {
    return false;
  }

  becomeLinkHandler() {
    this.notSupported("opening the application's links from other programs");
  }

  isInApplicationsFolder() {
    return true;
  }

  moveToApplicationsFolder() {}

  enableDeveloperTools() {
    // The browser has its own.
  }

  async createWindow(options: WindowOptions) {
    // The first call takes the window that the browser started with; later ones ask for a new one.
    const window = await (this.firstWindow ?? this.openWindow(blankPage()));
    this.firstWindow = undefined;
    await window.prepare(options);
    // Told only after `prepare`, so that listeners get a window with its bridge and size in place.
    // `addWindow` tells nothing of windows asked for here.
    this.emit('windowCreated', window);
    return window;
  }

  windows(): RuntimeWindow[] {
    return [...this.openWindows.values()];
  }

  async focusedWindow() {
    const windows = [...this.openWindows.values()];
    // The pages are asked side by side and the answers keep the order of the windows. Without a
    // focused one the result is undefined.
    const focused = await Promise.all(windows.map((window) => window.hasFocus()));
    return windows.find((_, index) => focused[index]);
  }

  ruleNewWindows(isAllowed: (request: NewWindowRequest) => boolean) {
    this.isWindowAllowed = isAllowed;
  }

  createBoxParent() {
    return new BoxParent();
  }

  async captureSources({ types }: CaptureQuery) {
    if (types.includes('window')) this.notSupported('capturing a single window');
    if (!types.includes('screen')) return [];
    // Each screen gets an entry, but they share one name, and only the ids tell them apart:
    // display 7 becomes `screen:7:0`.
    return this.displays.all().map(({ id }) => ({ id: `screen:${id}:0`, name: screenName, displayId: String(id) }));
  }

  findProgramWindow(id: number) {
    return this.native.findProgramWindow(id);
  }

  handle(channel: string, answer: (sender: Sender, ...values: unknown[]) => unknown) {
    this.handlers.set(channel, answer);
    return () => {
      // A handler set later for the same channel stays when the earlier one is taken away.
      if (this.handlers.get(channel) === answer) this.handlers.delete(channel);
    };
  }

  async answer(channel: string, sender: Sender, values: unknown[]) {
    // Questions about capture come over the same bridge but belong to the session, so they never
    // reach the handlers.
    if (channel === captureChannel) return this.session.mayCapture({ sender, isAudioWanted: !!values[0] });
    const handler = this.handlers.get(channel);
    if (!handler) throw new Error(`No handler registered for '${channel}'`);
    return handler(sender, ...values);
  }

  async showMessageBox(box: MessageBox) {
    const window = await this.openWindow(pageAddress(messagePage(box, this.name)));
    // A box that ends without a choice counts as cancelled. Button 0 is a choice, which `??`
    // leaves alone.
    return (await runBox<number>(window, box)) ?? box.cancelButton;
  }

  async showSaveBox({ fileName, parent }: { fileName: string; parent: RuntimeWindow }) {
    return askForPath(fileName, async (page) => runBox<string>(await this.openWindow(pageAddress(page)), { parent }));
  }

  async showErrorBox(title: string, text: string) {
    await this.showMessageBox({
      kind: 'warning',
      message: title,
      detail: text,
      buttons: ['OK'],
      defaultButton: 0,
      cancelButton: 0,
    });
  }

  openExternal(address: string): Promise<void> {
    // On a Mac this runs `open` with the address; a system without an entry gets `xdg-open`.
    const [program, ...before] = openers[this.platform] ?? ['xdg-open'];
    return new Promise((resolve, reject) => {
      const opener = spawn(program!, [...before, address], { stdio: 'ignore', detached: true });
      opener.on('error', reject);
      // Resolves when the program has started, not when the page is open. `unref` keeps it from
      // holding this process alive.
      opener.on('spawn', () => {
        opener.unref();
        resolve();
      });
    });
  }

  /** The browser asks the person itself, and the application's own pages have leave. */
  mediaAccess() {
    return 'granted' as const;
  }

  async askForMediaAccess() {
    return true;
  }

  hasAccessibilityAccess() {
    return true;
  }

  askForAccessibilityAccess() {}

  blockShortcuts() {
    this.notSupported('taking key combinations from the browser');
  }

  unblockShortcuts() {}

  notSupported(what: string) {
    // Each text is told once in a run, however often the host calls the method.
    if (this.toldAsNotSupported.has(what)) return;
    this.toldAsNotSupported.add(what);
    this.emit('notSupported', what);
  }

  bridgeScript(name: string) {
    return readFileSync(join(import.meta.dirname, '..', 'bridge', `${name}.chromium.js`), 'utf8');
  }

  send(method: string, params?: object): Promise<any> {
    // Rejects instead of throwing before the start, so that a caller's `catch` is enough.
    return this.devTools?.send(method, params) ?? Promise.reject(new Error('The browser has not started'));
  }

  private get browserFolder() {
    return join(this.userDataFolder, 'Chromium');
  }

  private receive(sessionId: string | undefined, method: string, params: any) {
    if (method === 'Target.attachedToTarget') {
      // `sessionId` is the session that the news came through. It is undefined for what hangs on
      // the browser itself, and `attach` tells windows from the rest by that.
      void this.attach(new DevToolsSession(this.devTools!, params.sessionId), params, sessionId);
      return;
    }
    if (method === 'Target.detachedFromTarget') {
      this.detach(params.sessionId);
      return;
    }
    // Events of the browser as a whole, or of a session already detached, have no entry and end
    // here.
    const known = sessionId && this.sessions.get(sessionId);
    if (!known) return;
    this.session.receive(known.session, method, params);
    // A frame or worker has a target id of its own that is no window's, so its events stop at the
    // network session.
    this.openWindows.get(known.targetId)?.receive(method, params);
  }

  private async attach(session: DevToolsSession, { targetInfo }: any, openedFrom: string | undefined) {
    const { targetId, type, url, openerId } = targetInfo;
    // Entered before the first command is sent, so that events which follow from it find their
    // session.
    this.sessions.set(session.id, { session, targetId });
    this.session.join(session);
    if (type === 'page' || type === 'iframe') {
      session.tell('Page.enable');
      session.tell('Inspector.enable');
      session.tell('Runtime.enable');
    }
    session.tell('Page.addScriptToEvaluateOnNewDocument', { source: withoutCapture, runImmediately: true });
    session.tell('Emulation.setUserAgentOverride', { userAgent: this.userAgent });
    // Each session passes the setting on, since a page's frames and workers attach through the
    // page and not through the browser.
    session.tell('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true });

    // The window has to be known before its page runs. If that fails, the error is dropped so that
    // the target is still released below.
    if (type === 'page' && !openedFrom) await this.addWindow(session, targetId, url, openerId).catch(() => {});
    // Must stay last: it lets the target run, and what is set after it could miss the first
    // script.
    session.tell('Runtime.runIfWaitingForDebugger');
  }

  private async addWindow(session: DevToolsSession, targetId: string, url: string, openerId?: string) {
    const { windowId } = await this.send('Browser.getWindowForTarget', { targetId });
    const window = new ChromiumWindow(this, session, targetId, windowId, url);
    this.openWindows.set(targetId, window);

    // A window that the host asked for goes to the waiting promise and is not announced here;
    // `createWindow` does that, and boxes go without.
    const take = this.expected.get(url);
    if (take) {
      this.expected.delete(url);
      take(window);
      return;
    }
    // The opener's oldest request is taken for this window. Only a window with a request is put to
    // the rule; one without is announced as it is.
    const request = openerId && this.openWindows.get(openerId)?.takeNewWindowRequest();
    if (request && !this.isWindowAllowed?.(request)) window.destroy();
    else this.emit('windowCreated', window);
  }

  private detach(sessionId: string) {
    const known = this.sessions.get(sessionId);
    if (!known) return;
    // Removed at once, so that late events of this session are dropped in `receive`.
    this.sessions.delete(sessionId);
    this.session.leave(known.session);

    const window = this.openWindows.get(known.targetId);
    // Only the end of the page's own session closes the window, not that of a frame or worker.
    if (window?.page.id !== sessionId) return;
    this.openWindows.delete(known.targetId);
    window.hasClosed();
    // During `quit` the windows close on purpose, and the host hears nothing of the last one.
    if (!this.openWindows.size && !this.isQuitting) this.emit('windowAllClosed');
  }

  private expectWindow(address: string) {
    // `addWindow` removes the entry and resolves this when a window with exactly this address
    // attaches.
    return new Promise<ChromiumWindow>((resolve) => this.expected.set(address, resolve));
  }

  /** A second start of the same browser opens a window of the running one. */
  private openWindow(address: string) {
    const window = this.expectWindow(address);
    spawn(findChromium(), [...this.browserSwitches(), `--app=${address}`], { stdio: 'ignore' });
    return window;
  }

  private browserSwitches() {
    // A copy, so that a switch added for the start does not pile up in the stored ones with each
    // new window.
    const switches = new Map(this.switches);
    // The page stands on an https origin, the local service on a loopback one.
    switches.set('disable-features', [switches.get('disable-features'), 'LocalNetworkAccessChecks'].join(','));
    return [
      `--user-data-dir=${this.browserFolder}`,
      '--no-first-run',
      '--no-default-browser-check',
      '--disable-pinch',
      `--auto-select-desktop-capture-source=${screenName}`,
      // The browser's own sandbox does not work for root; the second switch spares every window a bar that says so.
      ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
      ...[...switches].map(([name, value]) => (value === undefined ? `--${name}` : `--${name}=${value}`)),
      // As on the installed shell, switches of the engine may be given at the start.
      ...this.launchArguments.filter((argument) => argument.startsWith('--')),
    ];
  }

  private exit(code = 0) {
    // `process.exit` runs nothing that is still waiting, so the lock has to be given back before
    // it.
    this.timers.forEach(clearInterval);
    this.lock?.release();
    process.exit(code);
  }
}

const openers: Partial<Record<NodeJS.Platform, string[]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
};

/**
 * Two blank pages would otherwise share an address, and the second entry in `expected` would push
 * out the first, whose promise then stays open.
 */
let pageNumber = 0;

/** Its number tells the windows apart that the browser was asked for. */
function pageAddress(page: string) {
  const numbered = Buffer.from(`${page}<!--${++pageNumber}-->`);
  return `data:text/html;charset=utf-8;base64,${numbered.toString('base64')}`;
}

const blankPage = () => pageAddress('<title>Vortaxel</title>');

function dataFolder() {
  if (process.platform === 'win32') return process.env['APPDATA'] ?? join(homedir(), 'AppData', 'Roaming');
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support');
  return process.env['XDG_CONFIG_HOME'] ?? join(homedir(), '.config');
}

function findChromium() {
  if (process.env['CHROMIUM_PATH']) return process.env['CHROMIUM_PATH'];
  // A path in `CHROMIUM_PATH` wins and is taken as it is. Otherwise the folders go in the order of
  // `PATH`, and the three names are tried in each before the next folder.
  for (const folder of (process.env['PATH'] ?? '').split(delimiter)) {
    for (const name of ['chromium', 'chromium-browser', 'chromium.exe']) {
      if (existsSync(join(folder, name))) return join(folder, name);
    }
  }
  throw new Error('Neither Electron nor Chromium is here. Install one of them to start the desktop application.');
}

function userAgentOf(application: string, browser: string) {
  const systems: Partial<Record<NodeJS.Platform, string>> = {
    win32: 'Windows NT 10.0; Win64; x64',
    darwin: 'Macintosh; Intel Mac OS X 10_15_7',
  };
  // Systems without an entry above name themselves as Linux.
  const system = systems[process.platform] ?? 'X11; Linux x86_64';
  return `Mozilla/5.0 (${system}) AppleWebKit/537.36 (KHTML, like Gecko) ${application} ${browser} ${shellToken} Safari/537.36`;
}
