import { logger } from '../Telemetry/logger.ts';
import { sleep } from './timing.ts';

// Kits of other firms that only some places need. Every call adds a new element: look first whether the kit is there.

/** Adds a script to the page and resolves once it has run. */
export function loadScript(url: string): Promise<HTMLScriptElement> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.addEventListener('load', () => resolve(script));
    script.addEventListener('error', () => {
      script.remove();
      reject(new Error(`The script was not loaded: ${url}`));
    });
    script.src = url;
    document.head.append(script);
  });
}

export function loadStylesheet(url: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const link = Object.assign(document.createElement('link'), { type: 'text/css', rel: 'stylesheet' });
    link.addEventListener('load', () => resolve());
    link.addEventListener('error', () => reject());
    link.href = url;
    document.head.append(link);
  });
}

/** Rejects with the error of the last try. */
export async function loadScriptWithRetries(url: string, tries = 3, pauseMs = 500): Promise<void> {
  for (let failed = 0; failed < tries; failed += 1) {
    if (failed > 0) await sleep(pauseMs);
    try {
      await loadScript(url);
      return;
    } catch (error) {
      if (failed < tries - 1) continue;
      logger.error(`Network: Failed to load script from ${url}`, { url, error, case: 'loadScriptWithRetries' });
      throw error;
    }
  }
}

/** Whether the script is there now. */
export function tryLoadScript(url: string, tries?: number, pauseMs?: number): Promise<boolean> {
  return loadScriptWithRetries(url, tries, pauseMs).then(
    () => true,
    () => false,
  );
}
