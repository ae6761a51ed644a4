/*
 * Draws the bar above a conversation: a way back, a title and up to two links. The channel's type,
 * the settings and the reader's role decide which of them appear. The links only set a route in
 * `ui`, and ChatRoutes then shows the screen for it.
 */
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { getDirectChannelName } from '../../channels/directs.ts';
import type { Channel } from '../../models/Channel.ts';
import { ChannelType } from '../../models/records.ts';
import { useChatRoot } from '../../models/Root.ts';
import { ChatRoute } from '../../models/UI.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { ChatBubbleIcon } from '../../theme/icons.tsx';
import { UnreadBadge } from '../../theme/UnreadBadge.tsx';
import { SubHeader } from '../SubHeader.tsx';
import styles from './ChannelHeader.module.css';

interface ChannelHeaderProps {
  currentChannel: Channel;
  isModerator: boolean;
}

/** Says where the reader is and leads on to the channel's polls and to the conversations of two. */
export const ChannelHeader = observer(({ currentChannel: channel, isModerator }: ChannelHeaderProps) => {
  const root = useChatRoot();
  const { ui, settings, chat, hasHostPollsUI } = root;
  const { t } = useChatTexts();
  const isDirect = channel.type === ChannelType.Direct;
  // A conversation of two is neither, so the link to the list of such conversations never shows
  // inside one.
  const isRoom = channel.type === ChannelType.Public || channel.type === ChannelType.Private;
  // The link to these needs at least one of them. Its badge adds up their unread counts: 2, 0 and
  // 3 give 5.
  const directs = chat.directChannelsList;

  // From a conversation of two this leads to the list of them, whichever screen came before. A
  // room gets the button only when the channel list is displayed.
  const back = () => (isDirect ? ui.setRoute(ChatRoute.Direct) : ui.back());
  return (
    <SubHeader onBack={settings.displayChannelList || isDirect ? back : undefined}>
      <div id="channel-page-header" data-channel-id={channel.id} data-channel-ext-id={channel.externalId} hidden />
      <h2 className={clsx(styles.title, isModerator && [styles.active, ui.isMobile && styles.onPhone])}>
        {isModerator && <ChatBubbleIcon />}
        <bdi className={styles.name}>{isDirect ? getDirectChannelName(root, channel.id) : t('chat')}</bdi>
      </h2>
      {isModerator && !isDirect && !hasHostPollsUI && (
        <HeaderLink
          data-stats={ChatUiStatsId.ChatPollsTab}
          data-qa="pollStart"
          text={t('polls')}
          onClick={() => ui.setRoute(`${ChatRoute.Polls}/${channel.id}`)}
        />
      )}
      {settings.displayDirect && isRoom && directs.length > 0 && (
        <HeaderLink
          data-stats={ChatUiStatsId.ChatDirectsTab}
          data-qa="onDirectClick"
          text={t('menuDirect')}
          onClick={() => ui.setRoute(ChatRoute.Direct)}
        >
          <UnreadBadge count={directs.reduce((sum, { unreadMessagesCount }) => sum + unreadMessagesCount, 0)} />
        </HeaderLink>
      )}
    </SubHeader>
  );
});

interface HeaderLinkProps {
  text: string;
  children?: ReactNode;
  onClick(): void;
  /**
   * Lets callers add data attributes, which reach the button with the rest of the props.
   */
  [data: `data-${string}`]: string;
}

/**
 * The class name follows the spread, so nothing in the passed props can replace the link's own
 * style.
 */
const HeaderLink = ({ text, children, ...buttonProps }: HeaderLinkProps) => (
  <button type="button" {...buttonProps} className={styles.link}>
    <span className={styles.name}>{text}</span>
    {children}
  </button>
);
