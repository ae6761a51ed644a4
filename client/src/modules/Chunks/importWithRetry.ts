import { reloadPage } from '../Shared/address.ts';
import { getSessionStorage, getSessionStorageItem, setSessionStorageItem } from '../Shared/storage.ts';
import { sleep } from '../Shared/timing.ts';
import { logger } from '../Telemetry/logger.ts';

/** Session storage: this tab has reloaded the page for a chunk that would not load. It does so once. */
const PAGE_RELOADED_KEY = 'zk_chunk_page_reloaded';

/**
 * Loads a chunk of the build, in several tries. When all of them fail, the page reloads once per tab: it may be older
 * than the build on the server. After that the last failure is the caller's.
 */
export async function importWithRetry<Module>(
  load: () => Promise<Module>,
  attempts = 3,
  delayMs = 1000,
): Promise<Module> {
  try {
    return await load();
  } catch (failure) {
    const message = String((failure as Error | undefined)?.message ?? failure);
    await sleep(delayMs);
    if (attempts > 1) {
      await loadMissingStyles(message);
      return importWithRetry(load, attempts - 1, delayMs);
    }
    // The page is being replaced: nobody needs an answer any more.
    if (reloadPageOnceForChunk(chunkNameOf(message))) return new Promise(() => undefined);
    throw failure;
  }
}

/** Whether the reload has begun. */
export function reloadPageOnceForChunk(chunkName: string): boolean {
  if (!getSessionStorage() || getSessionStorageItem(PAGE_RELOADED_KEY) === 'true') return false;
  setSessionStorageItem(PAGE_RELOADED_KEY, 'true');
  logger.warn(`Asset: Failed to load chunk(${chunkName}), trying to reload the page`);
  reloadPage();
  return true;
}

function chunkNameOf(message: string): string {
  return /Failed to fetch dynamically imported module:\s+(\S+)/i.exec(message)?.[1] ?? 'unknown-chunk';
}

/** The build's own loader asks for the stylesheets of a chunk once only and would show the next try without them. */
async function loadMissingStyles(message: string) {
  const address = /Unable to preload CSS for (\S+)/.exec(message)?.[1];
  if (!address) return;
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href: address });
  await new Promise((resolve) => {
    link.addEventListener('load', resolve);
    link.addEventListener('error', resolve);
    document.head.append(link);
  });
}
