/*
 * Shows the rooms of a space with a filter, a list and a dialog for new events, drawing on the
 * rooms module passed in. Mounting fetches the unfiltered rooms and then starts polling the user
 * counts; unmounting disposes of the module's work. The last query is kept in a ref, so that a
 * reload keeps the filters the person has set.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomsListQuery } from '#modules/Api/families/RoomApi.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { RoomsModule } from '#modules/Space/RoomsModule.ts';
import { CreateEventDialog } from '../../Dialogs/CreateEventDialog/CreateEventDialog.tsx';
import { CreateEventDialogGate } from '../../Dialogs/CreateEventDialog/CreateEventDialogGate.tsx';
import { useRoomsErrorToast } from '../../Dialogs/CreateEventDialog/useRoomsErrorToast.ts';
import { RoomsFilter } from '../Lists/RoomsFilter/RoomsFilter.tsx';
import { RoomsList } from '../Lists/RoomsList/RoomsList.tsx';

/** The rooms of the space, with who is in them now. */
export const OnlineMeetings = observer(({ rooms }: { rooms: RoomsModule }) => {
  const { t } = useTranslation();
  const { canModerateSpace } = useStores().participantStore;
  const list = useRef<HTMLDivElement>(null);
  const lastQuery = useRef<RoomsListQuery>({});

  useEffect(() => {
    let isHere = true;
    // Polling waits for the first answer. If the panel is gone by then, isHere is false and no
    // poll starts after dispose, when nothing here would stop it.
    void rooms.fetchRooms({}).then(() => isHere && rooms.startPollUsersCountInRooms());
    return () => {
      isHere = false;
      rooms.dispose();
    };
  }, [rooms]);
  useRoomsErrorToast(rooms);

  const applyFilter = async (query: RoomsListQuery) => {
    lastQuery.current = query;
    await rooms.fetchRooms(query);
    // Scrolls after the answer, so the list with the new filter starts at its first room and not
    // where the old one was scrolled to.
    list.current?.scrollTo(0, 0);
  };
  const reload = () => {
    // The offset of 0 overrides one left in the last query, so the reload starts from the first
    // page. The totals are a request of their own and are refreshed alongside.
    void rooms.fetchRooms({ ...lastQuery.current, offset: 0 });
    void rooms.fetchTotalRooms();
  };

  return (
    <>
      <RoomsFilter
        canCreateRooms={canModerateSpace}
        isBusy={rooms.isBusy}
        totalRoomsCount={rooms.totalRoomsCounters.total}
        roomsCounters={rooms.totalRoomsCounters}
        onFiltersChange={(query) => void applyFilter(query)}
      />
      <RoomsList
        ref={list}
        rooms={rooms.roomsSortedByUsers}
        onlineUsersCount={rooms.totalUsersByRoom}
        isLoading={!rooms.isRoomsFetched && !rooms.isRoomsFetchFailed}
        failure={rooms.isRoomsFetched ? null : t('admin.rooms.loadFail')}
        onRetry={reload}
        onEndReached={() => rooms.fetchRoomsMore()}
        onPointerMove={({ pointerType }) => pointerType === 'mouse' && rooms.noteMouseMove()}
      />
      <CreateEventDialogGate>
        <CreateEventDialog onRoomChange={reload} />
      </CreateEventDialogGate>
    </>
  );
});
