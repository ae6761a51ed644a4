/*
 * Lists people as cards under a search field, with the distribution settings below. The search
 * text is local and narrows the list by name; the people and the room options come from the parent
 * and go on to the cards. The session state from the shared store decides whether the settings are
 * there.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { BreakoutParticipant } from '#modules/Breakout/BreakoutPeople.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { BreakoutSessionState } from '#shared/rooms.ts';
import { SearchInput } from '#ui-kit/components/SearchInput.tsx';
import { VirtualList } from '#ui-kit/components/VirtualList.tsx';
import {
  BreakoutRoomParticipantCard,
  CARD_HEIGHT,
} from './BreakoutRoomParticipantCard/BreakoutRoomParticipantCard.tsx';
import styles from './BreakoutRooms.module.css';
import { DistributionSettings } from './DistributionSettings/DistributionSettings.tsx';
import type { RoomOption } from './RoomOption.ts';

interface BreakoutRoomsUsersListProps {
  /**
   * Expected in the order of display, since the filter keeps it and nothing here sorts.
   */
  users: readonly BreakoutParticipant[];
  roomOptions: readonly RoomOption[];
}

/** Everybody of the parent room and its breakout rooms. */
export const BreakoutRoomsUsersList = observer(({ users, roomOptions }: BreakoutRoomsUsersListProps) => {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  // Finds any part of a name, whatever the case: "AN" finds "Joanna". An empty query is part of
  // every name, so all people are shown.
  const found = users.filter(({ name }) => name.toLowerCase().includes(query.toLowerCase()));
  // Distribution belongs to the time before a session, so the settings give way while one is
  // started.
  const isSessionStarted = breakoutRoomsStore.getInstance().sessionState === BreakoutSessionState.Started;

  return (
    <section className={styles.column}>
      <SearchInput
        id="breakout-rooms-search-participants"
        className={styles.search}
        isOpen
        canClose={false}
        showClearButton
        placeholder={t('breakoutRooms.searchByParticipants')}
        aria-label={t('breakoutRooms.searchByParticipants')}
        hint={query && !found.length && t('breakoutRooms.noSearchResultsParticipants')}
        onSearch={setQuery}
        onClear={() => setQuery('')}
      />
      <VirtualList
        // What is found shows from its beginning.
        key={query}
        rows={found.map((participant) => ({
          key: participant.id,
          height: CARD_HEIGHT,
          content: <BreakoutRoomParticipantCard participant={participant} roomOptions={roomOptions} />,
        }))}
      />
      {!isSessionStarted && <DistributionSettings />}
    </section>
  );
});
