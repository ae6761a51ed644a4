/*
 * Puts the menu, the open section and the row of buttons together. The caller holds which section
 * is open; the menu sets it and the section clears it on closing. The save button lies outside the
 * form element and submits it by id, which runs the save in `FieldsPanel` and, if that succeeds,
 * `onRoomChange`. A room without an id is a new one: it can't be deleted, and its button creates
 * instead of saving.
 */
import Trash2 from 'lucide-react/icons/trash-2';
import { observer } from 'mobx-react-lite';
import { useFormState } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomToEdit } from '#modules/Space/RoomsListStore.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './EditEvent.module.css';
import { type EventSettingsPanel, EventType, eventTypeTexts, getEventFormId, getEventType } from './eventTypes.ts';
import { FieldsPanel } from './FieldsPanel.tsx';
import { MenuPanel } from './MenuPanel.tsx';

interface EditEventProps {
  room: RoomToEdit;
  /**
   * Comes separately from the room because a new room's name is kept by the dialog until the room
   * exists.
   */
  eventName: string;
  /** The open section. */
  panel: EventSettingsPanel | null;
  setPanel(panel: EventSettingsPanel | null): void;
  /**
   * Covers loading the room as well as saving and deleting; all the buttons are disabled
   * meanwhile.
   */
  isBusy: boolean;
  onCancel(): void;
  onRoomChange(): void;
  /** Not from inside the room's call. */
  onRoomDelete?(): void;
}

/** The settings of a room, or of one that is made with them. On a phone the menu stands alone until a section is opened. */
export const EditEvent = observer((props: EditEventProps) => {
  const { room, eventName, panel, setPanel, isBusy, onCancel, onRoomChange, onRoomDelete } = props;
  const { t } = useTranslation();
  return (
    <>
      <div className={styles.settings}>
        <MenuPanel state={panel} setPanelState={setPanel} eventType={getEventType(room.type)} eventName={eventName} />
        <FieldsPanel state={panel} room={room} onClose={() => setPanel(null)} onRoomChange={onRoomChange} />
      </div>
      <div className={styles.buttons}>
        {room.id && onRoomDelete && (
          <IconButton
            id="delete-room"
            size="large"
            variant="red"
            icon={<Icon of={Trash2} />}
            text={t('admin.rooms.delete.button')}
            disabled={isBusy}
            onClick={onRoomDelete}
            data-stats="ui_rooms_room_remove"
          />
        )}
        <span className={styles.gap} />
        <IconButton
          id="cancel"
          size="large"
          text={t('common.cancel2')}
          disabled={isBusy}
          onClick={onCancel}
          data-stats="ui_room_settings_save_cancel"
        />
        <SaveSettingsButton room={room} isBusy={isBusy} />
      </div>
    </>
  );
});

const SaveSettingsButton = ({ room, isBusy }: Pick<EditEventProps, 'room' | 'isBusy'>) => {
  const { t } = useTranslation();
  // Taken from the form provider around the dialog, so this must be rendered inside it. The form
  // library only announces changes of the state fields that are read here.
  const { isValid, isDirty } = useFormState();
  // `FieldsPanel` derives its form's id from the room's type in the same way. If the two differed,
  // the button would submit nothing.
  const event = getEventType(room.type);
  // With a valid form that nobody has touched, a new room can be created at once, as its defaults
  // will do, while for an existing room the button stays disabled until something differs.
  const isNew = !room.id;
  return (
    <IconButton
      id="save"
      type="submit"
      form={getEventFormId(event)}
      size="large"
      variant="primary"
      text={t(isNew ? `${eventTypeTexts[event]}.createButtonName` : 'events.dialog.saveSettings')}
      disabled={isBusy || !isValid || (!isNew && !isDirty)}
      data-stats={isNew ? createStatsIds[event] : 'ui_room_settings_save'}
      data-goal={isNew ? 'create_meeting_step_2' : undefined}
    />
  );
};

/**
 * Used for new rooms only. The record type demands an entry for each event type, so adding a type
 * without one fails to compile.
 */
const createStatsIds: Record<EventType, StatsId> = {
  [EventType.Conference]: 'ui_rooms_create_conference',
  [EventType.Webinar]: 'ui_rooms_create_webinar',
  [EventType.Autowebinar]: 'ui_rooms_create_auto_webinar',
};
