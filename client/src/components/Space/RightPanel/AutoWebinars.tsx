import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { playbackEditorHolder, playbacksHolder } from '#modules/Event/playbackHolders.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { RoomsModule } from '#modules/Space/RoomsModule.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { CreateEventDialog } from '../../Dialogs/CreateEventDialog/CreateEventDialog.tsx';
import { CreateEventDialogGate } from '../../Dialogs/CreateEventDialog/CreateEventDialogGate.tsx';
import { useRoomsErrorToast } from '../../Dialogs/CreateEventDialog/useRoomsErrorToast.ts';
import { PlaybacksFilter } from '../Lists/PlaybacksFilter/PlaybacksFilter.tsx';
import { PlaybacksList } from '../Lists/PlaybacksList/PlaybacksList.tsx';

/** The recorded events of the space. */
export const AutoWebinars = observer(({ rooms }: { rooms: RoomsModule }) => {
  const { t } = useTranslation();
  const { canModerateSpace } = useStores().participantStore;
  const playbacks = playbacksHolder.getInstance();
  const { store } = playbacks;

  useEffect(() => {
    void playbacks.fetchPlaybacks();
    const editor = playbackEditorHolder.getInstance();
    return () => {
      playbacksHolder.dispose();
      // Who comes back has not asked for a new one again.
      editor.setIsNew(false);
    };
  }, [playbacks]);
  useObserved(
    () => playbacks.error,
    (error) => error && showErrorToast(t(error)),
  );
  // The dialog makes rooms too.
  useRoomsErrorToast(rooms);

  return (
    <>
      <PlaybacksFilter
        totalPlaybacksCount={store.totalCount}
        canCreatePlaybacks={canModerateSpace}
        onFiltersChange={(filters) => void playbacks.fetchPlaybacks(filters)}
      />
      <PlaybacksList
        playbacks={store.playbacks}
        isFetched={store.isFetched}
        failure={playbacks.error && t(playbacks.error)}
        onEndReached={() => void playbacks.fetchPlaybacksMore()}
      />
      <CreateEventDialogGate>
        <CreateEventDialog onRoomChange={() => void rooms.fetchTotalRooms()} />
      </CreateEventDialogGate>
    </>
  );
});
