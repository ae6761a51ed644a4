import { serializeError } from 'serialize-error';

// JSON values in the browser's storages. Nothing here throws: a browser that keeps nothing still runs the client.

export function getLocalStorageItem<Value = unknown>(key: string): Value | null {
  return parse<Value>(local.read(key));
}

/** The stored text as it is. */
export function getLocalStorageRaw(key: string): string | null {
  return local.read(key);
}

export function setLocalStorageItem(key: string, value: unknown) {
  local.change((storage) => storage.setItem(key, JSON.stringify(value)));
}

export function removeLocalStorageItem(key: string) {
  local.change((storage) => storage.removeItem(key));
}

/** Every item whose key begins like this, in both storages. */
export function removeStoredItems(keyStart: string) {
  for (const storages of [local, session]) {
    storages.change((storage) => {
      for (const key of Object.keys(storage)) if (key.startsWith(keyStart)) storage.removeItem(key);
    });
  }
}

export function getSessionStorage(): Storage | null {
  return session.reach();
}

export function getSessionStorageItem<Value = unknown>(key: string): Value | null {
  return parse<Value>(session.read(key));
}

export function setSessionStorageItem(key: string, value: unknown) {
  session.change((storage) => storage.setItem(key, JSON.stringify(value)));
}

export function removeSessionStorageItem(key: string) {
  session.change((storage) => storage.removeItem(key));
}

class SafeStorage {
  /** Set by a security error: from then on the page does without this storage and does not ask again. */
  private isBlocked = false;

  constructor(
    private readonly name: 'localStorage' | 'sessionStorage',
    private readonly failure: string,
  ) {}

  reach(): Storage | null {
    if (this.isBlocked) return null;
    try {
      return globalThis[this.name] ?? null;
    } catch (error) {
      this.report(error);
      return null;
    }
  }

  read(key: string): string | null {
    try {
      return this.reach()?.getItem(key) ?? null;
    } catch (error) {
      this.report(error);
      return null;
    }
  }

  change(operation: (storage: Storage) => void) {
    const storage = this.reach();
    if (!storage) return;
    try {
      operation(storage);
    } catch (error) {
      console.error(error);
    }
  }

  private report(error: unknown) {
    console.error(this.failure, serializeError(error));
    this.isBlocked ||= (error as Error | undefined)?.name === 'SecurityError';
  }
}

const local = new SafeStorage('localStorage', 'Get local storage error');
const session = new SafeStorage('sessionStorage', 'Get session storage error');

function parse<Value>(text: string | null): Value | null {
  if (text === null) return null;
  try {
    return JSON.parse(text) as Value;
  } catch {
    return null;
  }
}
