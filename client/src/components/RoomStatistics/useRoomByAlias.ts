import { useEffect, useEffectEvent, useState } from 'react';
import { useParams } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

/** The room in the address, once it came. */
export function useRoomByAlias(): RoomInfo | null {
  const { t } = useTranslation();
  const { roomAlias } = useParams();
  const [room, setRoom] = useState<RoomInfo | null>(null);

  const take = useEffectEvent((found: RoomInfo | undefined) => {
    setRoom(found ?? null);
    if (!found) showErrorToast(t('statistics.notifications.errorLoadingRoomInfo'));
  });
  useEffect(() => {
    let isWanted = true;
    void pelQuintApiClient.room.getRoomByAlias(roomAlias!).then(({ data }) => isWanted && take(data));
    return () => void (isWanted = false);
  }, [roomAlias]);

  return room;
}
