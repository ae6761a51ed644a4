import { createContext, type ReactNode, useEffect, useState } from 'react';
import { loadScriptWithRetries } from '#modules/Chunks/loadScript.ts';
import { settings } from '../../../settings.ts';
import { getCaptchaProvider } from './captchaType.ts';

/** Asks Google for a token; null until its client is there. */
export type ExecuteGoogleCaptcha = (action: string) => Promise<string>;
export const GoogleCaptchaContext = createContext<ExecuteGoogleCaptcha | null>(null);

/** Around every page with a form that needs a captcha: it brings the client that the form then asks. */
export const CaptchaProvider = ({ children }: { children: ReactNode }) =>
  getCaptchaProvider() === 'google' ? <GoogleCaptchaProvider>{children}</GoogleCaptchaProvider> : children;

const GoogleCaptchaProvider = ({ children }: { children: ReactNode }) => {
  const [execute, setExecute] = useState<ExecuteGoogleCaptcha | null>(null);
  useEffect(() => {
    loadGoogleClient().then(
      (client) => setExecute(() => (action: string) => client.execute(settings.googleCaptchaKey, { action })),
      () => undefined,
    );
  }, []);
  return <GoogleCaptchaContext value={execute}>{children}</GoogleCaptchaContext>;
};

interface GoogleClient {
  ready(onReady: () => void): void;
  execute(siteKey: string, options: { action: string }): Promise<string>;
}

let client: Promise<GoogleClient> | undefined;

/** Once per page; a page on which it failed may try again. */
function loadGoogleClient(): Promise<GoogleClient> {
  client ??= load();
  client.catch(() => (client = undefined));
  return client;
}

async function load() {
  await loadScriptWithRetries(`${settings.googleCaptchaScript}?render=${settings.googleCaptchaKey}`);
  const { grecaptcha } = globalThis as unknown as { grecaptcha: GoogleClient };
  await new Promise<void>((resolve) => grecaptcha.ready(resolve));
  // Not the client itself: a promise would take an object with a `then` for another promise.
  return { ready: grecaptcha.ready, execute: (...call) => grecaptcha.execute(...call) } satisfies GoogleClient;
}
