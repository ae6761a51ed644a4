/*
 * Draws one message of a person: an optional day line, the author, the bubble with text and
 * attachment, and the buttons for a message that is still being sent or could not be. What may be
 * done is worked out first from the root, the channel and a possible draft, and the markup below
 * only follows these answers. The draft decides between plain message, upload and failure, while
 * the download hook adds its own progress and failure to the attachment. The open state of the
 * menu is kept here, because both a tap on the message and the menu itself change it.
 */
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type MouseEvent, type ReactNode, useRef, useState } from 'react';
import { DraftStatus } from '../../drafts/MessageDrafts.ts';
import type { ChatUser } from '../../models/ChatUser.ts';
import type { Message } from '../../models/Message.ts';
import { ChannelType } from '../../models/records.ts';
import { type Root, useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { formatClock, formatDay, formatFullMoment } from '../../texts/dates.ts';
import { splitAtRemovedLinks } from '../../texts/removedLinks.ts';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { ChatColor } from '../../theme/colors.ts';
import { CloseIcon, DeleteMessagesIcon, RetryIcon } from '../../theme/icons.tsx';
import { openDirectWithUser } from '../../users/openDirectWithUser.ts';
import { AttachmentChip } from '../Attachments/AttachmentChip.tsx';
import { AttachmentImagePreview, canPreview } from '../Attachments/AttachmentImagePreview.tsx';
import { useDownload } from '../Attachments/useDownload.ts';
import { useErrorNotice } from '../useErrorNotice.ts';
import { MessageMenu } from './MessageMenu.tsx';
import { MessageText } from './MessageText.tsx';
import styles from './UserMessage.module.css';
import { UserMessageAvatar, UserMessageDisplayName } from './UserMessageAuthor.tsx';

interface UserMessageProps {
  message: Message;
  /**
   * Kept apart from the message, as the name, the avatar, the colour and the question whether the
   * message is one's own all come from here.
   */
  user: ChatUser;
  /** Goes on from a message of the same person: without their name. */
  short: boolean;
  /**
   * Puts a line with the day above the message. The caller decides it, since it depends on the
   * neighbours in the list.
   */
  showLineTime: boolean;
}

/** What a person wrote, with their file, the time and what can be done with it. */
export const UserMessage = observer(({ message, user, short, showLineTime }: UserMessageProps) => {
  const root = useChatRoot();
  const { auth, chat, ui, settings, currentChannel: channel } = root;
  const texts = useChatTexts();
  const { t } = texts;
  const showError = useErrorNotice();
  const [isMenuOpen, setMenuOpen] = useState(false);
  // Handed to the menu, which is drawn inside this same element.
  const container = useRef<HTMLDivElement>(null);
  // Belongs to fetching the attachment, not to sending the message: hasFailed marks the chip, and
  // on one's own messages the bubble too, but it brings up no retry button.
  const { download, progress, hasFailed } = useDownload();

  // Compared as text, so that 7 and '7' count as the same person.
  const isOwn = String(user.id) === String(auth.me?.id);
  // Only a message with a randomId is looked up among the drafts. Everything else gets null, which
  // also covers the case of no current channel.
  const draft = (message.randomId && channel?.drafts.getDraft(String(message.id))) || null;
  // While there is a draft, its attachments win over those of the message. Only the first one is
  // shown; with an empty list this is undefined, and no chip is drawn.
  const attachment = (draft?.attachments ?? message.attachments)[0];
  const isFailed = draft?.status === DraftStatus.Error;
  const isUploading = draft?.status === DraftStatus.Uploading;

  // The back end has no message under the id of one that is replayed, or another one.
  const hasMenu = auth.isModerator && !message.isReplayed;
  // Nobody can write to themselves, whatever the settings allow.
  const canWriteTo = !isOwn && canOpenDirect(root);
  // Stays undefined where no conversation may be opened, and the avatar takes that as the sign not
  // to look clickable. A failure ends in a notice here, so the promise can be dropped by the click
  // handler.
  const openDirect = canWriteTo
    ? () => void openDirectWithUser(root, user).catch(() => showError(t('directError')))
    : undefined;

  const openMenuByTap = (event: MouseEvent) => {
    // React passes events up through the component tree, even out of a portal. That is why the
    // target is checked against the real element as well, and why links and buttons keep their own
    // clicks.
    const target = event.target as Element;
    // What lies in the menu is not in the message, yet its clicks arrive here as well.
    const isForMessage = event.currentTarget.contains(target) && !target.closest('a, button');
    // A draft is left out because its menu container is hidden as long as the draft exists.
    if (ui.isMobile && hasMenu && !draft && isForMessage) setMenuOpen(true);
  };

  // A colour name that the palette does not know falls back to red. The cast is needed because
  // CSSProperties has no custom properties such as --bubble. The style is set on one's own
  // messages only.
  const ownColors = { '--bubble': ChatColor[user.getAvatarColor] ?? ChatColor.AVATAR2_RED } as CSSProperties;
  return (
    <>
      {showLineTime && <div className={styles.day}>{formatDay(message.time, texts, ui.today)}</div>}
      <article
        className={clsx(styles.message, isOwn && styles.own, !short && styles.first, ui.isMobile && styles.phone)}
        style={isOwn ? ownColors : undefined}
      >
        {!short && (
          <div className={styles.author} data-stats={ChatUiStatsId.ChatDirectFromChat} data-stats-value="click">
            <UserMessageAvatar user={user} onClick={openDirect} />
            <UserMessageDisplayName user={user} own={isOwn} onClick={openDirect} directMessageConditions={canWriteTo} />
          </div>
        )}
        {isUploading && <div className={styles.status}>{t('sendingMessage')}</div>}
        {isFailed && <div className={clsx(styles.status, styles.failure)}>{t('sendingError')}</div>}

        {/* oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- the button in it does the same for keys */}
        <div ref={container} id="chat-message-container" className={styles.container} onClick={openMenuByTap}>
          <div
            id="chat-message-block"
            className={clsx(
              styles.bubble,
              isMenuOpen && styles.selected,
              (isFailed || hasFailed) && isOwn && styles.failed,
            )}
          >
            {message.text && (
              <div data-qa="chat-msg" className={styles.text}>
                <MessageText excludedLinkPatterns={chat.excludedLinkPatterns}>
                  {markRemovedLinks(message.text, t('settings.linkRemoved'))}
                </MessageText>
              </div>
            )}
            {canPreview(attachment, settings, channel?.settings) && (
              <AttachmentImagePreview key={attachment.url} url={attachment.url} name={attachment.name} />
            )}
            {attachment && (
              <AttachmentChip
                attachment={attachment}
                hasError={isFailed || hasFailed}
                progress={progress}
                onAction={() => void download(attachment)}
              />
            )}
            <time dateTime={message.createdAt} title={formatFullMoment(message.time, texts)} className={styles.time}>
              {formatClock(message.time)}
            </time>
          </div>
          <div id="more-container" className={clsx(styles.more, draft && styles.hidden)}>
            {hasMenu && (
              <MessageMenu
                message={message}
                user={user}
                isOpen={isMenuOpen}
                container={container}
                onOpen={() => setMenuOpen(true)}
                onClose={() => setMenuOpen(false)}
              />
            )}
          </div>
        </div>

        {draft && channel && isUploading && (
          <div className={styles.actions}>
            <DraftButton id="cancel-draft" onClick={() => channel.drafts.cancelDraft(draft.id)}>
              <CloseIcon fill={ChatColor.ERROR_BASE} />
              {t('cancelSend')}
            </DraftButton>
          </div>
        )}
        {draft && channel && isFailed && (
          <div className={styles.actions}>
            <DraftButton id="delete-draft" onClick={() => channel.drafts.cancelDraft(draft.id)}>
              <DeleteMessagesIcon fill={ChatColor.ERROR_BASE} />
              {t('delete')}
            </DraftButton>
            <DraftButton id="retry-draft" onClick={() => void channel.memory.composer.upload(channel, draft)}>
              <RetryIcon fill={ChatColor.ACCENT_04} />
              {t('retrySend')}
            </DraftButton>
          </div>
        )}
      </article>
    </>
  );
});

/**
 * The type keeps the button from submitting a form that may surround it, which is what a button
 * does by default.
 */
const DraftButton = ({ id, onClick, children }: { id: string; onClick(): void; children: ReactNode }) => (
  <button type="button" id={id} className={styles.draftButton} onClick={onClick}>
    {children}
  </button>
);

/**
 * Decides by the settings and the channel alone; whether the user is oneself is checked by the
 * caller. Conversations start only from public and private channels. With
 * moderatorStartsDirectsOnly on, a moderator still gets true and everybody else false; while the
 * channel has no settings yet, the restriction does not apply.
 */
function canOpenDirect({ auth, settings, currentChannel: channel }: Root) {
  if (!settings.displayDirect || !channel) return false;
  if (channel.type !== ChannelType.Public && channel.type !== ChannelType.Private) return false;
  return auth.isModerator || !channel.settings?.moderatorStartsDirectsOnly;
}

/**
 * Puts the label into each gap between the pieces: ['see ', ' and ', ''] becomes 'see ', label, '
 * and ', label, ''. A text in one piece comes back as the plain string, without an array around
 * it.
 */
function markRemovedLinks(text: string, label: string): ReactNode {
  const [first, ...others] = splitAtRemovedLinks(text);
  if (!others.length) return first;
  const mark = <span className={styles.removed}>{label}</span>;
  return [first, ...others.flatMap((piece) => [mark, piece])];
}
