import { getSessionStorageItem, removeSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';

// The access link with which a person entered a room, remembered by their tab: under the room's id and under its alias.

/** How all their keys begin. */
export const ACCESS_LINK_KEY = 'zk_roomAccessLink';
const idKey = (roomId: string) => `${ACCESS_LINK_KEY}Role:${roomId}`;
const aliasKey = (roomAlias: string) => `${ACCESS_LINK_KEY}Alias:${roomAlias}`;

interface RoomKeys {
  roomId?: string | null;
  roomAlias?: string | null;
}

interface StoredLink {
  accessLinkId?: string | null;
  /** A moderator has taken the link's role back. It still opens the room. */
  isRoleTaken?: boolean;
}

export const getStoredAccessLinkIdByRoomId = (roomId: RoomKeys['roomId']) => (roomId ? read(idKey(roomId)) : null);
export const getStoredAccessLinkIdByAlias = (alias: RoomKeys['roomAlias']) => (alias ? read(aliasKey(alias)) : null);

export const isStoredRoleTaken = (roomId: RoomKeys['roomId']) =>
  Boolean(roomId && getSessionStorageItem<StoredLink>(idKey(roomId))?.isRoleTaken);

export function storeAccessLinkId({ accessLinkId, isRoleTaken, ...room }: RoomKeys & StoredLink) {
  if (!accessLinkId) return;
  for (const key of keysOf(room)) setSessionStorageItem(key, { accessLinkId, isRoleTaken });
}

export function removeStoredAccessLinkId(room: RoomKeys) {
  for (const key of keysOf(room)) removeSessionStorageItem(key);
}

function keysOf({ roomId, roomAlias }: RoomKeys): string[] {
  return [...(roomId ? [idKey(roomId)] : []), ...(roomAlias ? [aliasKey(roomAlias)] : [])];
}

/** What is there but names no link is thrown away. */
function read(key: string): string | null {
  const stored = getSessionStorageItem<StoredLink>(key);
  if (stored?.accessLinkId) return stored.accessLinkId;
  if (stored !== null) removeSessionStorageItem(key);
  return null;
}
