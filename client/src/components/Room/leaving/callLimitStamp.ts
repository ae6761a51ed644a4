import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';

/** Local storage: when calls of the free plan ended by the time limit, by the alias of the room. */
const STAMPS_KEY = 'zk_owner_call_limit_ts';
/** So long after such a call its room stays closed. */
export const RE_ENTRY_WAIT_MS = 5 * 60_000;

export interface CallLimitStamp {
  spaceId: string;
  roomAlias: string;
  /** Empty for a visitor without an account. */
  userId: string;
  /** In milliseconds since the epoch. */
  endedAt: number;
}

type Stamps = Record<string, CallLimitStamp>;

export function getCallLimitStamp(roomAlias: string): CallLimitStamp | null {
  return readStamps()[roomAlias] ?? null;
}

export function setCallLimitStamp(stamp: CallLimitStamp) {
  setLocalStorageItem(STAMPS_KEY, { ...readStamps(), [stamp.roomAlias]: stamp });
}

export function removeCallLimitStamp(roomAlias: string) {
  const { [roomAlias]: _, ...others } = readStamps();
  setLocalStorageItem(STAMPS_KEY, others);
}

export function isCallLimitStampActive(stamp: CallLimitStamp | null | undefined, roomAlias: string): boolean {
  if (stamp?.roomAlias !== roomAlias || typeof stamp.endedAt !== 'number') return false;
  return Date.now() - stamp.endedAt < RE_ENTRY_WAIT_MS;
}

/** Whatever else lies under the key counts as nothing. */
function readStamps(): Stamps {
  const stored = getLocalStorageItem<Stamps>(STAMPS_KEY);
  return stored && typeof stored === 'object' && !Array.isArray(stored) ? stored : {};
}
