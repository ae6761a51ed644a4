/*
 * Draws a bar from the shared chat root, unless the settings switch the header off. The flags in
 * settings and ui decide which buttons appear, and the back button also carries the number of
 * unread messages in rooms. Expanding and closing only send an event out and change nothing here.
 * Opening the popup first leaves a note of where the new window should start, then sends its event
 * as well.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ChatEvent } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { ChannelType } from '../models/records.ts';
import { type Root, useChatRoot } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { writeChatPopupHandoff } from '../start/popupHandoff.ts';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import { ChatIconButton } from '../theme/ChatIconButton.tsx';
import { ChatUiStatsId } from '../theme/ChatUiStatsId.ts';
import { BackIcon, CloseIcon, CollapseIcon, ExpandIcon, OpenInPopupIcon } from '../theme/icons.tsx';
import { UnreadBadge } from '../theme/UnreadBadge.tsx';
import styles from './SubHeader.module.css';

/** The bar at the top of every screen: the way back, the screen's own content and what the client can do with the chat. */
export const SubHeader = observer(({ onBack, children }: { onBack?(): void; children?: ReactNode }) => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  const { isMobile, chatVisualState } = root.ui;
  const { showHeader, showOpenInPopupButton, showCloseButton } = root.settings;
  // Returns only after the hooks above have run, because React needs the same hooks in the same
  // order on every render, also when showHeader changes.
  if (!showHeader) return null;
  // Zero is treated as nothing to tell: the back button then gets no description, while the badge
  // still receives the 0.
  const unread = countUnreadInRooms(root);
  return (
    <header data-qa="sub-header" className={`${styles.header} ${isMobile ? styles.phone : ''}`}>
      {onBack && (
        <ChatIconButton
          variant="transparent"
          aria-label={t('controls.back')}
          aria-description={unread ? String(unread) : undefined}
          className={styles.back}
          onClick={onBack}
        >
          <BackIcon />
          <UnreadBadge count={unread} style={{ right: -12 }} />
        </ChatIconButton>
      )}
      {children}
      <div className={styles.actions}>
        {isMobile && chatVisualState !== 'hidden' && (
          <ChatIconButton
            variant="transparent"
            aria-label={t(chatVisualState === 'expand' ? 'controls.expand' : 'controls.collapse')}
            onClick={() => emitChatEvent(ChatEvent.ChatExpand)}
          >
            {chatVisualState === 'expand' ? <ExpandIcon /> : <CollapseIcon />}
          </ChatIconButton>
        )}
        {showOpenInPopupButton && (
          <ChatIconButton
            variant="transparent"
            aria-label={t('controls.openInPopup')}
            data-qa="open-in-popup-button"
            data-stats={ChatUiStatsId.ChatPopupWindow}
            onClick={() => openInPopup(root)}
          >
            <OpenInPopupIcon />
          </ChatIconButton>
        )}
        {showCloseButton && (
          <ChatIconButton
            variant="transparent"
            aria-label={t('controls.close')}
            data-qa="close-chat-button"
            data-stats={ChatUiStatsId.ChatClose}
            onClick={() => emitChatEvent(ChatEvent.ChatClose)}
          >
            <CloseIcon />
          </ChatIconButton>
        )}
      </div>
    </header>
  );
});

/**
 * Direct conversations are left out by their type. With 2 unread in a public room, 3 in a private
 * one and 5 in a direct one, the result is 5, not 10. Without rooms it is 0.
 */
function countUnreadInRooms({ chat }: Root) {
  const rooms = chat.channelsList.filter(({ type }) => type === ChannelType.Public || type === ChannelType.Private);
  return rooms.reduce((sum, { unreadMessagesCount }) => sum + unreadMessagesCount, 0);
}

/** The window opens on the direct conversations when those are what is on the screen. */
function openInPopup({ ui, chat, openTalkId }: Root) {
  // A talk that is open can have a route of its own, such as channels/7, so the route alone would
  // miss it.
  const isDirect = ui.route === ChatRoute.Direct || openTalkId !== null;
  const { directChatStartDateISOString } = chat;
  // Written before the event goes out, so that a listener that opens the window at once finds it
  // in place. On other screens the call is still made, with undefined instead of a route.
  writeChatPopupHandoff(isDirect ? { route: ChatRoute.Direct, directChatStartDateISOString } : undefined);
  emitChatEvent(ChatEvent.OpenInPopup);
}
