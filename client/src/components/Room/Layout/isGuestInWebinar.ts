import { isRoomPresenterRole } from '#shared/roles.ts';
import type { RoomStore } from '#modules/Room/RoomStore.ts';

/** Somebody whom the room lets only watch. */
export const isGuestInWebinar = ({ isWebinar, roleInRoom }: Pick<RoomStore, 'isWebinar' | 'roleInRoom'>) =>
  isWebinar && !isRoomPresenterRole(roleInRoom);
