import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ChatWithReload } from '../../Chat/ChatWithReload.tsx';
import { Sheet } from './Sheet.tsx';

/** The chat as a sheet over the lower half of the page, or over all of it. Closed, it stays loaded. */
export const ChatMobile = observer(() => {
  const { t } = useTranslation();
  const { eventStore, roomStore, uiStore } = useStores();
  const { chat } = roomStore;
  const { isChatReady } = chat;
  const { isLandscape, isChatPanelVisible: isVisible } = uiStore;
  const isSlotFullScreenOpened = roomStore.isSlotFullScreenOpened || eventStore.isSlotFullScreen;

  // Each attempt to open the chat resets it.
  useEffect(() => {
    if (isVisible) chat.setChatViewToggleButtonState(uiStore.isLandscape ? 'hidden' : 'expand');
  }, [isVisible, isChatReady, chat, uiStore]);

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
      {/* Until the chat is there with its own: the sheet covers the button to leave. */}
      {!isChatReady && (
        <IconButton
          id="close-chat"
          size="small"
          subVariant="clear"
          aria-label={t('common.close')}
          icon={<Icon of={X} />}
          style={{ position: 'absolute', top: 4, right: 8 }}
          onClick={() => uiStore.hideSidePanel()}
        />
      )}
    </Sheet>
  );
});
