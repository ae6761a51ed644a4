import { useEffect, useState } from 'react';
import { useParams } from 'react-router';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

/** The room in the address, once it came. Without one there is nothing to show but the error. */
export function useRoomByAlias(): RoomInfo | null {
  const { roomStore } = useStores();
  const { roomAlias } = useParams();
  const [room, setRoom] = useState<RoomInfo | null>(null);

  useEffect(() => {
    let isWanted = true;
    void pelQuintApiClient.room.getRoomByAlias(roomAlias!).then(({ data, errorDetails }) => {
      if (!isWanted) return;
      setRoom(data ?? null);
      if (errorDetails) roomStore.handleRoomFetchError(errorDetails);
    });
    return () => void (isWanted = false);
  }, [roomAlias, roomStore]);

  return room;
}
