import { linkForLog } from '../app/links.ts';
import type { LoggerComponent } from '../app/LoggerComponent.ts';
import type { NewWindowRequest, Runtime, RuntimeWindow } from '../runtime/runtime.ts';
import type { HostSettings } from '../settings.ts';
import { isSafeOutside } from '../web/permissions.ts';
import type { MainWindowComponent } from './MainWindowComponent.ts';

/** A site that nobody touches could else fill the screen with pages of the browser. */
const betweenForeignPagesMs = 1000;

/** Decides what becomes of a window that a page wants to open. */
export class NewWindowRule {
  private lastForeignPage = -Infinity;

  constructor(
    private readonly logger: LoggerComponent,
    private readonly mainWindow: Pick<MainWindowComponent, 'baseUrl'>,
    private readonly runtime: Pick<Runtime, 'openExternal'>,
    private readonly settings: Pick<HostSettings, 'webOrigin'>,
  ) {}

  /** Only the client opens windows of the application, those with a size of their own. All others are the browser's. */
  allows({ opener, address, isTab }: NewWindowRequest) {
    const isClient = this.showsClient(opener);
    if (isClient && !isTab) return true;
    if (isClient || this.isForeignPageDue()) this.openInBrowser(address);
    return false;
  }

  private showsClient(window: RuntimeWindow | undefined) {
    return `${window?.address}/`.startsWith(`${this.mainWindow.baseUrl}/`);
  }

  private isForeignPageDue() {
    const now = Date.now();
    if (now - this.lastForeignPage < betweenForeignPagesMs) return false;
    this.lastForeignPage = now;
    return true;
  }

  private openInBrowser(address: string) {
    const { baseUrl } = this.mainWindow;
    const external = address.startsWith(`${baseUrl}/`)
      ? this.settings.webOrigin + address.slice(baseUrl.length)
      : address.replace('app://', 'https://');
    if (isSafeOutside(external)) {
      this.runtime
        .openExternal(external)
        .catch((error) => this.logger.error('Failed to open the browser', { case: 'windowOpen', error }));
    } else {
      this.logger.warn('Address of a new tab refused', { case: 'windowOpen', address: linkForLog(external) });
    }
  }
}
