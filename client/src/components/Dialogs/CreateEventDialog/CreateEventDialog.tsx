import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useForm } from 'react-hook-form';
import { useNavigate } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { playbackEditorHolder } from '#modules/Event/playbackHolders.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { RoomType } from '#shared/rooms.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import styles from './CreateEventDialog.module.css';
import { EditEvent } from './EditEvent.tsx';
import { EditEventFormProvider } from './EditEventFormProvider.tsx';
import { EventSettingsPanel, EventType, getEventDialogTitleKey, getEventType } from './eventTypes.ts';
import { NewEvent, type NewEventFields } from './NewEvent.tsx';
import { useCreatePlayback } from './useCreatePlayback.ts';
import { useDeleteRoom } from './useDeleteRoom.ts';

interface CreateEventDialogProps {
  /** Opened from the room's call: there it can't be deleted. */
  inRoom?: boolean;
  initialPanelState?: EventSettingsPanel;
  /** The settings are saved. */
  onRoomChange?(): void;
  onClose?(): void;
}

/**
 * Makes an event, or changes and deletes a room. What it is about stands in the stores of the space, so that anything on
 * the page can open it: `CreateEventDialogGate` shows it when they say so.
 */
export const CreateEventDialog = observer((props: CreateEventDialogProps) => {
  const { inRoom = false, initialPanelState, onRoomChange, onClose } = props;
  const { t } = useTranslation();
  const { isCompact } = useStores().uiStore;
  const navigate = useNavigate();
  const createPlayback = useCreatePlayback();
  const rooms = roomsModuleHolder.getInstance();
  const playbackEditor = playbackEditorHolder.getInstance();
  const { roomToEdit } = rooms.store;
  const [isNewEventStep, setNewEventStep] = useState(rooms.store.isNew || playbackEditor.isNew);
  const eventType = playbackEditor.isNew || !roomToEdit ? EventType.Autowebinar : getEventType(roomToEdit.type);
  const newEvent = useForm<NewEventFields>({ mode: 'all', defaultValues: { eventName: '', eventType } });
  const [newName, setNewName] = useState('');
  const [panel, setPanel] = useState(initialPanelState ?? null);
  // Beside the menu there is always one.
  if (!isCompact && !isNewEventStep && !panel) setPanel(EventSettingsPanel.CommonSettings);
  const isBusy = rooms.isBusy || playbackEditor.isBusy || rooms.isRoomToEditFetching;

  const close = () => {
    rooms.store.resetRoomToEdit();
    playbackEditor.setIsNew(false);
    onClose?.();
  };
  /** What is being saved or deleted comes to its end first. */
  const cancel = () => {
    if (!rooms.isBusy && !playbackEditor.isBusy) close();
  };
  const deleteRoom = useDeleteRoom(close);

  const loadRoom = useEffectEvent(async () => !roomToEdit?.id || Boolean(await rooms.fetchRoomToEdit(roomToEdit.id)));
  const closeWithoutRoom = useEffectEvent(close);
  useEffect(() => {
    let isHere = true;
    void loadRoom().then((isLoaded) => isHere && !isLoaded && closeWithoutRoom());
    return () => void (isHere = false);
  }, []);

  const goOn = async (name: string, type: EventType) => {
    if (type === EventType.Autowebinar) {
      const playback = await createPlayback(name);
      if (!playback) return;
      close();
      void navigate(`/space/${playback.spaceId}/playback/${playback.id}/edit`);
      return;
    }
    rooms.store.setBlankRoomToEdit(type === EventType.Webinar ? RoomType.Webinar : RoomType.Lesson);
    // The dialog may have been opened for an autowebinar.
    playbackEditor.setIsNew(false);
    setNewName(name);
    setNewEventStep(false);
  };

  const titleKey = getEventDialogTitleKey(eventType, { isNew: rooms.store.isNew });
  const eventName = roomToEdit?.id ? roomToEdit.name : newName;
  return (
    // Around the dialog, which is another one in a narrow window: what was typed and opened stays.
    <EditEventFormProvider room={roomToEdit} eventName={eventName}>
      <Dialog
        title={t(isNewEventStep ? 'events.dialog.mainTitle.createNewEvent' : titleKey)}
        isCompact={isCompact}
        className={isCompact ? styles.page : undefined}
        contentClassName={isNewEventStep ? undefined : styles.settings}
        isUseClickOutsideDisabled
        onClose={cancel}
      >
        {isNewEventStep || !roomToEdit ? (
          <NewEvent form={newEvent} onNextStep={goOn} />
        ) : (
          <div ref={showBeginning} className={styles.content} inert={isBusy}>
            <EditEvent
              room={roomToEdit}
              eventName={eventName}
              panel={panel}
              setPanel={setPanel}
              isBusy={isBusy}
              onCancel={cancel}
              onRoomChange={() => {
                close();
                onRoomChange?.();
              }}
              onRoomDelete={inRoom ? undefined : deleteRoom}
            />
          </div>
        )}
        {rooms.isRoomToEditFetching && (
          <div className={styles.loader}>
            <Loader size={48} />
          </div>
        )}
      </Dialog>
    </EditEventFormProvider>
  );
});

/** On a low page the button that leads on is reached by scrolling. */
const showBeginning = (content: HTMLElement | null) => content?.closest('dialog')?.scrollTo(0, 0);
