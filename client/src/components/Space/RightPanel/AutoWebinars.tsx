/*
 * Shows the recorded events of a space through a filter, a list and a dialog for new events,
 * reading the playbacks module that its holder hands out. The filters wanted last are kept in a
 * ref, which a retry and the refresh after a change read again. New filters and retries go through
 * load, which clears the error and restarts the delayed loader, while the refresh calls ask alone.
 * Unmounting disposes of the module.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { playbackEditorHolder, playbacksHolder } from '#modules/Event/playbackHolders.ts';
import { playbackChanges, type PlaybacksFilters } from '#modules/Event/PlaybacksModule.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { RoomsModule } from '#modules/Space/RoomsModule.ts';
import { useDelayedLoader } from '#ui-kit/hooks/useDelayedLoader.ts';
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

  const { isLoaderVisible, isDelayActive, resetLoader, cancelLoader } = useDelayedLoader();
  const filters = useRef<PlaybacksFilters>({});
  const ask = async (wanted: PlaybacksFilters) => {
    filters.current = wanted;
    await playbacks.fetchPlaybacks(wanted);
    // Compares the objects themselves, not their contents. If filters A are asked for and then B,
    // the answer to A finds B in the ref and leaves the loader running until B is answered. The
    // refresh below passes a copy for the same reason: it counts as a newer request than the one
    // with equal filters.
    if (filters.current === wanted) cancelLoader();
  };
  const load = async (wanted: PlaybacksFilters) => {
    playbacks.resetError();
    resetLoader();
    await ask(wanted);
  };
  // As an effect event this is no dependency of the effect, which therefore runs again for another
  // playbacks module but not for every render.
  const loadAtFirst = useEffectEvent(() => void load({}));
  useEffect(() => {
    loadAtFirst();
    const editor = playbackEditorHolder.getInstance();
    return () => {
      playbacksHolder.dispose();
      // Who comes back has not asked for a new one again.
      editor.setIsNew(false);
    };
  }, [playbacks]);
  // Who has just left the editor is here before the service has taken the last change. What they look at stays meanwhile.
  useObserved(
    () => playbackChanges.get(),
    () => void ask({ ...filters.current }),
  );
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
        onFiltersChange={(wanted) => void load(wanted)}
      />
      <PlaybacksList
        playbacks={store.playbacks}
        isLoading={isLoaderVisible || (isDelayActive && !store.isFetched)}
        failure={store.isFetched ? null : t('admin.playbacks.fetchPlaybacksError')}
        onRetry={() => void load(filters.current)}
        onEndReached={() => playbacks.fetchPlaybacksMore()}
      />
      <CreateEventDialogGate>
        <CreateEventDialog onRoomChange={() => void rooms.fetchTotalRooms()} />
      </CreateEventDialogGate>
    </>
  );
});
