/*
 * Finds or makes the room for the first call and returns it with a loading flag. That flag drives
 * everything: while it is true the effect runs provideRoom, whose result ends the loading, and the
 * refresh button of the error toast sets it again for another try.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RoomType } from '#shared/rooms.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { dismissToast, showErrorToast } from '#ui-kit/toasts.tsx';

const LOAD_FAIL_TOAST = 'first-room-load-fail';

/** A conference room in a space of the person's own. Whatever of it is missing is made. */
export function useFirstRoom() {
  const { t } = useTranslation();
  const { rootStore, roomStore, spaceStore } = useStores();
  const [state, setState] = useState<{ room?: RoomInfo; isLoading: boolean }>({ isLoading: true });

  // Gives undefined for an empty list, which means "none yet", but throws when the request brought
  // no data, so a failure never leads to a second room being made.
  const findRoom = async (spaceId: string) => {
    const { data, error } = await rootStore.pelQuintApiClient.room.getRooms(spaceId, {
      type: RoomType.Lesson,
      limit: 1,
    });
    if (!data) throw new Error(error);
    return data.items[0];
  };

  // As an effect event it sees the current stores and translation without being a dependency, so a
  // change of language doesn't load again. It catches its own errors and then gives undefined.
  const provideRoom = useEffectEvent(async () => {
    try {
      const space = (await spacesListStore.findFirstSpaceWithOwnerRole()) ?? (await roomStore.tryCreateDefaultSpace());
      if (!space) throw new Error('Create default space failed');
      spaceStore.setSpaceInfo({ space });

      const room = await findRoom(space.id);
      if (room) return room;
      const alias = await roomStore.createLesson(t('admin.rooms.lessonDefaultName'), space.id);
      if (!alias) throw new Error('Create default room failed');
      // createLesson gives only an alias, so the full record is fetched. The await keeps a
      // rejection inside this try.
      return await findRoom(space.id);
    } catch (error) {
      logger.error('Rooms: Failed to load room', { case: 'UserJourney', error });
      showErrorToast(t('admin.rooms.loadFail'), {
        toastId: LOAD_FAIL_TOAST,
        autoClose: false,
        buttonProps: {
          id: 'reload-first-room',
          size: 'small',
          text: t('common.refresh'),
          onClick: () => setState({ isLoading: true }),
        },
      });
      return undefined;
    }
  });
  const { isLoading } = state;
  useEffect(() => {
    if (isLoading) void provideRoom().then((room) => setState({ room, isLoading: false }));
  }, [isLoading]);
  useEffect(() => () => dismissToast(LOAD_FAIL_TOAST), []);

  return state;
}
