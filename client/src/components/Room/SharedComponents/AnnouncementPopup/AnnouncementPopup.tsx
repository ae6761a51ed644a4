/*
 * Shows the announcement that useAnnouncements picks out, in a popup without a backdrop, and draws
 * nothing while there is none. The stores and the device decide only its look: phones get one
 * class, other devices a corner class and one more over a full-screen tile. The width of an open
 * side panel reaches the style sheet as a custom property. The content takes no props, and its
 * error boundary gets the announcement as reset key.
 */
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Popup } from '#ui-kit/components/Popup.tsx';
import { ZIndex } from '#ui-kit/constants.ts';
import { PieceBoundary } from '../../../ErrorBoundary/PieceBoundary.tsx';
import { AnnouncementContent } from './AnnouncementContent.tsx';
import styles from './AnnouncementPopup.module.css';

/** What somebody announces to everybody, over the call. */
export const AnnouncementPopup = observer(() => {
  const { announcementToShow } = useAnnouncements();
  const { eventStore, roomStore, uiStore } = useStores();
  // The hooks stand above this return because React needs the same hooks in the same order at
  // every render.
  if (!announcementToShow) return null;

  const { isMobileDevice } = deviceDetector;
  const { isSlotFullScreen: isEventFullScreen } = eventStore;
  const isOverTile = roomStore.isSlotFullScreenOpened || isEventFullScreen;
  const look = isMobileDevice ? styles.onPhone : [styles.atCorner, isOverTile && styles.overTile];
  // With a panel 300 wide and a gap of 8 the property is 308px; over a full-screen event it is
  // 0px, even if the panel counts as visible.
  const isPanelBeside = uiStore.isSidePanelVisible && !isEventFullScreen;
  return (
    <Popup
      isVisible
      withBackdrop={false}
      closeOnClick={false}
      zIndex={ZIndex.DIALOG - 1}
      // Its styles place it.
      position={{}}
      style={
        { '--side-panel': `${isPanelBeside ? uiStore.currentSidePanelWidth + uiStore.gap : 0}px` } as CSSProperties
      }
      data-qa-id="announcement-popup"
      className={clsx(styles.box, look)}
    >
      <PieceBoundary piece="announcement" resetKeys={[announcementToShow]}>
        <AnnouncementContent />
      </PieceBoundary>
    </Popup>
  );
});
