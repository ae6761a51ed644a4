import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { CreateEventDialog } from '../Dialogs/CreateEventDialog/CreateEventDialog.tsx';
import { CreateEventDialogGate } from '../Dialogs/CreateEventDialog/CreateEventDialogGate.tsx';
import { EventSettingsPanel } from '../Dialogs/CreateEventDialog/eventTypes.ts';
import { useRoomsErrorToast } from '../Dialogs/CreateEventDialog/useRoomsErrorToast.ts';

interface RoomSettingsDialog {
  /** The section is the one to begin with. */
  openRoomSettingsDialog(room: RoomInfo, section?: EventSettingsPanel): void;
  closeRoomSettingsDialog(): void;
}

const RoomSettingsDialogContext = createContext<RoomSettingsDialog | null>(null);

/** Null where there is no room around: what opens the settings is left out then. */
export const useRoomSettingsDialogContext = () => useContext(RoomSettingsDialogContext);

interface RoomSettingsDialogProviderProps {
  children: ReactNode;
  /** The settings are saved. */
  onRoomChange(): void;
}

/** Lets the administrators of a room change its settings from within. */
export const RoomSettingsDialogProvider = ({ children, onRoomChange }: RoomSettingsDialogProviderProps) => {
  const { t } = useTranslation();
  const { spaceStore } = useStores();
  const [section, setSection] = useState<EventSettingsPanel | null>(null);

  const dialog = useMemo<RoomSettingsDialog>(
    () => ({
      async openRoomSettingsDialog(room, wanted = EventSettingsPanel.CommonSettings) {
        if (!spaceStore.space) await spaceStore.loadSpaceInfo(room.spaceId);
        if (!spaceStore.space) {
          showErrorToast(t('admin.rooms.roomToEditFetchError'));
          return;
        }
        roomsModuleHolder.getInstance().store.setRoomToEdit(room);
        setSection(wanted);
      },
      closeRoomSettingsDialog: () => setSection(null),
    }),
    [spaceStore, t],
  );
  // The page of another space must not meet the rooms of this one.
  useEffect(() => () => roomsModuleHolder.dispose(), []);

  return (
    <RoomSettingsDialogContext value={dialog}>
      {section && <OpenDialog section={section} close={dialog.closeRoomSettingsDialog} onRoomChange={onRoomChange} />}
      {children}
    </RoomSettingsDialogContext>
  );
};

interface OpenDialogProps {
  section: EventSettingsPanel;
  close(): void;
  onRoomChange(): void;
}

const OpenDialog = ({ section, close, onRoomChange }: OpenDialogProps) => {
  useRoomsErrorToast(roomsModuleHolder.getInstance());
  return (
    <CreateEventDialogGate>
      <CreateEventDialog inRoom initialPanelState={section} onClose={close} onRoomChange={onRoomChange} />
    </CreateEventDialogGate>
  );
};
