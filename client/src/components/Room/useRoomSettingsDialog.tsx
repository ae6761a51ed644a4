import { type ComponentProps, createContext, type ReactNode, Suspense, useContext, useMemo, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { OverlayBoundary } from '#ui-kit/components/OverlayBoundary.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { EventSettingsPanel } from '../Dialogs/CreateEventDialog/eventTypes.ts';
import { RoomSettingsDialog } from './callParts.ts';

interface RoomSettings {
  /** The section is the one to begin with. */
  openRoomSettingsDialog(room: RoomInfo, section?: EventSettingsPanel): void;
  closeRoomSettingsDialog(): void;
}

const RoomSettingsDialogContext = createContext<RoomSettings | null>(null);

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
  // Undefined until the dialog opens for the first time.
  const [wanted, setWanted] = useState<ComponentProps<typeof RoomSettingsDialog>['wanted']>();

  const dialog = useMemo<RoomSettings>(
    () => ({
      async openRoomSettingsDialog(room, section = EventSettingsPanel.CommonSettings) {
        if (!spaceStore.space) await spaceStore.loadSpaceInfo(room.spaceId);
        if (!spaceStore.space) {
          showErrorToast(t('admin.rooms.roomToEditFetchError'));
          return;
        }
        setWanted({ room, section });
      },
      closeRoomSettingsDialog: () => setWanted(null),
    }),
    [spaceStore, t],
  );

  return (
    <RoomSettingsDialogContext value={dialog}>
      {wanted !== undefined && (
        <OverlayBoundary isOpen={wanted !== null} close={dialog.closeRoomSettingsDialog}>
          <Suspense fallback={<FullPageLoader />}>
            <RoomSettingsDialog wanted={wanted} close={dialog.closeRoomSettingsDialog} onRoomChange={onRoomChange} />
          </Suspense>
        </OverlayBoundary>
      )}
      {children}
    </RoomSettingsDialogContext>
  );
};
