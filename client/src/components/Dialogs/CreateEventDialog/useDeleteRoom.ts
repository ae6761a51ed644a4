/*
 * Returns a handler that asks for confirmation, deletes the room being edited, tells the caller
 * and then reloads the list and the total.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { showSuccessToast } from '#ui-kit/toasts.tsx';

/** Asks first. What goes wrong stays in the rooms' store, and the settings stay open. */
export function useDeleteRoom(onDeleted: () => void) {
  const { t } = useTranslation();
  const { getConfirmation } = useConfirmation();
  return () => {
    const rooms = roomsModuleHolder.getInstance();
    const room = rooms.store.roomToEdit;
    // A room that was never saved has no id, so the question isn't even asked.
    if (!room?.id) return;
    // Read before the question opens, so that accepting deletes the very room the title named.
    const { id, name } = room;
    getConfirmation({
      type: 'warn',
      title: t('admin.rooms.delete.confirmTitle', { roomName: name }),
      body: t('admin.rooms.delete.confirmText'),
      acceptText: t('common.delete'),
      declineText: t('common.cancel'),
      onAccept: async () => {
        const { error } = await rooms.deleteRoom(id);
        if (error !== undefined) return;
        showSuccessToast(t('admin.rooms.deleteSuccess'));
        onDeleted();
        // Neither reload is awaited: the caller has already been told by then.
        void rooms.fetchRooms();
        void rooms.fetchTotalRooms();
      },
    });
  };
}
