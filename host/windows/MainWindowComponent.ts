import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { IpcAppNames } from '../bridge/channels.ts';
import type { AuthService } from '../app/AuthService.ts';
import cookieJar from '../web/cookieJar.js?raw';
import { findStartLink, linkForLog, linksComeAsArguments, routeOfLink } from '../app/links.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import type { MainWindowStateService } from './MainWindowStateService.ts';
import type { Rectangle, Runtime, RuntimeWindow, Sender } from '../runtime/runtime.ts';
import type { HostSettings } from '../settings.ts';
import type { SpaLoggerComponent } from '../app/SpaLoggerComponent.ts';
import { text } from '../texts.ts';
import { permissionRule } from '../web/permissions.ts';
import { trafficRules } from '../web/trafficRules.ts';

const ZOOM_IN_SHORTCUTS = ['CommandOrControl+numadd', 'CommandOrControl+='];
const ZOOM_OUT_SHORTCUTS = ['CommandOrControl+numsub', 'CommandOrControl+-'];

const defaultContentSize = { width: 1080, height: 720 };

/** Some systems still move the window for a moment after it has left full screen. */
const fullScreenLeftMs = 100;

/** A page that breaks again so soon would go on doing so. */
const betweenCrashesMs = 10_000;

/** The one window that shows the web client. While the person shares their screen it is a small floating panel. */
export class MainWindowComponent {
  window: RuntimeWindow | undefined;
  isScreenSharingPanelOpened = false;

  private readonly logger: LoggerComponent;
  /** What the next window shows first. */
  private initialRoute = '';
  private canNavigateByUrl = true;
  private shouldExitAppWithConfirmation = true;
  private isWindowClosing = false;
  private boundsBeforeScreenSharingPanelOpened: Rectangle | undefined;
  private windowFullscreenBeforeScreenSharingPanelOpened = false;
  /** The window has its size from before the panel again, and the page has asked for none since. */
  private isGivenBack = false;
  private lastCrash = -Infinity;

  constructor(
    logger: LoggerComponent,
    spaLogger: SpaLoggerComponent,
    private readonly state: MainWindowStateService,
    private readonly auth: AuthService,
    private readonly runtime: Runtime,
    private readonly settings: HostSettings,
    /** Ends all that stands on the screen for a share of this window's page. */
    private readonly endSharing: (reason: string) => void,
  ) {
    this.logger = logger.scope('MainWindowComponent');
    spaLogger.initLogger((logLevel, message, meta) =>
      this.window?.send(IpcAppNames.logToSpa, { logLevel, message, meta }),
    );
  }

  /** The page's origin: the application's own files, or the hosted client when there are none. */
  get baseUrl() {
    return this.settings.clientFolder ? `${this.appProtocol}://${this.appDomain}` : this.settings.webOrigin;
  }

  get appProtocol() {
    return this.settings.clientFolder ? this.runtime.session.servedScheme : 'https';
  }

  get appDomain() {
    return new URL(this.settings.webOrigin).hostname;
  }

  get brandDomain() {
    return this.settings.brandDomain;
  }

  /** The window may have been led to another site, and shows frames of others: only the client itself is answered. */
  isOwnPage({ window, isTopFrame, origin }: Sender) {
    return !!window && window === this.window && isTopFrame && origin === this.baseUrl;
  }

  async createMainWindow() {
    this.ruleSession();
    const { bounds } = this.state;
    const window = await this.runtime.createWindow({
      ...defaultContentSize,
      ...bounds,
      bridge: { script: 'mainPage', pageOrigin: this.baseUrl },
    });
    this.window = window;
    this.isWindowClosing = false;
    // A window closed as the panel must not keep this one's place from being saved.
    this.state.unlock();

    // The saved size is the outer one; a new window takes its size as the content's.
    if (bounds) window.setBounds(bounds);
    if (this.state.isMaximized) window.maximize();
    this.state.register(window);

    this.attachTo(window);
    window.show();
    await this.loadFirstPage();
  }

  async navigateByUrl(link: string): Promise<boolean> {
    if (!this.canNavigateByUrl) return false;
    const linkedRoute = this.parsePathInUrl(link);
    if (!linkedRoute) return false;
    const route = this.auth.admit(linkedRoute);
    if (!route) {
      this.logger.warn('Link with an unexpected sign-in code refused', {
        case: 'navigateByUrl()',
        link: linkForLog(link),
      });
      return false;
    }

    this.endSharing('navigateByUrl()');
    await this.navigateByRoute(route);
    return true;
  }

  async navigateByRoute(route: string) {
    if (!this.window) {
      this.initialRoute = route;
      this.logger.debug('Initial route updated', { case: 'navigateByRoute()', route: linkForLog(route) });
      return;
    }
    await this.window.load(route ? `${this.baseUrl}/${route}` : this.baseUrl);
  }

  parsePathInUrl(link: string) {
    try {
      return routeOfLink(link);
    } catch (error) {
      // The error's own fields repeat the link with its query.
      const reason = (error as Error).message;
      this.logger.warn('Invalid deep link url', { case: 'parsePathInUrl', link: linkForLog(link), error: reason });
      return undefined;
    }
  }

  disableNavigationByUrl() {
    this.canNavigateByUrl = false;
    this.logger.debug('Navigation by URL disabled', { case: 'disableNavigationByUrl' });
  }

  enableNavigationByUrl() {
    this.canNavigateByUrl = true;
    this.logger.debug('Navigation by URL enabled', { case: 'enableNavigationByUrl' });
  }

  disableAppExitConfirmation() {
    this.shouldExitAppWithConfirmation = false;
  }

  sharingErrorNotification(message: string) {
    this.window?.send(IpcAppNames.sharingErrorNotification, message);
  }

  openScreenSharingPanel(isNoHide: boolean) {
    // First of all, so that the panel's size and place never become the saved ones.
    this.state.lock();
    const { window } = this;
    if (!window) {
      this.logger.error('Window is undefined', { case: 'openScreenSharingPanel' });
      return;
    }
    this.isScreenSharingPanelOpened = true;
    this.isGivenBack = false;
    // A plain window may stand where the system put it, of which the saved place and the normal bounds don't tell.
    const isPlain = !window.isMaximized && !window.isFullScreen;
    this.boundsBeforeScreenSharingPanelOpened = isPlain ? window.bounds : (this.state.bounds ?? window.normalBounds);
    window.setFloating('pop-up-menu');
    window.setContentProtection(!isNoHide);
    if (window.isMaximized) window.unmaximize();
    window.setMinimizable(false);
    window.setMaximizable(false);

    const fixSize = () => {
      window.setResizable(false);
      window.setFullScreenable(false);
    };
    this.windowFullscreenBeforeScreenSharingPanelOpened = window.isFullScreen;
    if (window.isFullScreen) {
      window.once('leaveFullScreen', () =>
        setTimeout(() => {
          if (this.isScreenSharingPanelOpened && !window.isClosed) fixSize();
        }, fullScreenLeftMs),
      );
      window.setFullScreen(false);
    } else {
      fixSize();
    }
  }

  closeScreenSharingPanel() {
    const { window, boundsBeforeScreenSharingPanelOpened: bounds } = this;
    if (!window) {
      this.logger.error('Window is undefined', { case: 'closeScreenSharingPanel' });
      return;
    }
    // The page asks at the end of every share, and again when its panel goes.
    if (!this.isScreenSharingPanelOpened) return;
    window.setContentProtection(false);
    window.setFloating(null);
    window.setResizable(true);
    window.setFullScreenable(true);
    window.setMinimizable(true);
    window.setMaximizable(true);

    // The display where it stood may have gone meanwhile.
    const putBack = () => bounds && window.setBounds(this.state.fit(bounds));
    putBack();
    if (this.state.isMaximized) window.maximize();
    if (this.windowFullscreenBeforeScreenSharingPanelOpened) {
      window.setFullScreen(true);
      window.once('leaveFullScreen', () => {
        // Full screen may end because the window becomes the panel again.
        if (this.isScreenSharingPanelOpened) return;
        window.setFullScreenable(true);
        window.setResizable(true);
        putBack();
      });
    }
    this.isGivenBack = true;
    this.isScreenSharingPanelOpened = false;
    this.state.unlock();
  }

  /** The page as a panel has the size of its content; when the panel closes, the person may size the window again. */
  setSize(width: number, height: number, canResize: boolean) {
    const { window, isGivenBack } = this;
    this.isGivenBack = false;
    // After the panel the page asks for the size that it had. It would make a plain window as large as the screen was.
    if (!window || (isGivenBack && canResize)) return;
    if (window.isMaximized) window.unmaximize();
    window.setResizable(true);
    window.removeSizeLimits();
    window.setContentSize(Math.round(width), Math.round(height));
    window.setResizable(canResize);
  }

  /** One set of rules for the session that all windows share. */
  private ruleSession() {
    const { settings, baseUrl } = this;
    const { session } = this.runtime;
    const { clientFolder } = settings;
    const hasWidgetCopy = !!clientFolder && existsSync(join(clientFolder, 'desktop', 'carrotquest'));
    session.filterTraffic(trafficRules(settings, baseUrl, hasWidgetCopy));
    session.rulePermissions(permissionRule([baseUrl, settings.webOrigin], (sender) => this.isOwnPage(sender)));
    session.runInFrames((frame) => needsOwnCookies(frame, settings), cookieJar);
  }

  private attachTo(window: RuntimeWindow) {
    const { runtime } = this;
    window.on('focus', () => runtime.blockShortcuts([...ZOOM_IN_SHORTCUTS, ...ZOOM_OUT_SHORTCUTS]));
    window.on('blur', () => runtime.unblockShortcuts());
    window.on('enterFullScreen', () => window.send(IpcAppNames.toggleFullScreen, true));
    window.on('leaveFullScreen', () => window.send(IpcAppNames.toggleFullScreen, false));
    window.on('pageGone', () => this.endSharing('pageGone'));
    window.on('pageCrashed', () => this.loadAgain(window));
    window.on('loaded', () => window.lockPinchZoom());
    window.on('close', (event) => this.decideClose(window, event));
    window.on('closed', () => {
      this.window = undefined;
      this.isScreenSharingPanelOpened = false;
      this.endSharing('closed');
      runtime.unblockShortcuts();
    });
  }

  /** The window would else stay empty. */
  private loadAgain(window: RuntimeWindow) {
    const context = { case: 'pageCrashed' };
    this.logger.error('The page’s process has ended', context);
    const now = performance.now();
    const isTooSoon = now - this.lastCrash < betweenCrashesMs;
    this.lastCrash = now;
    if (isTooSoon) return;
    window
      .load(window.address)
      .catch((error) => this.logger.error('Failed to load the page again', { ...context, error }));
  }

  private async loadFirstPage() {
    const { platform, launchArguments } = this.runtime;
    const link = linksComeAsArguments(platform) ? findStartLink(launchArguments) : undefined;
    if (link) {
      this.logger.info('navigateByUrl()', { case: 'createMainWindow', link: linkForLog(link) });
      if (await this.navigateByUrl(link)) return;
    }
    await this.navigateByRoute(this.initialRoute);
  }

  private decideClose(window: RuntimeWindow, event: { preventDefault(): void }) {
    if (this.isWindowClosing || !this.shouldExitAppWithConfirmation) return;
    const address = window.address.toLowerCase();
    // Not held back at all: that would also call off a quit of the whole application.
    if (!address.includes('/room/') && !address.includes('/play/')) return this.letClose();
    event.preventDefault();
    this.confirmClose(window).catch((error) => {
      this.logger.error('Failed to ask before closing', { case: 'decideClose', error });
    });
  }

  private async confirmClose(window: RuntimeWindow) {
    if (!(await this.askToClose(window)) || window.isClosed) return;
    this.letClose();
    window.close();
  }

  private letClose() {
    this.initialRoute = '';
    this.isWindowClosing = true;
  }

  private async askToClose(parent: RuntimeWindow) {
    const yes = 1;
    const answer = await this.runtime.showMessageBox({
      kind: 'question',
      message: text('desktop.closeApp'),
      buttons: [text('common.no'), text('common.yes')],
      defaultButton: yes,
      cancelButton: 0,
      parent,
    });
    return answer === yes;
  }
}

/** The board and the support widget rely on cookies, which a frame in a page of the application's origin lacks. */
export function needsOwnCookies(
  { address, parentAddress }: { address: string; parentAddress: string },
  { webOrigin, supportWidgetDomain }: HostSettings,
) {
  if (!URL.canParse(address) || !URL.canParse(parentAddress)) return false;
  const parent = new URL(parentAddress);
  const isBoard = parent.origin === webOrigin && parent.pathname === '/iframewrapper';
  const { hostname } = new URL(address);
  return isBoard || hostname === supportWidgetDomain || hostname.endsWith(`.${supportWidgetDomain}`);
}
