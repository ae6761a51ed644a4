import type { RuntimeClipboard } from '../runtime.ts';
import type { DevToolsSession } from './DevTools.ts';

/** The browser's own pages may use the clipboard as those on https may, and this one needs no network. */
const address = 'chrome://version';

/**
 * The system's clipboard by way of a page that nobody sees: the browser gives it to pages only, and only to one that
 * believes to have the focus.
 */
export class ChromiumClipboard implements RuntimeClipboard {
  private page?: Promise<DevToolsSession>;

  constructor(
    private readonly send: (method: string, params?: object) => Promise<any>,
    private readonly sessionOf: (sessionId: string) => DevToolsSession,
  ) {}

  read(): Promise<string> {
    return this.evaluate('navigator.clipboard.readText()');
  }

  async write(text: string) {
    await this.evaluate(`navigator.clipboard.writeText(${JSON.stringify(text)})`);
  }

  private async evaluate(expression: string) {
    this.page ??= this.open();
    // Another try gets another page.
    const page = await this.page.catch((error) => {
      this.page = undefined;
      throw error;
    });
    const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
      expression,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    });
    if (exceptionDetails) throw new Error(`The clipboard can’t be reached: ${result.description}`);
    return result.value;
  }

  private async open() {
    await this.send('Browser.grantPermissions', {
      origin: address,
      permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'],
    });
    const { targetId } = await this.send('Target.createTarget', { url: 'about:blank', hidden: true, background: true });
    const { sessionId } = await this.send('Target.attachToTarget', { targetId, flatten: true });
    const page = this.sessionOf(sessionId);
    await page.send('Page.navigate', { url: address });
    await page.send('Emulation.setFocusEmulationEnabled', { enabled: true });
    return page;
  }
}
