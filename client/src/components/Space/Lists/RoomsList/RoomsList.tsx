import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { showSuccessToast } from '#ui-kit/toasts.tsx';
import { ListEnd } from '../../../Common/ListEnd/ListEnd.tsx';
import { RoomCard } from './RoomCard/RoomCard.tsx';
import styles from './RoomsList.module.css';

interface RoomsListProps {
  ref?: Ref<HTMLDivElement>;
  rooms: readonly RoomInfo[];
  /** People by room id. */
  onlineUsersCount: ReadonlyMap<string, number>;
  /** Before that nobody knows whether there are rooms. */
  isFetched: boolean;
  /** Stands in place of the loader when the first page did not come. */
  failure: string | null;
  onEndReached(): void;
}

export const RoomsList = observer(
  ({ ref, rooms, onlineUsersCount, isFetched, failure, onEndReached }: RoomsListProps) => {
    const { t } = useTranslation();
    const { marketing } = useStores().rootStore.metrics;
    const isCompactCard = useMediaQuery(MediaQuery.WIDTH_460);

    if (!isFetched) {
      return <div className={styles.message}>{failure ?? <Loader size={48} />}</div>;
    }
    return (
      <div ref={ref} id="rooms-list" className={styles.list} data-testid="rooms-list">
        {rooms.map((room, index) => (
          <div key={room.id} className={styles.item} data-item-index={index}>
            <RoomCard
              room={room}
              onlineUsersCount={onlineUsersCount.get(room.id) ?? 0}
              isCompactCard={isCompactCard}
              onLinkCopy={() => showSuccessToast(t('admin.notifications.linkCopied'))}
              onOpen={() => marketing.trackEnterRoomAttempt(room.alias)}
            />
          </div>
        ))}
        {!rooms.length && (
          <FigmaTypography center className={styles.message}>
            {t('common.nothingFound')}
          </FigmaTypography>
        )}
        <ListEnd count={rooms.length} onReached={onEndReached} />
      </div>
    );
  },
);
