import { spawn, type ChildProcess } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Browser, type Page } from 'playwright-core';
import { findChromium } from '../../scripts/chromium.mjs';

/** A display of our own with a window manager, so that no window lands on somebody's screen. */
export async function startDisplay() {
  const server = spawn('Xvfb', ['-displayfd', '1', '-screen', '0', '1440x900x24', '-nolisten', 'tcp'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  const number = await new Promise<string>((resolve, reject) => {
    server.stdout.once('data', (data) => resolve(String(data).trim()));
    server.once('error', reject).once('exit', () => reject(new Error('Xvfb ended at once')));
  });
  const name = `:${number}`;
  const manager = spawn('openbox', [], { env: { ...process.env, DISPLAY: name }, stdio: 'ignore' });
  return {
    name,
    close() {
      manager.kill();
      server.kill();
    },
  };
}

/** What the application keeps and reads: its data, its settings, and the client's files. */
export class DataFolder {
  readonly path = mkdtempSync(join(tmpdir(), 'vxl-'));
  private readonly clientFolder = join(this.path, 'client');
  private readonly opened = join(this.path, 'opened');

  constructor() {
    this.write('client/index.html', clientPage);
    this.write('client/assets/client.js', 'document.body.dataset.client = "runs";');
    this.write('secret.txt', 'secret');
    // Stands in for the system's browser, and notes what it is given.
    this.write('bin/xdg-open', `#!/bin/sh\necho "$1" >> '${this.opened}'\n`, 0o755);
    this.settings({});
  }

  settings(settings: object) {
    // The pages over the screen are looked at by themselves: here no window lets the screen show through.
    const own = { clientFolder: this.clientFolder, isOpaqueLayerAllowed: true };
    this.write('settings.json', JSON.stringify({ ...own, ...settings }));
  }

  write(name: string, text: string, mode = 0o644) {
    const file = join(this.path, name);
    mkdirSync(join(file, '..'), { recursive: true });
    writeFileSync(file, text, { mode });
  }

  read = (name: string) => readText(join(this.path, name));
  log = () => this.read('Vortaxel/logs/main.log');
  state = () => JSON.parse(this.read('Vortaxel/main-window-state.json') || '{}');
  openedOutside = () => readText(this.opened).split('\n').filter(Boolean);
  /** A browser that ends writes its last files meanwhile. */
  remove = () => rm(this.path, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
}

/** One start of the application on Chromium, and what a person does with its windows. */
export class Application {
  readonly exit: Promise<number | null>;
  /** What the person reads in their terminal. */
  output = '';
  private readonly process: ChildProcess;
  private browser!: Browser;

  private constructor(command: string[], display: string, data: DataFolder) {
    const [program = '', ...words] = command;
    this.process = spawn(program, words, {
      stdio: ['ignore', 'pipe', 'ignore'],
      // What it starts ends with it.
      detached: true,
      env: {
        ...process.env,
        NODE_ENV: 'production',
        RUNTIME: 'chromium',
        DISPLAY: display,
        CHROMIUM_PATH: findChromium(),
        XDG_CONFIG_HOME: data.path,
        VORTAXEL_SETTINGS: join(data.path, 'settings.json'),
        PATH: `${data.path}/bin:${process.env.PATH}`,
      },
    });
    this.process.stdout!.on('data', (text) => (this.output += text));
    this.exit = new Promise((resolve) => this.process.once('exit', resolve));
  }

  /** Ends when the first page is there, or when the program has ended. */
  static async start(command: string[], display: string, data: DataFolder, patienceMs = 20_000) {
    const portFile = 'Vortaxel/Chromium/DevToolsActivePort';
    const before = data.read(portFile);
    const application = new Application(command, display, data);
    const deadline = Date.now() + patienceMs;
    while (application.process.exitCode === null) {
      const port = data.read(portFile);
      if (port && port !== before) {
        application.browser ??= await chromium.connectOverCDP(`http://127.0.0.1:${port.split('\n')[0]}`);
        if (application.pages().some((page) => !page.url().startsWith('data:'))) break;
      }
      if (Date.now() > deadline) throw new Error('The application shows no page');
      await wait(20);
    }
    return application;
  }

  pages(): Page[] {
    return this.browser.contexts().flatMap((context) => context.pages());
  }

  /** The client's page. */
  get page() {
    return this.pages()[0]!;
  }

  /** Where the client's window stands. */
  async bounds() {
    const { bounds } = await this.window();
    return bounds;
  }

  /** As a person moves the window, sizes it or uses its buttons. */
  async place(bounds: object) {
    const { session, windowId } = await this.window();
    await session.send('Browser.setWindowBounds', { windowId, bounds });
  }

  /** As a person closes the window, who has used its page before. */
  async close() {
    const { page } = this;
    // Without a listener the tools of this check would answer the page's question.
    page.on('dialog', () => {});
    await page.locator('h1').click();
    void page.close({ runBeforeUnload: true }).catch(() => {});
  }

  async end() {
    const group = -this.process.pid!;
    if (this.process.exitCode === null) process.kill(group);
    await this.exit;
    // Its browser ends after it.
    const deadline = Date.now() + 10_000;
    while (isRunning(group)) {
      if (Date.now() > deadline) throw new Error('The browser of the application goes on');
      await wait(20);
    }
  }

  private async window() {
    const session = await this.page.context().newCDPSession(this.page);
    return { session, ...(await session.send('Browser.getWindowForTarget')) };
  }
}

/** Answers a box of the application, which may have gone before the click has ended. */
export const press = (shown: Page, name: string) =>
  shown
    .getByRole('button', { name })
    .click()
    .catch(() => {});

/** The words that start a built application, so that a check can look into its windows. The system adds a link to them. */
export const commandOf = (folder: string, ...words: string[]) => [
  process.execPath,
  `${folder}/out/main/chromium.js`,
  '--remote-debugging-port=0',
  ...words,
];

function isRunning(processId: number) {
  try {
    return process.kill(processId, 0);
  } catch {
    return false;
  }
}

const readText = (file: string) => (existsSync(file) ? readFileSync(file, 'utf8') : '');

const clientPage = `<!doctype html>
<title>Client</title>
<script type="application/json" id="settings"></script>
<h1>Client</h1>
<a href="/plans" target="_blank">plans</a>
<a href="other-program://run/1" target="_blank">program</a>
<script type="module" src="/assets/client.js"></script>`;
