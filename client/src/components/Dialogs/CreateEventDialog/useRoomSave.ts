import { compareStructural } from 'mobx';
import { useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import type { RoomToEdit } from '#modules/Space/RoomsListStore.ts';
import type { RoomChanges } from '#modules/Space/RoomsModule.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { showSuccessToast } from '#ui-kit/toasts.tsx';
import type { EventRoomSettings } from './eventSettings.ts';

/** Makes the room that is open for its settings, or sends what has changed in it. A failure stays in the rooms' store. */
export function useRoomSave(room: RoomToEdit) {
  const { t } = useTranslation();
  /** A new room that was made, but not as it was to be: saving again must not make a second one. */
  const made = useRef<RoomInfo>(undefined);

  return async (settings: EventRoomSettings): Promise<boolean> => {
    const rooms = roomsModuleHolder.getInstance();
    rooms.resetError();
    const stored = made.current ?? room;
    if (stored.id) await rooms.updateRoom(stored.id, findChanges(stored, settings));
    else made.current = await rooms.createRoom({ ...settings, type: room.type });
    if (rooms.error) {
      // The person may leave it at that: the room is there all the same.
      if (made.current) {
        void rooms.fetchRooms();
        void rooms.fetchTotalRooms();
      }
      return false;
    }
    showSuccessToast(t('admin.rooms.saveSuccess'));
    return true;
  };
}

/**
 * Only these are sent: the rest may have been changed by a colleague since the settings were opened. The join fields
 * count as changed by their content; the other records are part of every update.
 */
export function findChanges(room: RoomToEdit, settings: EventRoomSettings): RoomChanges {
  const stored: Record<string, unknown> = room;
  return Object.fromEntries(
    Object.entries(settings).filter(([name, value]) =>
      name === 'joinSettings' ? !compareStructural(value, stored[name]) : value !== stored[name],
    ),
  );
}
