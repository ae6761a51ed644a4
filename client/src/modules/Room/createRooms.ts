/*
 * Creates rooms through the API client, and a first space with one lesson and one webinar in it.
 * Failures that the client reports are logged and come back as null, so whoever asks for the
 * default space gets it only when both rooms were made too.
 */
import { t } from '#locales/i18n.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { SpaceInfo } from '../Api/records.ts';
import { RoomType, WaitingRoomAudience } from '#shared/rooms.ts';
import { logger } from '../Telemetry/logger.ts';

/** The alias of the new room, or null. Everybody may come in unless told otherwise. */
export async function createRoom({
  waitingRoomAudience = WaitingRoomAudience.Nobody,
  ...room
}: {
  name: string;
  spaceId: string;
  type: RoomType;
  waitingRoomAudience?: WaitingRoomAudience;
}): Promise<string | null> {
  const open = { isPublic: true, isScreensharingAllowed: true, isChatAllowed: true };
  // The fixed settings are spread after the caller's fields, so they win over a field of the same
  // name.
  const { data, error } = await pelQuintApiClient.room.createRoom({ ...room, ...open, waitingRoomAudience });
  if (error) logger.error('Room: Failed to create room', { case: 'createRoom', error });
  return data?.alias ?? null;
}

export async function tryCreateDefaultSpace(): Promise<SpaceInfo | null> {
  try {
    const { data: space, error } = await pelQuintApiClient.space.createSpace({
      name: t('admin.spaces.defaultSpaceName'),
    });
    if (!space) {
      logger.error('Room: Failed to create default space', { case: 'tryCreateDefaultSpace', error });
      return null;
    }
    // Both requests run at once, as soon as the space has given its id. A reported failure becomes
    // null and does not reject, so the other room is still awaited.
    const rooms = await Promise.all([
      createRoom({ name: t('admin.rooms.lessonDefaultName'), spaceId: space.id, type: RoomType.Lesson }),
      createRoom({ name: t('admin.rooms.webinarDefaultName'), spaceId: space.id, type: RoomType.Webinar }),
    ]);
    // One missing alias is enough for null: ['a', null] fails the check.
    if (rooms.every(Boolean)) return space;
    logger.error('Room: Failed to create default rooms', { case: 'tryCreateDefaultSpace' });
  } catch (error) {
    logger.error('Room: Failed to create default space', { case: 'tryCreateDefaultSpace', error });
  }
  return null;
}
