import { useFormContext } from 'react-hook-form';
import { useStores } from '#modules/Root/StoresContext.ts';
import { WaitingRoomAudience } from '#shared/rooms.ts';
import type { RoomToEdit } from '#modules/Space/RoomsListStore.ts';
import { type EventSettingsFormValues, toRoomSettings } from './eventSettings.ts';
import { EventSettingsPanel, getEventFormId, getEventType } from './eventTypes.ts';
import styles from './EditEvent.module.css';
import { ChatSettings } from './sections/ChatSettings.tsx';
import { ConferenceDemoSettings, ConferenceDevicesSettings } from './sections/ConferenceSettings.tsx';
import { CommonSettings } from './sections/CommonSettings.tsx';
import { DevSettings } from './sections/DevSettings.tsx';
import { EndCallSettings } from './sections/EndCallSettings.tsx';
import { JoinFieldsSettings } from './sections/JoinFieldsSettings.tsx';
import { NotificationAndReactionSettings } from './sections/NotificationAndReactionSettings.tsx';
import type { SectionProps } from './sections/PanelView.tsx';
import { WebinarDemoSettings, WebinarDevicesSettings } from './sections/WebinarSettings.tsx';
import { useRoomSave } from './useRoomSave.ts';

interface FieldsPanelProps {
  /** The open section. Without one the form is still there for the button that saves. */
  state: EventSettingsPanel | null;
  room: RoomToEdit;
  onClose(): void;
  onRoomChange(): void;
}

/** The section that the menu has opened, in the form that saves them all. */
export const FieldsPanel = ({ state, room, onClose, onRoomChange }: FieldsPanelProps) => {
  const { roomStore } = useStores();
  const { handleSubmit } = useFormContext<EventSettingsFormValues>();
  const saveRoom = useRoomSave(room);
  const event = getEventType(room.type);
  const Section = state && sections[event === 'Webinar' ? 'Webinar' : 'Conference'][state];

  const save = async (values: EventSettingsFormValues) => {
    const settings = toRoomSettings(values, { type: room.type, isNew: !room.id });
    if (!(await saveRoom(settings))) return;
    onRoomChange();
    // Nobody has to wait any more, not even those who came before. The call that is loaded, or was last, may be that of
    // another room, whose people go on waiting.
    const isDoorOfCall = room.id === (roomStore.parentRoomId || roomStore.id);
    // Only this save may open it: another host may have closed it since these settings were read.
    const isDoorOpened =
      room.waitingRoomAudience === WaitingRoomAudience.All &&
      settings.waitingRoomAudience === WaitingRoomAudience.Nobody;
    if (isDoorOfCall && isDoorOpened) void roomStore.waitingRoomManagement.allowEverybodyEnterRoom();
  };

  return (
    <div className={styles.fields} hidden={!state}>
      <form
        id={getEventFormId(event)}
        className={styles.form}
        noValidate
        onSubmit={(submission) => void handleSubmit(save)(submission)}
      >
        {Section && <Section event={event} onClose={onClose} />}
      </form>
      {state === EventSettingsPanel.DevSettings && <DevSettings onClose={onClose} />}
    </div>
  );
};

type Sections = Partial<Record<EventSettingsPanel, (props: SectionProps) => React.ReactNode>>;

const commonSections: Sections = {
  CommonSettings,
  JoinFieldsSettings,
  ChatSettings,
  EndCallSettings,
  NotificationAndReactionSettings,
};

const sections = {
  Conference: {
    ...commonSections,
    DevicesSettings: ConferenceDevicesSettings,
    DemoSettings: ConferenceDemoSettings,
  } as Sections,
  Webinar: {
    ...commonSections,
    DevicesSettings: WebinarDevicesSettings,
    DemoSettings: WebinarDemoSettings,
  } as Sections,
};
