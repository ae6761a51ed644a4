/*
 * Hooks a download-only updater into electron-updater. The base class reads the feed through the
 * executor put in at the end of the constructor and calls doDownloadUpdate, which hands the chosen
 * file back together with a task that fetches it over the same executor. A wish to install ends in
 * the application's cannotInstall.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import http, { type RequestOptions } from 'node:http';
import https from 'node:https';
import { join } from 'node:path';
import { BaseUpdater } from 'electron-updater';
import type { DownloadUpdateOptions } from 'electron-updater/out/AppUpdater.js';
import { ElectronHttpExecutor } from 'electron-updater/out/electronHttpExecutor.js';

interface Application {
  name: string;
  version: string;
  dataFolder: string;
  cannotInstall(): void;
}

/** Reads the feed, downloads the new version and checks it, and stops there: nothing is installed that it could replace. */
export class DownloadingUpdater extends BaseUpdater {
  private readonly requests = new Requests();

  constructor(private readonly application: Application) {
    const { name, version, dataFolder } = application;
    const folder = join(dataFolder, 'updates');
    const appUpdateConfigPath = join(folder, 'app-update.yml');
    mkdirSync(folder, { recursive: true });
    // The base class takes the name of its cache folder from this file, so with baseCachePath the
    // downloads go to updates/downloaded.
    writeFileSync(appUpdateConfigPath, 'updaterCacheDirName: downloaded');
    super(null, {
      name,
      version,
      isPackaged: true,
      appUpdateConfigPath,
      userDataPath: folder,
      baseCachePath: folder,
      whenReady: async () => {},
      relaunch() {},
      quit() {},
      onQuit() {},
    });
    // Must follow super(): the base constructor sets an executor of its own, and `requests`
    // doesn't exist before.
    Object.assign(this, { httpExecutor: this.requests });
  }

  protected override doDownloadUpdate(downloadUpdateOptions: DownloadUpdateOptions) {
    const { provider, info } = downloadUpdateOptions.updateInfoAndProvider;
    // Only the first file counts. Its extension is what follows the last dot: /app.tar.gz gives
    // gz.
    const [fileInfo] = provider.resolveFiles(info);
    if (!fileInfo) throw new Error('The feed names no file');
    return this.executeDownload({
      fileExtension: fileInfo.url.pathname.split('.').at(-1)!,
      fileInfo,
      downloadUpdateOptions,
      task: async (file, options) => void (await this.requests.download(fileInfo.url, file, options)),
    });
  }

  /**
   * False tells the base class that no installation has begun, so it doesn't go on to quit.
   */
  protected override doInstall() {
    this.application.cannotInstall();
    return false;
  }
}

class Requests extends ElectronHttpExecutor {
  /**
   * Node makes the requests in place of Electron's net module. Whatever isn't exactly http: goes
   * over HTTPS.
   */
  override createRequest(options: RequestOptions, callback: (response: any) => void): any {
    return (options.protocol === 'http:' ? http : https).request(options, callback);
  }
}
