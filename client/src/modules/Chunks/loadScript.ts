import { logger } from '../Telemetry/logger.ts';
import { sleep } from '#shared/timing.ts';

// Kits of other firms that only some places need. Every call adds a new element: look first whether the kit is there.

/** Adds a script to the page and resolves once it has run. With a hash it runs only when it is the file of that hash. */
export function loadScript(url: string, integrity?: string): Promise<HTMLScriptElement> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.addEventListener('load', () => resolve(script));
    script.addEventListener('error', () => {
      script.remove();
      reject(new Error(`The script was not loaded: ${url}`));
    });
    // Browsers check the hash only of what they may read.
    if (integrity) Object.assign(script, { integrity, crossOrigin: 'anonymous' });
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
export async function loadScriptWithRetries(url: string, tries = 3, pauseMs = 500, integrity?: string): Promise<void> {
  for (let failed = 0; failed < tries; failed += 1) {
    if (failed > 0) await sleep(pauseMs);
    try {
      await loadScript(url, integrity);
      return;
    } catch (error) {
      if (failed < tries - 1) continue;
      logger.error(`Network: Failed to load script from ${url}`, { url, error, case: 'loadScriptWithRetries' });
      throw error;
    }
  }
}

/** Whether the script is there now. */
export function tryLoadScript(...script: Parameters<typeof loadScriptWithRetries>): Promise<boolean> {
  return loadScriptWithRetries(...script).then(
    () => true,
    () => false,
  );
}
