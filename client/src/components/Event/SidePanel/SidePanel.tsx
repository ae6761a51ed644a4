/*
 * Renders the chat column for viewers who have joined, and nothing for the others.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { ChatWithReload } from '../../Chat/ChatWithReload.tsx';
import styles from './SidePanel.module.css';

/** The chat beside the event. Out of view it stays connected. */
export const SidePanel = observer(() => {
  const { eventStore, participantStore, uiStore } = useStores();
  const { gap, isChatPanelVisible, isPhoneView, isSidePanelVisible } = uiStore;
  // These cases unmount the chat altogether. A closed side panel is different: the hidden
  // attribute below leaves the chat mounted, and isVisible tells it that it's out of sight.
  if (!eventStore.isEventJoined || participantStore.isNoChat || deviceDetector.isMobileDevice || isPhoneView)
    return null;
  return (
    <aside
      id="side-panel"
      hidden={!isSidePanelVisible}
      className={styles.panel}
      style={{ margin: `${gap}px ${gap}px ${gap}px 0` }}
    >
      <ChatWithReload isVisible={isSidePanelVisible && isChatPanelVisible} />
    </aside>
  );
});
