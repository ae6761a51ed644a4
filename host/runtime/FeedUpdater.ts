import { EventEmitter } from 'node:events';
import type { AppUpdater } from 'electron-updater';
import type { RuntimeUpdater, UpdaterEvents, UpdaterLogger } from './runtime.ts';

/** Updates from a folder on a web server, which holds the installers and a description of the latest version. */
export class FeedUpdater extends EventEmitter<UpdaterEvents> implements RuntimeUpdater {
  private updater!: AppUpdater;

  constructor(private readonly create: () => AppUpdater) {
    super();
  }

  start(feedAddress: string, logger: UpdaterLogger) {
    const updater = this.create();
    this.updater = updater;
    updater.logger = logger;
    // macOS takes the file over only when this is on; else it starts at `quitAndInstall`, too late for a closing window.
    updater.autoInstallOnAppQuit = process.platform === 'darwin';
    updater.setFeedURL({ provider: 'generic', url: feedAddress });
    updater.on('update-available', (version) => this.emit('available', version));
    updater.on('update-not-available', (version) => this.emit('notAvailable', version));
    updater.on('download-progress', (progress) => this.emit('progress', progress));
    updater.on('error', (error) => this.emit('failed', error));
  }

  async check() {
    const result = await this.updater.checkForUpdates();
    // The updater has one event for a download that several checks share, and the last of them may come after it.
    result?.downloadPromise?.then(
      () => this.emit('downloaded'),
      () => {
        // Told by the updater's own event.
      },
    );
    return result?.updateInfo;
  }

  quitAndInstall() {
    this.updater.quitAndInstall();
  }
}
