import { type AxiosInstance, isAxiosError } from 'axios';
import { action, observable, observableRef } from 'mobx';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { logger } from '../Telemetry/logger.ts';

/**
 * Drives the updater of the desktop application. At the start the host asks before it installs anything; once the
 * service no longer answers this version, the update must come and its progress is shown.
 */
export class DesktopAppUpdaterStore {
  /** In percent; undefined until something has been downloaded. */
  @observable accessor progress: number | undefined;
  /** Why the running check brings no update. */
  @observableRef accessor error: unknown;
  @observable accessor shouldShowUpdateProgress = false;
  @observable private accessor isInitialised = false;
  private interceptorId: number | undefined;

  constructor(readonly api: AxiosInstance) {}

  get isReady() {
    return this.isInitialised;
  }

  @action init() {
    if (this.isReady) return;
    logger.info('Autoupdate mounted');
    if (this.interceptorId === undefined) {
      logger.info('DesktopAppUpdater: Autoupdate 410 interceptor installed');
      this.interceptorId = this.api.interceptors.response.use(undefined, (failure) => this.handleFailure(failure));
    }
    this.checkForUpdates({ showUI: false });
    this.isInitialised = true;
  }

  @action checkForUpdates({ showUI }: { showUI: boolean }) {
    logger.info('DesktopAppUpdater: Autoupdate check started');
    this.reset();
    globalThis.desktopApi?.checkForUpdates({
      shouldAskToUpdate: !showUI,
      onDownloadProgress: (percent) => this.handleUpdateDownloadProgress(percent),
      onError: (error) => this.handleUpdateError(error),
      onUpdateNotAvailable: () => this.handleUpdateNotAvailable(),
    });
    if (showUI) this.shouldShowUpdateProgress = true;
  }

  tryCheckUpdates() {
    if (!this.isReady) throw new Error('DesktopAppUpdater is not ready');
    this.checkForUpdates({ showUI: true });
  }

  @action reset() {
    this.progress = undefined;
    this.error = undefined;
    this.shouldShowUpdateProgress = false;
  }

  @action handleUpdateDownloadProgress(percent: number) {
    this.progress = Math.round(percent);
  }

  @action handleUpdateError(error: unknown) {
    logger.error('DesktopAppUpdater: Autoupdate error', { case: 'checkForUpdates', error });
    this.error = error;
  }

  /** The service refuses this version, so without an update the person needs the other ways out. */
  @action handleUpdateNotAvailable() {
    logger.info('Update is not available');
    if (this.shouldShowUpdateProgress) this.error = new Error('Update is not available');
  }

  /** The request has failed for its caller all the same. */
  private handleFailure(failure: unknown): Promise<never> {
    if (isAxiosError(failure) && failure.response?.status === 410) {
      logger.info('DesktopAppUpdater: Autoupdate deprecated version detected');
      this.checkForUpdates({ showUI: true });
    }
    return Promise.reject(failure as Error);
  }
}

let store: DesktopAppUpdaterStore | undefined;

/** The page's one store, made when it is first asked for. */
export const getDesktopAppUpdaterStore = () => (store ??= new DesktopAppUpdaterStore(pelQuintApiClient.api));
