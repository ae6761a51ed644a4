import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { UiStore } from '#modules/Ui/UiStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Popup } from '#ui-kit/components/Popup.tsx';
import { LayoutSize, ZIndex } from '#ui-kit/constants.ts';
import { PieceBoundary } from '../../../ErrorBoundary/PieceBoundary.tsx';
import { AnnouncementContent } from './AnnouncementContent.tsx';
import styles from './AnnouncementPopup.module.css';
import { useAnnouncements } from '../../Desktop/SidePanel/Announcements/useAnnouncements.ts';

/** What somebody announces to everybody, over the call. */
export const AnnouncementPopup = observer(() => {
  const { announcementToShow } = useAnnouncements();
  const { eventStore, roomStore, uiStore } = useStores();
  if (!announcementToShow) return null;

  const { isMobileDevice } = deviceDetector;
  const { isSlotFullScreen: isEventFullScreen } = eventStore;
  const isOverTile = !isMobileDevice && (roomStore.isSlotFullScreenOpened || isEventFullScreen);
  const look = [styles.box, isMobileDevice && styles.onPhone, isOverTile && styles.overTile];
  return (
    <Popup
      isVisible
      withBackdrop={false}
      closeOnClick={false}
      zIndex={ZIndex.DIALOG - 1}
      position={isMobileDevice ? { left: 0, top: 0 } : placeAtCorner(uiStore, isOverTile, isEventFullScreen)}
      data-qa-id="announcement-popup"
      className={clsx(look)}
    >
      <PieceBoundary piece="announcement" resetKeys={[announcementToShow]}>
        <AnnouncementContent />
      </PieceBoundary>
    </Popup>
  );
});

/** In the lower right corner of the tiles, clear of the side panel and the controls. */
function placeAtCorner(uiStore: UiStore, isOverTile: boolean, isPanelCovered: boolean) {
  const { gap, isCompactWidth, isSidePanelVisible, currentSidePanelWidth, isRoomFullScreenControlsVisible } = uiStore;
  const areControlsShown = !isOverTile || isRoomFullScreenControlsVisible;
  // In a narrow window the panel leaves no room beside it.
  const isPanelBeside = isSidePanelVisible && !isCompactWidth && !isPanelCovered;
  return {
    right: gap + (isPanelBeside ? currentSidePanelWidth + gap : 0),
    bottom: gap + (areControlsShown ? LayoutSize.CONTROLPANEL_HEIGHT : 0),
  };
}
