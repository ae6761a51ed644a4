import { observer } from 'mobx-react-lite';
import { ScreensharingKind } from '#bridge/types.ts';
import { useObserved } from '#hooks/useObserved.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackStopReason } from '#shared/media.ts';
import { ScreensharingDialog } from './ScreensharingDialog.tsx';
import { ScreenSharingPanel } from './ScreenSharingPanel/ScreenSharingPanel.tsx';

/**
 * What sharing a screen needs in the desktop application: the choice of a screen, a window or a region, and the small
 * panel that stands in for the room while a screen or a region is shared. A window is shared beside the room.
 */
export const DesktopAppSharing = observer(() => {
  const { participantStore, uiStore } = useStores();
  const { screenTrackSharing } = participantStore;

  // Whatever leaves the panel ends what it was there for.
  useObserved(
    () => uiStore.isDesktopAppSharingActive,
    (isActive) => {
      if (isActive || screenTrackSharing.isDisabled || screenTrackSharing.isBusy) return;
      void screenTrackSharing.disable(TrackStopReason.DesktopCloseScreenSharing);
    },
    { atOnce: true },
  );
  useObserved(
    () => screenTrackSharing.isDisabled,
    (isDisabled) => isDisabled && uiStore.setIsDesktopAppSharingActive(false),
  );

  if (uiStore.isDesktopAppSharingActive) return <ScreenSharingPanel />;
  if (!uiStore.isDesktopAppScreensharingDialogOpen) return null;
  return (
    <ScreensharingDialog
      onScreensharingStart={(kind) => {
        if (kind !== ScreensharingKind.Window) uiStore.setIsDesktopAppSharingActive(true);
        screenTrackSharing.setDesktopScreenSharingKind(kind);
      }}
    />
  );
});
