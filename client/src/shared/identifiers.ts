import { getLocalStorageItem, getSessionStorageItem, setLocalStorageItem, setSessionStorageItem } from './storage.ts';

const CLIENT_ID_KEY = 'clientUniqueId';
const TAB_ID_KEY = 'zk_ct_id';

// What this page made itself, so that both ids hold for its whole life where nothing can be stored.
let clientUniqueId: string | undefined;
let tabId: string | undefined;

/** One per browser profile, kept for good. */
export function getClientUniqueId(): string {
  return getStoredClientId() ?? clientUniqueId ?? createClientUniqueId();
}

export function createClientUniqueId(): string {
  if (clientUniqueId) return clientUniqueId;

  const stored = getStoredClientId();
  clientUniqueId = stored ?? randomUuid();
  if (!stored) setLocalStorageItem(CLIENT_ID_KEY, clientUniqueId);
  return clientUniqueId;
}

/** One per browser tab; it outlives a reload. */
export function getTabId(): string {
  if (tabId) return tabId;

  const stored = getSessionStorageItem(TAB_ID_KEY);
  if (stored && typeof stored === 'string') return stored;

  tabId = `${Math.random().toString(32).slice(2)}_${Date.now()}`;
  setSessionStorageItem(TAB_ID_KEY, tabId);
  return tabId;
}

function getStoredClientId(): string | undefined {
  const stored = getLocalStorageItem(CLIENT_ID_KEY);
  return typeof stored === 'string' && uuidV4.test(stored) ? stored : undefined;
}

const uuidV4 = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;

/** `crypto.randomUUID` is missing in the old browsers to which we still have to say that they are too old. */
export function randomUuid(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
