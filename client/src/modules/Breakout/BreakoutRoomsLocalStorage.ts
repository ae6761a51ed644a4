import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';

const KEY = 'zk_breakout_rooms';

export interface BreakoutRoomsRecord {
  /** Who was in which room in the last session. */
  rooms?: RememberedRoom[];
  /** The room that was split. */
  parentRoomId?: string | null;
  /** When its call began. */
  callStartedAt?: string;
  /** Where the person was sent from there. */
  breakoutRoom?: { id: string; alias: string } | null;
}

/** People get new ids with every join; their browsers keep theirs. */
export interface RememberedRoom {
  roomId: string;
  clientUniqueIds: string[];
}

/** What this browser remembers of a breakout session, across moves and reloads. */
export class BreakoutRoomsLocalStorage {
  getData(): BreakoutRoomsRecord {
    return getLocalStorageItem<BreakoutRoomsRecord>(KEY) ?? {};
  }

  getParentRoomId() {
    return this.getData().parentRoomId ?? null;
  }

  getAndForget<Key extends keyof BreakoutRoomsRecord>(key: Key): BreakoutRoomsRecord[Key] | null {
    const record = this.getData();
    const value = record[key];
    if (value === undefined) return null;
    delete record[key];
    setLocalStorageItem(KEY, record);
    return value;
  }

  /** A field that is given as undefined is forgotten. */
  updateData(change: BreakoutRoomsRecord) {
    setLocalStorageItem(KEY, { ...this.getData(), ...change });
  }
}
