/*
 * Ties the events of the runtime to the windows: it serves the client's files, opens the main
 * window, follows links and quits when the last window closes. run() registers the served files
 * before the listeners, so they are in place when the ready event opens a window. Links come as
 * open-link events, continued activities, arguments of a second launch or through followLink(),
 * and all of them end in the main window's navigateByUrl(). Events that may need the window share
 * one running creation, and the promises they start go through logged().
 */
import { clientFiles } from '../web/clientFiles.ts';
import cookieJar from '../web/cookieJar.js?raw';
import type { LayerPages } from '../web/LayerPages.ts';
import { linksComeAsArguments, linkForLog } from './links.ts';
import type { LoggerComponent } from './LoggerComponent.ts';
import type { Runtime, RuntimeWindow } from '../runtime/runtime.ts';
import type { HostSettings } from '../settings.ts';
import { initializeI18n, text } from '../texts.ts';
import { NewWindowRule } from '../windows/NewWindowRule.ts';
import type { WindowComponent } from '../windows/WindowComponent.ts';

/** What the application does when the system starts it, wakes it, hands it a link or closes its windows. */
export class AppService {
  private readonly logger: LoggerComponent;
  /**
   * Set only while the main window is being made. Whoever needs the window in the meantime waits
   * for this same promise.
   */
  private creation?: Promise<void>;

  constructor(
    logger: LoggerComponent,
    private readonly windows: WindowComponent,
    private readonly layerPages: LayerPages,
    private readonly runtime: Runtime,
    private readonly settings: HostSettings,
  ) {
    this.logger = logger.scope('AppService');
  }

  run() {
    this.logger.debug('initServer()', { case: 'run' });
    this.initServer();
    this.logger.debug('initEventListeners()', { case: 'run' });
    this.initEventListeners();
  }

  /** A link that another program opened, and the system did not hand over. */
  followLink(link: string) {
    this.logged('followLink', this.openLink(link, 'followLink'));
  }

  private initServer() {
    // The client values from the settings are spread last below, so they win over the distribution
    // and the web origin that are filled in here.
    const { clientFolder, webOrigin } = this.settings;
    const { session } = this.runtime;
    // Errors name the distribution that they come from.
    const distribution = this.runtime.platform === 'win32' ? { dist: 'win-vortaxel-app' } : {};
    // The page's own address leads nowhere outside of the application.
    const client = { ...distribution, webOrigin, ...this.settings.client };
    // The cookie jar script goes to the client only where its files are served under a scheme
    // other than https.
    const firstScript = session.servedScheme === 'https' ? '' : cookieJar;
    // The layer pages are served in either case. The client's files are added under the main
    // window's domain only if a client folder is set, because spreading an empty value adds
    // nothing.
    session.serveFiles({
      ...this.layerPages.files,
      ...(clientFolder && {
        [this.windows.mainWindow.appDomain]: clientFiles(clientFolder, client, firstScript),
      }),
    });
  }

  private initEventListeners() {
    const { runtime } = this;
    runtime.on('ready', () => this.logged('onReady', this.onReady()));
    // The link listener is added inside this event, so link events are heard only from then on.
    runtime.on('willFinishLaunching', () =>
      runtime.on('openLink', (link) =>
        this.logged('onWillFinishLaunching', this.openLink(link, 'onWillFinishLaunching')),
      ),
    );
    runtime.on('continueActivity', (type, address) =>
      this.logged('onContinueActivity', this.onContinueActivity(type, address)),
    );
    runtime.on('windowAllClosed', () => this.onWindowAllClosed());
    runtime.on('activate', () => this.logged('onActivate', this.onActivate()));
    runtime.on('secondInstance', (commandLine) => this.onSecondInstance(commandLine));
    runtime.on('windowCreated', (window) => this.onWindowCreated(window));
    const newWindows = new NewWindowRule(this.logger, this.windows.mainWindow, runtime, this.settings);
    runtime.ruleNewWindows((request) => newWindows.allows(request));
  }

  private async onReady() {
    // Has to finish before the error box below, which takes its words from these texts. The page
    // can switch the language later.
    await initializeI18n('en-GB');
    // An Intel build that runs translated on an ARM Mac explains itself and quits. The return
    // keeps the main window from being opened while the application ends.
    if (this.runtime.platform === 'darwin' && this.runtime.isTranslatedOnArm) {
      await this.runtime.showErrorBox(text('errors.wrongBinaryTitle'), text('errors.wrongBinaryText'));
      this.runtime.quit();
      return;
    }
    // A wake-up or a continued activity may have made the window while the texts were loading.
    if (!this.windows.mainWindow.window) await this.createMainWindow('onReady');
    this.logger.debug('askForDevicesAccess()', { case: 'onReady' });
    // Not awaited, so a failure is logged under its own name and not as a failure of onReady.
    this.logged('askForDevicesAccess', this.askForDevicesAccess());
  }

  /** The system may wake the application or hand it a link while its window is being made: there is only one. */
  private createMainWindow(caller: string) {
    // If ready starts the creation and activate comes before it ends, both get one promise and
    // openMainWindow() runs once. The field is cleared after a failure too, so a later event can
    // try again.
    this.creation ??= this.openMainWindow(caller).finally(() => (this.creation = undefined));
    return this.creation;
  }

  private async openMainWindow(caller: string) {
    this.logger.debug('createMainWindow()', { case: caller });
    await this.windows.mainWindow.createMainWindow();
  }

  private async askForDevicesAccess() {
    // Asks for one device after the other, the second only when the first question is answered.
    // With the camera granted and the microphone not, only the microphone is asked for.
    for (const kind of ['camera', 'microphone'] as const) {
      if (this.runtime.mediaAccess(kind) === 'granted') continue;
      this.logger.debug(`Do not have ${kind} access. Asking...`, { case: 'askForDevicesAccess' });
      await this.runtime.askForMediaAccess(kind);
    }
    // The state of screen access is only logged; no question is asked for it here.
    const screen = this.runtime.mediaAccess('screen');
    if (screen !== 'granted') this.logger.debug(`Screen access: ${screen}`, { case: 'askForDevicesAccess' });
  }

  /** A link that comes before the window exists is kept, and is what the window shows first. */
  private async openLink(address: string, caller: string) {
    const context = { case: caller, link: linkForLog(address) };
    this.logger.debug('navigateByUrl()', context);
    const isFollowed = await this.windows.mainWindow.navigateByUrl(address);
    this.logger.debug(isFollowed ? 'navigated by url' : 'can not navigate by url', context);
    // Only a link that was followed brings the window forward. If there is no window yet, this
    // does nothing.
    if (isFollowed) this.windows.mainWindow.window?.show();
  }

  private async onContinueActivity(type: string, address: string | undefined) {
    // Only the activity of browsing a web page carries an address to follow; other types are
    // ignored.
    if (type !== 'NSUserActivityTypeBrowsingWeb') return;
    if (!address) {
      this.logger.debug('missing webpageURL', { case: 'onContinueActivity' });
      return;
    }
    const context = { case: 'onContinueActivity', link: linkForLog(address) };
    this.logger.debug('navigateByUrl()', context);
    const { mainWindow } = this.windows;
    // An address that the main window does not take goes to the system to be opened outside, and
    // the method ends there without making or showing a window.
    if (!(await mainWindow.navigateByUrl(address))) {
      this.logger.debug('openExternal()', context);
      await this.runtime.openExternal(address);
      return;
    }
    if (!mainWindow.window) await this.createMainWindow('onContinueActivity');
    // The window is read again here, since it may have been made only in the line before.
    mainWindow.window?.show();
  }

  private async onActivate() {
    const { mainWindow } = this.windows;
    if (!mainWindow.window) await this.createMainWindow('onActivate');
    mainWindow.window?.show();
  }

  private onSecondInstance(commandLine: string[]) {
    const { mainWindow } = this.windows;
    const link = commandLine.at(-1);
    if (linksComeAsArguments(this.runtime.platform) && link) {
      this.logger.debug('navigateByUrl()', { case: 'onSecondInstance', link: linkForLog(link) });
      this.logged('onSecondInstance', mainWindow.navigateByUrl(link));
    }
    this.logger.debug('mainWindow.window.show()', { case: 'onSecondInstance' });
    // Runs without waiting for the navigation and whether or not there was a link, so a plain
    // second launch also brings the window forward.
    mainWindow.window?.show();
  }

  private onWindowAllClosed() {
    this.logger.debug('quit()', { case: 'onWindowAllClosed' });
    // Given back before quitting, so that a launch during the shutdown does not find the lock
    // still held.
    this.runtime.releaseSingleInstanceLock();
    this.runtime.quit();
  }

  private onWindowCreated(window: RuntimeWindow) {
    // The address is looked at when the first load ends. Later loads in the same window do not
    // place the chat or close the other plans windows again.
    window.once('loaded', () => {
      if (window.address.includes('/plans')) this.keepOnly(window);
      if (window.address.includes('/chat/')) this.placeChatWindow(window);
    });
    // Checked after each load, because a window may reach this address only after it has shown
    // other pages.
    window.on('loaded', () => {
      if (window.address.includes('/from-app')) window.close();
    });
  }

  private keepOnly(window: RuntimeWindow) {
    for (const other of this.runtime.windows()) {
      // The whole address has to match: a new window on /plans closes another on /plans, but not
      // one on /plans?x=1.
      if (other !== window && other.address === window.address) other.destroy();
    }
  }

  /** During sharing the chat has to stay above the shared programs, and out of the picture. */
  private placeChatWindow(window: RuntimeWindow) {
    this.logger.debug('Chat window created', { case: 'onWindowCreated' });
    const { sketchWindow, mainWindow, isNoHide } = this.windows;
    // Without drawing or sharing, the chat stays an ordinary window. The panel's own opening
    // handles a chat window that exists already; this handles one that comes later.
    if (!sketchWindow.isOpen && !mainWindow.isScreenSharingPanelOpened) return;
    window.setFloating('pop-up-menu');
    window.setContentProtection(!isNoHide);
    window.show();
  }

  /** Nobody waits for what an event starts, so its failure is told here. */
  private logged(operation: string, work: Promise<unknown>) {
    // Without this catch a failure would become an unhandled rejection. Nothing is returned, so
    // callers can't wait for the work.
    work.catch((error) => this.logger.error(`${operation} failed`, { case: operation, error }));
  }
}
