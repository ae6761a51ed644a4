import Trash2 from 'lucide-react/icons/trash-2';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '../../../locales/useTranslation.ts';
import { RoomType } from '../../../modules/Shared/rooms.ts';
import { roomsModuleHolder } from '../../../modules/Space/roomsModuleHolder.ts';
import { useConfirmation } from '../../../ui-kit/components/ConfirmDialog.tsx';
import { Dialog } from '../../../ui-kit/components/Dialog.tsx';
import { Icon } from '../../../ui-kit/components/Icon.tsx';
import { IconButton } from '../../../ui-kit/components/IconButton.tsx';
import { NewInput } from '../../../ui-kit/components/NewInput.tsx';
import { showSuccessToast } from '../../../ui-kit/toasts.tsx';
import styles from './CreateEventDialog.module.css';

/** Makes a room, and changes its name or deletes it. Its other settings are still to come. */
export const CreateEventDialog = observer(({ onRoomChange }: { onRoomChange?(): void }) => {
  const { t } = useTranslation();
  const { getConfirmation } = useConfirmation();
  const [rooms] = useState(() => roomsModuleHolder.getInstance());
  const [room] = useState(() => rooms.store.roomToEdit!);
  const [typedName, setName] = useState(room.name);
  const name = typedName.trim();
  const isWebinar = room.type === RoomType.Webinar;

  const close = () => !rooms.isBusy && rooms.store.resetRoomToEdit();
  const finish = (message: string) => {
    if (rooms.error) return;
    showSuccessToast(message);
    close();
    onRoomChange?.();
  };
  const save = async () => {
    if (room.id) await rooms.updateRoom(room.id, { name });
    else await rooms.createRoom({ ...room, name });
    finish(t('admin.rooms.saveSuccess'));
  };
  const askToDelete = (roomId: string) =>
    getConfirmation({
      type: 'warn',
      title: t('admin.rooms.delete.confirmTitle', { roomName: room.name }),
      body: t('admin.rooms.delete.confirmText'),
      acceptText: t('common.delete'),
      onAccept: async () => {
        await rooms.deleteRoom(roomId);
        finish(t('admin.rooms.deleteSuccess'));
      },
    });

  const newTitle = t(isWebinar ? 'admin.classrooms.newWebinar' : 'admin.classrooms.newLesson');
  return (
    <Dialog
      title={room.id ? t('admin.classrooms.roomSettings') : newTitle}
      isUseClickOutsideDisabled
      contentClassName={styles.dialog}
      onClose={close}
    >
      <form
        className={styles.form}
        onSubmit={(event) => {
          event.preventDefault();
          void save();
        }}
      >
        <NewInput
          id="add-event-name"
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the dialog asks for nothing else
          autoFocus
          fullWidth
          label={t('admin.classrooms.name')}
          placeholder={t('admin.classrooms.enterName')}
          maxLength={255}
          value={typedName}
          onChange={(event) => setName(event.target.value)}
        />
        <div className={styles.buttons}>
          {room.id && (
            <IconButton
              id="delete-room"
              variant="red"
              icon={<Icon of={Trash2} />}
              text={t('admin.rooms.delete.button')}
              disabled={rooms.isBusy}
              onClick={() => askToDelete(room.id!)}
              data-stats="ui_rooms_room_remove"
            />
          )}
          <IconButton
            id="save"
            type="submit"
            variant="primary"
            className={styles.save}
            text={t(room.id ? 'common.save' : 'common.create')}
            loading={rooms.isBusy}
            disabled={rooms.isBusy || !name || name === room.name}
          />
        </div>
      </form>
    </Dialog>
  );
});
