/*
 * Lets a person pick a room and type a search text for its recordings. The field keeps what is
 * typed in local state and reports it upwards after a pause, so that not every key asks for a new
 * list. The room picker loads rooms page by page through its own RoomsModule, which lives as long
 * as the picker stays on one space. Without a picker the room's name is shown as plain text.
 */
import Search from 'lucide-react/icons/search';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RoomsModule } from '#modules/Space/RoomsModule.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { SelectAsyncPaginate } from '#ui-kit/components/SelectAsyncPaginate.tsx';
import styles from './LeftPanel.module.css';

interface SearchPanelProps {
  /** What is searched in. */
  text?: string;
  room: RoomInfo | null;
  withRoomSelector?: boolean;
  disableControls: boolean;
  /** Beside the field. */
  children: ReactNode;
  setSearchText(text: string): void;
  onRoomSelect(alias: string): void;
}

/**
 * Counted from the last change: keys pressed at 0 and 400 ms give one report at 1050 ms.
 */
const SEARCH_DELAY_MS = 650;

export const SearchPanel = observer((props: SearchPanelProps) => {
  const { text = '', room, withRoomSelector, disableControls, children, setSearchText, onRoomSelect } = props;
  const { t } = useTranslation();
  const { spaceStore } = useStores();
  const spaceId = spaceStore.space?.id;

  const [typed, setTyped] = useState('');
  // The effect event calls the newest setSearchText, so a new function from the parent does not
  // restart the timer.
  const report = useEffectEvent(setSearchText);
  // Each change cancels the timer of the one before, and so does unmounting. Clearing the field
  // takes the same path and is reported after the same delay, with outer spaces trimmed.
  useEffect(() => {
    const timer = setTimeout(() => report(typed.trim()), SEARCH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [typed]);

  return (
    <>
      {withRoomSelector && spaceId ? (
        <RoomSelect
          key={spaceId}
          spaceId={spaceId}
          room={room}
          isSearchable={disableControls}
          onRoomSelect={onRoomSelect}
        />
      ) : (
        <FigmaTypography size="main-text-medium" className={styles.room}>
          {room?.name}
        </FigmaTypography>
      )}
      <div className={styles.search}>
        <NewInput
          id="search"
          fullWidth
          startInputElement={<Icon of={Search} size={20} />}
          placeholder={t('records.searchIn', { text })}
          aria-label={t('records.searchIn', { text })}
          disabled={disableControls}
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
          showClearButton={Boolean(typed)}
          onClear={() => setTyped('')}
        />
        {children}
      </div>
    </>
  );
});

interface RoomSelectProps {
  spaceId: string;
  room: RoomInfo | null;
  isSearchable: boolean;
  /**
   * Gets the alias of the room, not its name or id.
   */
  onRoomSelect(alias: string): void;
}

const RoomSelect = ({ spaceId, room, isSearchable, onRoomSelect }: RoomSelectProps) => {
  const { t } = useTranslation();
  const { metrics } = useStores().rootStore;
  // One module for each space. The picker is also keyed by the space id, so the options already
  // loaded for another space are not carried over.
  const rooms = useMemo(() => {
    const { space: spaceApi, room: roomApi } = pelQuintApiClient;
    return new RoomsModule({ spaceId, metrics, spaceApi, roomApi });
  }, [spaceId, metrics]);
  // The module is created here, so it is disposed of here: when it is replaced and when the picker
  // leaves the page.
  useEffect(() => () => rooms.dispose(), [rooms]);

  const loadOptions = async (search: string, loaded: readonly unknown[]) => {
    // Options already loaded mean that the list was scrolled, so the next page is fetched. None
    // mean a first opening or a new search, which starts from offset 0.
    if (loaded.length) await rooms.fetchRoomsMore();
    else await rooms.fetchRooms({ name: search.trim() || undefined, offset: 0 });
    // An empty page with hasMore false stops the picker from asking on and on after a failure.
    if (rooms.error) return { options: [], hasMore: false };
    // Only the last page is returned, because the picker adds it to the options it already has.
    const options = rooms.store.lastPage.map(({ name, alias }) => ({ label: name, value: alias }));
    // With 45 rooms in total, 20 loaded and 20 new give 40, so there is more; the next 5 give 45
    // and end the list.
    return { options, hasMore: loaded.length + options.length < rooms.roomsCounters.total };
  };
  return (
    <SelectAsyncPaginate
      id="room-select"
      title={t('records.selectRoomHint')}
      placeholder={t('records.selectRoomHint')}
      variant="small"
      debounceTimeout={300}
      defaultOptions
      isSearchable={isSearchable}
      loadOptions={loadOptions}
      value={room && { label: room.name, value: room.alias }}
      onChange={({ value }) => onRoomSelect(String(value))}
    />
  );
};
