import { logger } from '../Telemetry/logger.ts';
import { sleep } from '#shared/timing.ts';
import { fetchModule } from './fetchModule.ts';

// Kits of other firms that only some places need. Every call adds a new element: look first whether the kit is there.

/** With `integrity` a script runs only when it is the file of that hash. */
type ScriptAttributes = Partial<Pick<HTMLScriptElement, 'type' | 'integrity'>>;

/** Adds a script to the page and resolves once it has run. */
export async function loadScript(url: string, attributes: ScriptAttributes = {}): Promise<HTMLScriptElement> {
  // Many browsers keep a module that failed to load as failed.
  if (attributes.type === 'module') await fetchModule(url);
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.addEventListener('load', () => resolve(script));
    script.addEventListener('error', () => {
      script.remove();
      reject(new Error(`The script was not loaded: ${url}`));
    });
    Object.assign(script, attributes);
    // Browsers check the hash only of what they may read.
    if (attributes.integrity) script.crossOrigin = 'anonymous';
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
export async function loadScriptWithRetries(
  url: string,
  tries = 3,
  pauseMs = 500,
  attributes?: ScriptAttributes,
): Promise<void> {
  for (let failed = 0; failed < tries; failed += 1) {
    if (failed > 0) await sleep(pauseMs);
    try {
      await loadScript(url, attributes);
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
