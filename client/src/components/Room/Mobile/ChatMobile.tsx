import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ZIndex } from '#ui-kit/constants.ts';
import { ChatWithReload } from '../../Chat/ChatWithReload.tsx';
import styles from './ChatMobile.module.css';

/** The chat as a sheet over the lower half of the page, or over all of it. Closed, it stays loaded. */
export const ChatMobile = observer(() => {
  const { roomStore, uiStore } = useStores();
  const { chat } = roomStore;
  const { isLandscape, isChatPanelVisible: isVisible } = uiStore;
  const { isSlotFullScreenOpened } = roomStore;

  useEffect(() => {
    if (isVisible) chat.setChatViewToggleButtonState(uiStore.isLandscape ? 'hidden' : 'expand');
  }, [isVisible, chat, uiStore]);

  useEffect(() => {
    if (!isSlotFullScreenOpened || !uiStore.isChatPanelVisible) return;
    uiStore.hideSidePanel();
    chat.setChatViewToggleButtonState('expand');
  }, [isSlotFullScreenOpened, chat, uiStore]);

  useEffect(() => {
    if (isLandscape) uiStore.hideSidePanel();
    chat.setChatViewToggleButtonState(isLandscape ? 'hidden' : 'expand');
  }, [isLandscape, chat, uiStore]);

  const isWholePage = isLandscape || chat.chatViewToggleButtonState === 'collapse';
  return (
    <div
      className={`${styles.sheet} ${isWholePage ? styles.wholePage : ''} ${isVisible ? '' : styles.closed}`}
      style={{ zIndex: ZIndex.OVERLAY }}
    >
      <ChatWithReload isVisible={isVisible} />
    </div>
  );
});
