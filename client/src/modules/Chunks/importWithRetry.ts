import { reloadPage } from '#shared/address.ts';
import { getSessionStorage, getSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { sleep } from '#shared/timing.ts';
import { logger } from '../Telemetry/logger.ts';

/** Session storage: this tab has reloaded the page for a chunk that would not load. It does so once. */
const PAGE_RELOADED_KEY = 'zk_chunk_page_reloaded';

let keepers = 0;

/** No reload from now on: a call, or a film that is being sent, would end with the page. Answers how to allow it again. */
export function keepPage() {
  keepers += 1;
  return () => void (keepers -= 1);
}

/**
 * Loads a chunk of the build, in several tries. When all of them fail, the page reloads once per tab: it may be older
 * than the build on the server. After that, and while the page is kept, the last failure is the caller's.
 */
export async function importWithRetry<Module>(load: () => Promise<Module>): Promise<Module> {
  try {
    return await importInTries(load);
  } catch (failure) {
    const message = String((failure as Error | undefined)?.message ?? failure);
    // The page is being replaced: nobody needs an answer any more.
    if (reloadPageOnceForChunk(chunkNameOf(message))) return new Promise(() => undefined);
    throw failure;
  }
}

/**
 * For a chunk that nobody waits for yet: whoever needs it later loads it again if it did not come. Without a network it
 * waits for one, so that nobody's call ends in a reload for want of a panel.
 */
export async function importInTries<Module>(load: () => Promise<Module>, attempts = 3): Promise<Module> {
  try {
    return await load();
  } catch (failure) {
    const isOffline = globalThis.navigator?.onLine === false;
    await (isOffline ? untilOnline() : sleep(PAUSE_MS));
    const left = isOffline ? attempts : attempts - 1;
    if (left > 0) return importInTries(load, left);
    throw failure;
  }
}

const untilOnline = () => new Promise((resolve) => addEventListener('online', resolve, { once: true }));

export const PAUSE_MS = 1000;

/** Whether the reload has begun. */
export function reloadPageOnceForChunk(chunkName: string): boolean {
  if (keepers || !getSessionStorage() || getSessionStorageItem(PAGE_RELOADED_KEY) === 'true') return false;
  setSessionStorageItem(PAGE_RELOADED_KEY, 'true');
  logger.warn(`Asset: Failed to load chunk(${chunkName}), trying to reload the page`);
  reloadPage();
  return true;
}

function chunkNameOf(message: string): string {
  return /Failed to fetch dynamically imported module:\s+(\S+)/i.exec(message)?.[1] ?? 'unknown-chunk';
}
