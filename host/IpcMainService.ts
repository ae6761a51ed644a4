/*
 * Registers the answers to the main page's requests about language, full screen, screen sharing,
 * the cookie check and signing in through the browser. Each request passes through one
 * PageRequests, which asks the main window whether the sender is its own page and throws before
 * the handler runs if it is not. The handlers look up the windows when a request comes, so they
 * work on those that exist at that moment. The cookie check result is the only thing remembered
 * between requests.
 */
import type { AuthService } from './AuthService.ts';
import { IpcAppNames } from './bridge/channels.ts';
import type { CookieCheckLine, TextTable } from './bridge/types.ts';
import { deepLinkProtocol } from './links.ts';
import type { LoggerComponent } from './LoggerComponent.ts';
import { PageRequests } from './PageRequests.ts';
import type { Runtime } from './runtime/runtime.ts';
import type { SpaLoggerComponent } from './SpaLoggerComponent.ts';
import { switchLanguage } from './texts.ts';
import type { WindowComponent } from './WindowComponent.ts';

/** Answers the main page's general requests. */
export class IpcMainService {
  private readonly logger: LoggerComponent;
  private readonly requests: PageRequests;
  private cookiesCheckResult?: CookieCheckLine[];

  constructor(
    private readonly windows: WindowComponent,
    private readonly auth: AuthService,
    logger: LoggerComponent,
    protected readonly spaLogger: SpaLoggerComponent,
    runtime: Runtime,
  ) {
    this.logger = logger.scope('IpcMainService');
    this.requests = new PageRequests(runtime, (sender) => windows.mainWindow.isOwnPage(sender), this.logger);
  }

  initIpcHandlers() {
    const { requests, windows } = this;
    const { mainWindow } = windows;

    requests.answer(IpcAppNames.setUserLanguage, (lang: string, texts: TextTable) => this.setUserLanguage(lang, texts));
    requests.answer(IpcAppNames.openScreenSharingPanel, () => this.openScreenSharingPanel());
    requests.answer(IpcAppNames.closeScreenSharingPanel, () => this.closeScreenSharingPanel());
    // The window is read at each request, not at registration, so one that is made later is used
    // as well. Without a window nothing happens, and the state below is reported as false.
    requests.answer(IpcAppNames.enterFullScreenMode, () => mainWindow.window?.setFullScreen(true));
    requests.answer(IpcAppNames.exitFullScreenMode, () => mainWindow.window?.setFullScreen(false));
    requests.answer(IpcAppNames.getFullScreenState, () => mainWindow.window?.isFullScreen ?? false);
    requests.answer(IpcAppNames.getCookiesCheckResult, () => this.getCookiesCheckResult());
    requests.answer(IpcAppNames.openBrowserAuth, ({ path }: { path: string }) => this.openBrowserAuth(path));
  }

  setCookiesCheckResult(result: CookieCheckLine[]) {
    this.cookiesCheckResult = result;
    console.log('Cookies check result:', result);
  }

  getCookiesCheckResult() {
    // Before a result is set the page gets a list with one line of text, so it can show both cases
    // in the same way.
    return this.cookiesCheckResult ?? ['No Cookies check result available'];
  }

  private async setUserLanguage(lang: string, texts: TextTable) {
    this.logger.debug('setUserLanguage()', { case: 'IpcMainService.setUserLanguage', lang });
    await switchLanguage(lang, texts);
  }

  private openScreenSharingPanel() {
    this.logger.debug('openScreenSharingPanel()', { case: 'IpcMainService.openScreenSharingPanel' });
    const { mainWindow, chatWindow, isNoHide } = this.windows;
    mainWindow.openScreenSharingPanel(isNoHide);
    chatWindow?.setFloating('pop-up-menu');
    // With isNoHide set, the protection is switched off and the chat stays visible in captured
    // pictures; the main window gets the same flag for its panel.
    chatWindow?.setContentProtection(!isNoHide);
    chatWindow?.show();
  }

  private closeScreenSharingPanel() {
    this.logger.debug('closeScreenSharingPanel()', { case: 'IpcMainService.closeScreenSharingPanel' });
    const { mainWindow, chatWindow, sketchWindow, screenSharingBorderWindow } = this.windows;
    mainWindow.closeScreenSharingPanel();
    chatWindow?.setContentProtection(false);
    // An open sketch window still needs the chat above it, so the chat then keeps floating after
    // the panel closes.
    if (!sketchWindow.isOpen) chatWindow?.setFloating(null);
    if (screenSharingBorderWindow.isOpened) screenSharingBorderWindow.close();
  }

  private async openBrowserAuth(path: string) {
    try {
      // Has to come first: openBrowserAuth() throws without a configuration. The path is checked
      // there and not here, so a path that is not allowed also ends in the catch below.
      this.auth.initialize({ path, deepLinkProtocol });
      await this.auth.openBrowserAuth();
      this.logger.debug('Browser auth opened successfully', { case: 'openBrowserAuth' });
    } catch (error) {
      this.logger.error('Failed to open browser auth', { case: 'openBrowserAuth', error });
      // Thrown again after logging, so that the page's request is rejected instead of looking like
      // a success.
      throw error;
    }
  }
}
