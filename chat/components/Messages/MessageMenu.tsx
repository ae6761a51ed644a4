/*
 * Draws the button for a message's menu and the popup with its entries. The parent owns whether it
 * is open: the button only asks for that through `onOpen`, and an entry closes it through
 * `onClose` after starting its action. `entriesFor` builds the entries anew with each drawing,
 * from the channel, the message, its author and the person signed in, so that pinning and muting
 * swap with their opposites.
 */
import { observer } from 'mobx-react-lite';
import { type RefObject, useRef, useState } from 'react';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import type { PopupAlignment } from '#ui-kit/popupPosition.ts';
import { deleteMessage, deletePinnedMessage, pinMessage } from '../../api/messages.ts';
import { muteUser, unmuteUser } from '../../api/users.ts';
import type { ChatUser } from '../../models/ChatUser.ts';
import type { Message } from '../../models/Message.ts';
import { ChannelType } from '../../models/records.ts';
import { type Root, useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import type { ChatTextKey } from '../../texts/en.ts';
import { ChatIconButton } from '../../theme/ChatIconButton.tsx';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { ChatColor } from '../../theme/colors.ts';
import { MoreVerticalIcon } from '../../theme/icons.tsx';
import styles from './MessageMenu.module.css';

interface MessageMenuProps {
  message: Message;
  user: ChatUser;
  isOpen: boolean;
  /** Where a tap opens the menu. */
  container: RefObject<HTMLElement | null>;
  onOpen(): void;
  onClose(): void;
}

/** What a moderator may do with a message and its author. */
export const MessageMenu = observer(({ message, user, isOpen, container, onOpen, onClose }: MessageMenuProps) => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  const button = useRef<HTMLButtonElement>(null);
  // Stays like this when a tap on the container opens the menu, as only a click on the button
  // measures its place.
  const [alignment, setAlignment] = useState<PopupAlignment>('top-center');
  return (
    <>
      <ChatIconButton
        ref={button}
        id="more-button"
        variant="transparent"
        aria-label={t('controls.more')}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        className={`${styles.button} ${isOpen ? styles.open : ''}`}
        onClick={(event) => {
          // The click must not reach the message around the button as well.
          event.stopPropagation();
          // Measured during the click, because `currentTarget` is gone afterwards. Both changes
          // are drawn together, so the popup opens already aligned.
          setAlignment(alignmentOf(event.currentTarget));
          onOpen();
        }}
      >
        <MoreVerticalIcon fill={isOpen ? ChatColor.BG : ChatColor.ACCENT_04} />
      </ChatIconButton>
      <Popup
        isVisible={isOpen}
        anchor={root.ui.isMobile ? container : button}
        staysPut
        alignment={alignment}
        closeOnClick={false}
        onClose={onClose}
      >
        <Menu className={styles.menu}>
          {entriesFor(root, message, user).map(({ text, stats, act }) => (
            <MenuItem
              key={text}
              data-stats={stats}
              onClick={(event) => {
                event.preventDefault();
                event.stopPropagation();
                // Not waited for: the menu closes at once, whatever becomes of the request.
                act();
                onClose();
              }}
            >
              {t(text)}
            </MenuItem>
          ))}
        </Menu>
      </Popup>
    </>
  );
});

/** Near an edge of the list the menu opens away from it. */
function alignmentOf(button: Element): PopupAlignment {
  // The button has to stand inside an `article`; without one this throws.
  const row = button.closest('article')!.getBoundingClientRect();
  // The button's left edge as a share of the row's width. In a row that starts at 100 and is 500
  // wide, a button at 150 gives 0.1 and 'top-right', one at 350 gives 0.5 and 'top-center', one at
  // 550 gives 0.9 and 'left-top'.
  const place = (button.getBoundingClientRect().left - row.left) / row.width;
  if (place < 1 / 5) return 'top-right';
  return place > 4 / 5 ? 'left-top' : 'top-center';
}

interface Entry {
  /**
   * Serves as the React key too, so a text may occur only once in a menu.
   */
  text: ChatTextKey;
  stats: StatsId;
  act(): void;
}

function entriesFor(root: Root, message: Message, user: ChatUser): Entry[] {
  const { currentChannel: channel, auth } = root;
  const messageId = Number(message.id);
  const entries: Entry[] = [];
  const add = (text: ChatTextKey, stats: StatsId, act: () => void) => entries.push({ text, stats, act });

  // The pin has an id of its own, and unpinning needs that one, not the message's. Undefined means
  // that the message isn't pinned.
  const pinId = channel?.getPinnedMessageIdByMessageId(message.id);
  // Direct channels offer no pinning.
  if (channel?.type !== ChannelType.Direct) {
    if (pinId === undefined) add('pinMessage', ChatUiStatsId.ChatMessageMenuPin, () => pinMessage(root, messageId));
    else add('unpinMessage', ChatUiStatsId.ChatMessageMenuUnpin, () => deletePinnedMessage(pinId));
  }
  add('deleteMessage', ChatUiStatsId.ChatMessageMenuDelete, () => deleteMessage(messageId));
  // Compared as strings, so that 4 and '4' are the same person. Nobody is offered to mute
  // themselves.
  if (String(user.id) !== String(auth.me?.id)) {
    if (user.isMuted) add('unmuteUser', ChatUiStatsId.ChatMessageMenuUnmute, () => unmuteUser(user.id));
    else add('muteUser', ChatUiStatsId.ChatMessageMenuMute, () => muteUser(user.id));
  }
  return entries;
}
