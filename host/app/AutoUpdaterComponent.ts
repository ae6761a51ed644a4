/*
 * Checks an update feed every half hour and at the page's request, and decides what happens to a
 * finished download. The updater reports through events, which are logged and in part passed on to
 * the page. Two flags steer the outcome: whether the latest check allows a question, and whether
 * the question was already put in this run. Depending on them and on the main window, a download
 * is installed at once, asked about or left alone. While the question is open, links can't
 * navigate the page.
 */
import { IpcAppNames } from '../bridge/channels.ts';
import { aBoolean, aRecord } from '../requests/checks.ts';
import type { LoggerComponent } from './LoggerComponent.ts';
import type { PageRequests } from '../requests/PageRequests.ts';
import type { Runtime } from '../runtime/runtime.ts';
import type { HostSettings } from '../settings.ts';
import { text } from '../texts.ts';
import type { WindowComponent } from '../windows/WindowComponent.ts';

const UPDATE_CHECK_INTERVAL_MINUTES = 30;

/**
 * Keeps the application up to date. A new version is downloaded by itself; then the person is asked once, or, when the
 * service no longer takes this version, it is installed at once.
 */
export class AutoUpdaterComponent {
  private readonly logger: LoggerComponent;
  private updateCheckInterval?: NodeJS.Timeout;
  /**
   * Belongs to the latest check: the page sets it with its request, and the timer sets it back to
   * true. It is read when a version is found and again when its download is done.
   */
  private shouldAskToUpdate = true;
  /**
   * Never set back, so the person is asked at most once in each run, even after putting the update
   * off.
   */
  private alreadyAskedToUpdate = false;

  constructor(
    logger: LoggerComponent,
    private readonly windows: WindowComponent,
    private readonly runtime: Runtime,
    private readonly settings: HostSettings,
    private readonly requests: PageRequests,
  ) {
    this.logger = logger.scope('AutoUpdaterComponent');
  }

  /** The first check is the page's. */
  initAutoUpdates() {
    const { updater } = this.runtime;
    const { updateOrigin } = this.settings;
    if (!updateOrigin) {
      // Without an update origin the updater is never started, but the page still gets a reply to
      // its request and hears that there is nothing new.
      this.requests.answer(IpcAppNames.checkForUpdates, () => this.tellPage(IpcAppNames.updateNotAvailable));
      return;
    }
    const feedUrl = `${updateOrigin}/vortaxel-desktop`;
    this.logger.info('Init auto updates', { case: 'initAutoUpdates', feedUrl });
    updater.start(feedUrl, this.logger);

    updater.on('failed', (error) => {
      this.logger.error('Update error', { case: 'initAutoUpdates', error });
      this.tellPage(IpcAppNames.updateCheckError, error);
    });
    updater.on('downloaded', () => this.onDownloaded());
    updater.on('progress', (progress) => {
      this.logger.info('download progress', { case: 'download-progress', progress });
      this.tellPage(IpcAppNames.updateDownloadProgress, progress.percent);
    });
    updater.on('available', (info) => {
      this.logger.info('Update available', { case: 'update-available', info });
      // Once a version is found there is no need to look further, so the timer ends here, before
      // the download is complete.
      this.stopPeriodicCheck();
      // An update that will be installed unasked must not be crossed by a link that opens a room
      // in the meantime.
      if (!this.shouldAskToUpdate) this.windows.mainWindow.disableNavigationByUrl();
    });
    updater.on('notAvailable', (info) => {
      this.logger.info('Update not available', { case: 'update-not-available', info });
      this.tellPage(IpcAppNames.updateNotAvailable);
    });

    // First fires after 30 * 60 * 1000 = 1,800,000 ms and not at once. Checks by the timer may ask
    // the person and so never force an update.
    this.updateCheckInterval = setInterval(
      () => {
        this.shouldAskToUpdate = true;
        // The updater tells its failures itself.
        updater.check().catch(() => {});
      },
      UPDATE_CHECK_INTERVAL_MINUTES * 60 * 1000,
    );
    const check = aRecord({ shouldAskToUpdate: aBoolean });
    this.requests.answer(IpcAppNames.checkForUpdates, (wanted) => this.checkForUpdates(wanted), check);
  }

  private async checkForUpdates({ shouldAskToUpdate }: { shouldAskToUpdate: boolean }) {
    // Set before the check starts, because the updater's events can come while it is awaited and
    // they read this flag.
    this.shouldAskToUpdate = shouldAskToUpdate;
    this.logger.info('Update check started', { case: 'checkForUpdates' });
    try {
      const info = await this.runtime.updater.check();
      this.logger.info('Update check result', { case: 'checkForUpdates', info });
    } catch (error) {
      this.logger.error('The updater raised an exception', { case: 'checkForUpdates', error });
      // The failure reaches the page as a message of its own; the request itself is not rejected.
      this.tellPage(IpcAppNames.updateCheckError, error);
    }
  }

  private onDownloaded() {
    const context = { case: 'initAutoUpdates' };
    // Without a window there is nobody to ask and no call to interrupt, so this case comes before
    // the flag is looked at.
    if (!this.windows.mainWindow.window) {
      this.logger.info('Force update started because main window is not created', context);
      this.installUpdate();
    } else if (this.shouldAskToUpdate) {
      this.askToUpdate().catch((error) => this.logger.error('Failed to ask for the update', { ...context, error }));
    } else {
      this.logger.info('Force update due critical update', context);
      this.installUpdate();
    }
  }

  private async askToUpdate() {
    // From the question on, so that a second download does not ask beside it.
    if (this.alreadyAskedToUpdate) return;
    const { mainWindow } = this.windows;
    const { window: parent } = mainWindow;
    if (!parent) {
      this.logger.warn('Autoupdate: main window is not created yet', { case: 'askToUpdate' });
      return;
    }
    // Set only after the window was found, so that an attempt without one does not use up the
    // single question.
    this.alreadyAskedToUpdate = true;

    // No link may change the page while the question is open.
    mainWindow.disableNavigationByUrl();
    try {
      const answer = await this.runtime.showMessageBox({
        kind: 'info',
        title: text('autoUpdater.updateDialogTitle'),
        message: text('autoUpdater.updateDialogMessage'),
        detail: text('autoUpdater.updateDialogDetails'),
        buttons: [text('autoUpdater.updateNow'), text('autoUpdater.updateLater')],
        // Whoever types at that moment stays in the call.
        defaultButton: 1,
        cancelButton: 1,
        isUnexpected: true,
        parent,
      });
      // 0 is the first button, "update now". Any other answer, including the cancel button 1, puts
      // the update off.
      if (answer === 0) this.installUpdate();
      else this.postponeUpdate();
    } finally {
      // Also runs when the box fails; otherwise links would stay blocked.
      mainWindow.enableNavigationByUrl();
    }
  }

  /**
   * Until the window closes. macOS holds the file already and installs it when the application ends, which then stays
   * closed. On Windows the next start offers the version again.
   */
  private postponeUpdate() {
    this.stopPeriodicCheck();
    const { platform } = this.runtime;
    // Leaves before the exit confirmation is switched off, so on Windows closing the window can
    // still ask as usual.
    if (platform === 'win32') return;
    const { mainWindow } = this.windows;
    mainWindow.disableAppExitConfirmation();
    // Bound to the window that is open now, and only once. macOS is left out because there the
    // system installs the file when the application ends.
    if (platform !== 'darwin') mainWindow.window?.once('close', () => this.installUpdate());
  }

  private installUpdate() {
    // Comes before quitting, so that the question about leaving does not hold up the installation.
    this.windows.mainWindow.disableAppExitConfirmation();
    this.runtime.updater.quitAndInstall();
  }

  private stopPeriodicCheck() {
    // Can be called repeatedly: clearing an undefined timer does nothing.
    clearInterval(this.updateCheckInterval);
    this.updateCheckInterval = undefined;
  }

  private tellPage(channel: string, ...values: unknown[]) {
    // Without a main window the message is dropped, not kept for later.
    this.windows.mainWindow.window?.send(channel, ...values);
  }
}
