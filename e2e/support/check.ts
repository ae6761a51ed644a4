/* oxlint-disable no-empty-pattern -- the runner reads from the pattern what a fixture needs */
import { mkdirSync, writeFileSync } from 'node:fs';
import type { BrowserContext, Page } from 'playwright-core';
import { inject, test as base } from 'vitest';
import type { Settings } from '../../client/src/settings.ts';
import { fakeDevices, launchBrowser } from './launchBrowser.ts';
import { startService } from '../../service/main.ts';
import type { PlannedAnswer, RecordedRequest } from '../../service/http/steering.ts';

export { expect, describe } from 'vitest';

export interface Visit {
  theme?: 'light' | 'dark';
  /** A phone's width, with touch. By its user agent it is a small tablet. */
  isPhone?: boolean;
  /** A touch screen that is held upright and says what it is. */
  device?: keyof typeof devices;
  language?: string;
  /** Another tab of the same person. */
  sameAs?: Page;
}

const android = 'Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0';
const devices = {
  phone: { viewport: { width: 390, height: 844 }, userAgent: `${android} Mobile Safari/537.36` },
  tablet: { viewport: { width: 820, height: 1180 }, userAgent: `${android} Safari/537.36` },
};

/**
 * A check in a real browser. `service` is a local service of the check's own; `open` brings a new person with a fake
 * camera and microphone to an address. When a check fails, a picture and the console of every page stay in
 * `e2e/failures/`.
 */
export const check = base
  .extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
    const asOnPhones = '--pull-to-refresh=1';
    const browser = await launchBrowser([...fakeDevices, '--autoplay-policy=no-user-gesture-required', asOnPhones]);
    onCleanup(() => browser.close());
    return browser;
  })
  /** What this file's checks want different in the page's settings. */
  .extend('settings', (): Partial<Settings> => ({}))
  .extend('service', async ({ settings }, { onCleanup }) => {
    const service = await startService({
      port: 0,
      clientDirectory: inject('clientDirectory'),
      isSteered: true,
      settings: { retryDelayMs: 20, ...settings },
    });
    onCleanup(() => service.close());
    return { ...service, ...createSteeringWheel(service.origin) };
  })
  .extend('open', async ({ browser, service, task }, { onCleanup }) => {
    const contexts: BrowserContext[] = [];
    const logs = new Map<Page, string[]>();

    onCleanup(async () => {
      if (task.result?.state === 'fail') await keepEvidence(task.name, logs);
      await Promise.all(contexts.map((context) => context.close()));
    });

    return async (address = '/', { theme = 'light', isPhone, device, language = 'en', sameAs }: Visit = {}) => {
      const hasTouch = isPhone || Boolean(device);
      const context =
        sameAs?.context() ??
        (await browser.newContext({
          baseURL: service.origin,
          colorScheme: theme,
          locale: language,
          viewport: isPhone ? devices.phone.viewport : { width: 1280, height: 800 },
          hasTouch,
          isMobile: hasTouch,
          ...(device && devices[device]),
          permissions: ['camera', 'microphone', 'clipboard-read', 'clipboard-write'],
        }));
      if (!sameAs) {
        contexts.push(context);
        await context.addInitScript(logInFull);
        if (hasTouch) await context.addInitScript(forgetScreenCapture);
      }

      const page = await context.newPage();
      const log: string[] = [];
      logs.set(page, log);
      page.on('console', (message) => log.push(`${message.type()}: ${message.text()}`));
      page.on('pageerror', (error) => log.push(`uncaught: ${error.stack ?? error.message}`));
      await page.goto(address);
      return Object.assign(page, { log });
    };
  });

/** Runs in the page. Phones and tablets can't share a screen, and are known by that. */
function forgetScreenCapture() {
  if (navigator.mediaDevices) Reflect.deleteProperty(MediaDevices.prototype, 'getDisplayMedia');
}

/** Runs in the page: log lines reach the check with everything that hangs on them, not with a preview. */
function logInFull() {
  const inFull = (_: string, value: unknown) =>
    value instanceof Error ? { ...value, message: value.message, stack: value.stack } : value;
  const write = (value: unknown) => {
    if (typeof value !== 'object') return String(value);
    try {
      return JSON.stringify(value, inFull);
    } catch {
      return String(value);
    }
  };
  for (const level of ['debug', 'info', 'log', 'warn', 'error'] as const) {
    const print = console[level].bind(console);
    console[level] = (...values: unknown[]) => print(values.map(write).join(' '));
  }
}

/** The service's control API. */
function createSteeringWheel(origin: string) {
  const control = async (name: string, body: object = {}): Promise<unknown> => {
    const response = await fetch(`${origin}/control/${name}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`The service refused "${name}" with ${response.status}`);
    return response.json();
  };
  return {
    control,
    /** Plans what the next requests to a path get. */
    answer: (plan: PlannedAnswer) => control('answer', plan),
    /** The requests that came so far, as "POST /v1/auth/token" finds them; all of them without a filter. */
    async requests(filter = ''): Promise<RecordedRequest[]> {
      const recorded = (await control('requests')) as RecordedRequest[];
      return recorded.filter(({ method, path }) => `${method} ${path}`.startsWith(filter));
    },
  };
}

async function keepEvidence(name: string, logs: Map<Page, string[]>) {
  const directory = 'e2e/failures';
  mkdirSync(directory, { recursive: true });
  const file = `${directory}/${name.replace(/[^\p{L}\d]+/gu, '-').slice(0, 80)}`;
  let number = 0;
  for (const [page, log] of logs) {
    number += 1;
    writeFileSync(`${file}-${number}.log`, [page.url(), ...log].join('\n'));
    if (!page.isClosed()) await page.screenshot({ path: `${file}-${number}.png` }).catch(() => undefined);
  }
}
