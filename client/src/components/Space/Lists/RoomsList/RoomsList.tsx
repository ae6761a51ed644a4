/*
 * Joins the rooms of a space with the counts of people in them and draws a card for each. Paging,
 * loading, failure and pointer handling are passed on to ListContainer untouched. A room missing
 * from the map of counts is taken to have nobody in it, so the map need not hold empty rooms.
 */
import { observer } from 'mobx-react-lite';
import { type PointerEventHandler, type Ref, useCallback } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { MediaQuery } from '#ui-kit/constants.ts';
import { tellLinkCopied } from '../../Buttons/linkNotice.ts';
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
  onPointerMove: PointerEventHandler;
}

/**
 * The map is taken out of the props because the container has no part in it; the remaining ones,
 * ref included, are spread onto the container.
 */
export const RoomsList = observer(({ rooms, onlineUsersCount, ...props }: RoomsListProps) => {
  const { marketing } = useStores().rootStore.metrics;
  // Measured once for the whole list, so the cards change their form together.
  const isCompactCard = useMediaQuery(MediaQuery.WIDTH_460);
  // The list is drawn anew with every count of people, the cards only when their own has changed.
  const trackOpening = useCallback((alias: string) => marketing.trackEnterRoomAttempt(alias), [marketing]);

  return (
    <ListContainer id="rooms-list" items={rooms} {...props}>
      {(room) => (
        <RoomCard
          key={room.id}
          room={room}
          onlineUsersCount={onlineUsersCount.get(room.id) ?? 0}
          isCompactCard={isCompactCard}
          onLinkCopy={tellLinkCopied}
          onOpen={trackOpening}
        />
      )}
    </ListContainer>
  );
});
