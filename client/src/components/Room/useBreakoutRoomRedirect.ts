import { useEffect, useEffectEvent, useState } from 'react';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { BreakoutRoomsLocalStorage } from '#modules/Breakout/BreakoutRoomsLocalStorage.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { getRoomUrl } from '#shared/address.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Sends whoever opens the main room during a breakout session back to their breakout room. */
export function useBreakoutRoomRedirect() {
  return { shouldRedirectToBreakoutRoom: useReturnToBreakoutRoom() !== null };
}

/** What is remembered for longer belongs to an earlier meeting. */
const LONGEST_MEETING_MS = 12 * 60 * 60_000;

/** The alias of the room to go to; null when the person stays. */
function useReturnToBreakoutRoom(): string | null {
  const { roomStore } = useStores();
  const { id, isRoomInfoLoaded } = roomStore;
  const [target, setTarget] = useState<string | null>(null);

  useEffect(() => {
    if (!id) return;
    const storage = new BreakoutRoomsLocalStorage();
    const { parentRoomId, callStartedAt } = storage.getData();
    // Forgotten in any case: it counts for the first room that opens.
    const room = storage.getAndForget('breakoutRoom');
    const isOutdated = callStartedAt && Date.now() - Date.parse(callStartedAt) > LONGEST_MEETING_MS;
    // oxlint-disable-next-line react/set-state-in-effect -- reading the entry removes it
    setTarget(parentRoomId === id && !isOutdated ? (room?.alias ?? null) : null);
  }, [id]);

  /** When the service does not tell, the person stays in the main room. */
  const isSessionStartedFor = async (alias: string) => {
    const { spaceId, accessLinks } = roomStore;
    if (!spaceId || !id || roomStore.roomAlias === alias) return false;
    try {
      const { room } = await pelQuintApiClient.room.getRoomById(
        spaceId,
        id,
        accessLinks.getAccessLinkId({ roomId: id }),
      );
      return room?.breakoutRooms.session?.status === 'started';
    } catch (error) {
      logger.warn('Breakout rooms: failed to look for a running session', { case: 'useBreakoutRoomRedirect', error });
      return false;
    }
  };

  const follow = useEffectEvent(async (alias: string) => {
    if (await isSessionStartedFor(alias)) redirectTo(`${getRoomUrl(alias)}${queryForBreakoutRoom()}`);
    else setTarget(null);
  });
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- the service answers first
    if (isRoomInfoLoaded && target) void follow(target);
  }, [isRoomInfoLoaded, target]);

  return target;
}

/** As the site that brought the person here wrote it: with their name, session and language. The link is the main room's. */
function queryForBreakoutRoom(): string {
  const page = new URL(location.href);
  page.searchParams.delete('accessLink');
  return page.search;
}
