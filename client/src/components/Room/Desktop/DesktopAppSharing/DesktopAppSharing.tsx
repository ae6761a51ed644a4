import { observer } from 'mobx-react-lite';
import { useStores } from '../../../../modules/Root/StoresContext.ts';
import { ScreensharingDialog } from './ScreensharingDialog.tsx';

/** What sharing a screen needs in the desktop application: the choice of a screen, a window or a region. */
export const DesktopAppSharing = observer(() => {
  const { participantStore, uiStore } = useStores();
  const { screenTrackSharing } = participantStore;
  if (uiStore.isDesktopAppSharingActive || !uiStore.isDesktopAppScreensharingDialogOpen) return null;
  return <ScreensharingDialog onScreensharingStart={(kind) => screenTrackSharing.setDesktopScreenSharingKind(kind)} />;
});
