/*
 * Holds what is chosen above the list of rooms: tab, search text, sort field and order. Each
 * change is merged into one query and handed whole to the owner, which does the loading. The
 * component asks for nothing itself and receives the counts and the busy flag as props.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomsCounters, RoomsListQuery } from '#modules/Api/families/RoomApi.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RoomType } from '#shared/rooms.ts';
import { CardsFilter, FilterHeading, type FilterTab } from '../../../CardsFilter/CardsFilter.tsx';
import { CreateRoomButton } from '../../Buttons/CreateRoomButton.tsx';
import { SortButton } from './SortButton.tsx';

interface RoomsFilterProps {
  canCreateRooms: boolean;
  isBusy: boolean;
  totalRoomsCount: number;
  roomsCounters: RoomsCounters;
  /** Hears everything that is chosen after each change. */
  onFiltersChange(query: RoomsListQuery): void;
}

export const RoomsFilter = observer((props: RoomsFilterProps) => {
  const { canCreateRooms, isBusy, totalRoomsCount, roomsCounters, onFiltersChange } = props;
  const { t } = useTranslation();
  const { uiStore, rootStore } = useStores();
  const { marketing } = rootStore.metrics;
  // This start value is not reported on mount, because onFiltersChange runs only from change. The
  // owner's first request has to use the same order for the sort button to match the list.
  const [query, setQuery] = useState<RoomsListQuery>({ sort: 'createdAt', order: 'desc' });
  const [tab, setTab] = useState('all');

  // Adding { name: 'math' } to the start value gives sort, order and name together. A field passed
  // as undefined overwrites the old value, which is how a filter is lifted. next is passed on
  // directly, since query keeps its old value until the next render.
  const change = (fields: RoomsListQuery) => {
    const next = { ...query, ...fields };
    setQuery(next);
    onFiltersChange(next);
  };
  const chooseTab = (value: string | undefined) => {
    // Without a value the current tab and query stay as they are.
    if (!value) return;
    setTab(value);
    // A value that equals no RoomType gives an undefined type, so rooms of all types are asked
    // for.
    change({ type: Object.values(RoomType).find((type) => type === value), isFavorite: value === 'favorites' });
  };

  // A compact page has no tabs, and a wide one begins with the first.
  useObserved(
    () => uiStore.isCompact,
    () => tab !== 'all' && chooseTab('all'),
  );

  const tabs: FilterTab[] = [
    { title: 'admin.classrooms.all', count: roomsCounters.total, value: 'all' },
    { title: 'admin.classrooms.conferences', count: roomsCounters.conferences, value: RoomType.Lesson },
    { title: 'admin.classrooms.webinars', count: roomsCounters.webinars, value: RoomType.Webinar },
  ];
  // The search is compared with the name in the query, so an unchanged text causes no new request,
  // and an emptied one removes the name.
  return (
    <CardsFilter
      id="rooms-filter"
      tabs={tabs}
      isCompact={uiStore.isCompact}
      buttons={canCreateRooms && <CreateRoomButton currentTab={tab} disabled={isBusy} />}
      sortButton={
        <SortButton
          sort={query.sort}
          sortOrder={query.order}
          onSortChange={(sort) => change({ sort })}
          onSortOrderChange={(order) => change({ order })}
        />
      }
      onSearch={(text) => text !== (query.name ?? '') && change({ name: text || undefined })}
      onOpenSearch={() => marketing.trackRoomSearchOpen(true)}
      onCloseSearch={() => marketing.trackRoomSearchOpen(false)}
      onTabChange={(_, value) => chooseTab(value)}
    >
      <FilterHeading
        title={t('admin.classrooms.onlineMeetings')}
        count={totalRoomsCount}
        description={t('admin.classrooms.listDescription')}
      />
    </CardsFilter>
  );
});
