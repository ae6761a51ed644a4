import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ChatWithReload } from '../../Chat/ChatWithReload.tsx';
import { Sheet } from './Sheet.tsx';

/** The chat as a sheet over the lower half of the page, or over all of it. Closed, it stays loaded. */
export const ChatMobile = observer(() => {
  const { eventStore, roomStore, uiStore } = useStores();
  const { chat } = roomStore;
  const { isLandscape, isChatPanelVisible: isVisible } = uiStore;
  const isSlotFullScreenOpened = roomStore.isSlotFullScreenOpened || eventStore.isSlotFullScreen;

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
    <Sheet isWholePage={isWholePage} hidden={!isVisible}>
      <ChatWithReload isVisible={isVisible} />
    </Sheet>
  );
});
