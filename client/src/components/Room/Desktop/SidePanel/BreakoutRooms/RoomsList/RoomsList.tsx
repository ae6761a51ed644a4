/*
 * Turns the breakout rooms into one flat run of rows, a header per room and then the cards of its
 * people if it is open, and gives them to a virtual list. Which rooms are open is kept in the
 * shared store; the search text and the scroll mark are local. The search looks at room names, not
 * at the people in them.
 */
import ChevronsDownUp from 'lucide-react/icons/chevrons-down-up';
import ChevronsUpDown from 'lucide-react/icons/chevrons-up-down';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { BreakoutRoomGroup } from '#modules/Breakout/BreakoutPeople.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { SearchInput } from '#ui-kit/components/SearchInput.tsx';
import { VirtualList, type VirtualRow } from '#ui-kit/components/VirtualList.tsx';
import {
  BreakoutRoomParticipantCard,
  CARD_HEIGHT,
} from '../BreakoutRoomParticipantCard/BreakoutRoomParticipantCard.tsx';
import styles from '../BreakoutRooms.module.css';
import type { RoomOption } from '../RoomOption.ts';
import { RoomSection } from './RoomSection.tsx';

interface RoomsListProps {
  rooms: readonly BreakoutRoomGroup[];
  /**
   * Must have the order and length of `rooms`, because a room finds its name here by index. The
   * panel builds both from the same groups.
   */
  roomOptions: readonly RoomOption[];
}

/**
 * Given to the virtual list as the height of a header row, so it must agree with what the header
 * really takes up.
 */
const HEADER_HEIGHT = 48;

/** The breakout rooms, each with its people under it when it is unfolded. */
export const RoomsList = observer(({ rooms, roomOptions }: RoomsListProps) => {
  const { t } = useTranslation();
  const store = breakoutRoomsStore.getInstance();
  const [query, setQuery] = useState('');
  const [isScrolled, setScrolled] = useState(false);

  // Names are attached before the filter, while the index still fits. After it, a search that
  // leaves just the third room would name it 1 instead of 3.
  const named = rooms.map((group, index) => ({ ...group, name: roomOptions[index]!.label }));
  const found = named.filter(({ name }) => name.toLowerCase().includes(query.toLowerCase()));
  const rows = found.flatMap(({ room, participants, name }): VirtualRow[] => {
    // The store may still hold a room as open after its last person has left; the length check
    // shows it closed all the same.
    const isOpen = participants.length > 0 && store.isBreakoutRoomsSectionOpen(room.roomId);
    const header = {
      key: room.roomId,
      height: HEADER_HEIGHT,
      content: <RoomSection room={room} roomName={name} isOpen={isOpen} participantsNumber={participants.length} />,
    };
    if (!isOpen) return [header];
    // The room id in the key keeps a card's key apart from the header's, which is the room id
    // alone. An open room with 3 people yields 4 rows.
    const cards = participants.map((participant) => ({
      key: `${room.roomId} ${participant.id}`,
      height: CARD_HEIGHT,
      content: <BreakoutRoomParticipantCard participant={participant} roomOptions={roomOptions} />,
    }));
    return [header, ...cards];
  });

  const areAllClosed = store.areAllBreakoutRoomsSectionsClosed;
  // One button for both directions: a single open room is enough to make it close them all.
  // Opening goes over `rooms` and not `found`, so rooms hidden by the search are unfolded too.
  const toggleAll = () => {
    if (!areAllClosed) {
      store.closeAllBreakoutRoomsSections();
      return;
    }
    for (const { room, participants } of rooms) {
      // Empty rooms are passed over, as they have no cards to unfold.
      if (participants.length) store.addOpenBreakoutRoomsSection(room.roomId);
    }
  };

  return (
    <section
      className={styles.column}
      // Scrolling does not bubble, but it can be caught on its way down.
      onScrollCapture={({ target }) => setScrolled((target as HTMLElement).scrollTop > 8)}
    >
      <div className={`${styles.search} ${styles.withToggle} ${isScrolled ? styles.scrolled : ''}`}>
        <IconButton
          id="breakout-rooms-room-all-sections-toggle"
          size="small"
          icon={<Icon of={areAllClosed ? ChevronsUpDown : ChevronsDownUp} />}
          tooltip={t(areAllClosed ? 'breakoutRooms.expandAllRoomsTooltip' : 'breakoutRooms.collapseAllRoomsTooltip')}
          onClick={toggleAll}
        />
        <SearchInput
          id="breakout-rooms-search-rooms"
          isOpen
          canClose={false}
          showClearButton
          placeholder={t('breakoutRooms.searchByRooms')}
          aria-label={t('breakoutRooms.searchByRooms')}
          hint={query && !found.length && t('breakoutRooms.noSearchResultsRooms')}
          onSearch={setQuery}
          onClear={() => setQuery('')}
        />
      </div>
      {/* What is found shows from its beginning. */}
      <VirtualList key={query} rows={rows} />
    </section>
  );
});
