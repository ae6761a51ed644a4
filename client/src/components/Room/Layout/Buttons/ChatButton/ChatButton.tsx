/*
 * Draws a toolbar button that toggles the chat panel through uiStore and carries the unread count
 * of roomStore.chat. Being a mobx observer, it renders again when the store values it read change.
 * The caller's props are spread last, so they replace the id, tooltip or click handler set here.
 */
import MessageSquareText from 'lucide-react/icons/message-square-text';
import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isByKey } from '#shared/isByKey.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import type { IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';

/** Opens the chat and counts what was not read there. The desktop application's sharing panel gives it a click of its own. */
export const ChatButton = observer((props: IconButtonProps) => {
  const { t } = useTranslation();
  const { eventStore, paymentStore, roomStore, uiStore } = useStores();
  const { isChatLeftOut, isChatPanelVisible } = uiStore;
  // Shown as a number up to 99; from 100 on the badge reads 99+.
  const { chatUnreadMsgsCount: unread } = roomStore.chat;
  const hasChat = Boolean(paymentStore.currentPlan?.features.chat) && roomStore.isChatAllowed;
  // An event id is enough to show the button without a chat in the plan, while isChatLeftOut hides
  // it in either case.
  if (isChatLeftOut || (!eventStore.event?.id && !hasChat)) return null;

  // During a call the keyboard is for talking.
  const toggle = (event: MouseEvent) => {
    if (!isByKey(event)) uiStore.toggleChatPanel();
  };
  return (
    <ToolbarIconButton
      id="chat-button"
      data-stats="ui_room_chat_panel_state"
      data-qa-enable={isChatPanelVisible}
      aria-label="chat"
      icon={<Icon of={MessageSquareText} />}
      tooltip={t(isChatPanelVisible ? 'common.closeChat' : 'common.openChat')}
      counterValue={unread > 99 ? '99+' : unread}
      isSelected={isChatPanelVisible}
      onClick={toggle}
      {...props}
    />
  );
});
