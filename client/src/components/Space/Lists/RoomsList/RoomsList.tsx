import { observer } from 'mobx-react-lite';
import { type Ref, useCallback } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { MediaQuery } from '#ui-kit/constants.ts';
import { dismissToast, showSuccessToast } from '#ui-kit/toasts.tsx';
import { ROOM_LINK_NOTICE } from '../../Buttons/useInviteLink.ts';
import { ListContainer } from '../ListContainer.tsx';
import { RoomCard } from './RoomCard/RoomCard.tsx';

interface RoomsListProps {
  ref?: Ref<HTMLDivElement>;
  rooms: readonly RoomInfo[];
  /** People by room id. */
  onlineUsersCount: ReadonlyMap<string, number>;
  isLoading: boolean;
  /** Why the first page did not come. */
  failure: string | null;
  onRetry(): void;
  onEndReached(): Promise<unknown>;
}

export const RoomsList = observer(({ rooms, onlineUsersCount, ...props }: RoomsListProps) => {
  const { t } = useTranslation();
  const { marketing } = useStores().rootStore.metrics;
  const isCompactCard = useMediaQuery(MediaQuery.WIDTH_460);
  // The list is drawn anew with every count of people, the cards only when their own has changed.
  const confirmCopy = useCallback(() => {
    dismissToast(ROOM_LINK_NOTICE);
    showSuccessToast(t('admin.notifications.linkCopied'), { toastId: ROOM_LINK_NOTICE });
  }, [t]);
  const trackOpening = useCallback((alias: string) => marketing.trackEnterRoomAttempt(alias), [marketing]);

  return (
    <ListContainer id="rooms-list" items={rooms} {...props}>
      {(room) => (
        <RoomCard
          key={room.id}
          room={room}
          onlineUsersCount={onlineUsersCount.get(room.id) ?? 0}
          isCompactCard={isCompactCard}
          onLinkCopy={confirmCopy}
          onOpen={trackOpening}
        />
      )}
    </ListContainer>
  );
});
