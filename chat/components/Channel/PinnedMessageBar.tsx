/*
 * Shows the current channel's last pinned message, or nothing when there is no channel or no pin.
 * A click searches the loaded messages for it and jumps there, fetching older ones first if it is
 * not among them. Moderators also get a button to unpin it.
 */
import { observer } from 'mobx-react-lite';
import { deletePinnedMessage, fetchMessagesBefore } from '../../api/messages.ts';
import { readableFileName } from '../../files.ts';
import type { Channel } from '../../models/Channel.ts';
import type { PinnedMessage } from '../../models/PinnedMessage.ts';
import { type Root, useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { formatFullMoment, formatMoment } from '../../texts/dates.ts';
import { previewOf } from '../../texts/removedLinks.ts';
import { ChatIconButton } from '../../theme/ChatIconButton.tsx';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { UnpinIcon } from '../../theme/icons.tsx';
import styles from './PinnedMessageBar.module.css';

/** The message that was pinned last, above the others. A click leads to where it stands. */
export const PinnedMessageBar = observer(() => {
  const root = useChatRoot();
  const texts = useChatTexts();
  const { currentChannel: channel, auth } = root;
  const pin = channel?.lastPinnedMessage;
  if (!channel || !pin) return null;

  const { text, createdAt, attachments } = pin.message;
  const time = Date.parse(createdAt);
  return (
    <div id="last-pinned-message" data-qa="last-pinned-message" className={styles.bar}>
      <button type="button" className={styles.message} onClick={() => void jumpTo(root, channel, pin)}>
        <span className={styles.author}>
          <bdi className={styles.name}>{pin.user?.displayName}</bdi>
          <time dateTime={createdAt} title={formatFullMoment(time, texts)} className={styles.time}>
            {formatMoment(time, texts, root.ui.today)}
          </time>
        </span>
        {text && <span className={styles.text}>{previewOf(text, texts.t('settings.linkRemoved'))}</span>}
        {attachments?.[0] && <span className={styles.text}>{readableFileName(attachments[0].name)}</span>}
      </button>
      {auth.isModerator && (
        <ChatIconButton
          variant="transparent"
          aria-label={texts.t('unpinMessage')}
          data-stats={ChatUiStatsId.ChatPinnedUnpin}
          onClick={() => deletePinnedMessage(pin.id)}
        >
          <UnpinIcon />
        </ChatIconButton>
      )}
    </div>
  );
});

/**
 * The promise settles before a delayed jump has happened, so awaiting it does not mean that the
 * message is in view.
 */
async function jumpTo(root: Root, channel: Channel, pin: PinnedMessage) {
  const messageId = Number(pin.messageId);
  const index = channel.findMessageIdx(messageId);
  // Index 0 is a hit as well; only a negative index means that the message is not loaded.
  if (index >= 0) return root.ui.jumpToMessage(index);

  // With no messages loaded the start is undefined, as if none had been given.
  await fetchMessagesBefore(root, channel.id, channel.messageNumbers[0], { until: messageId });
  // The list has put the older messages in place by then.
  setTimeout(() => {
    // The index is looked up again, because the fetch may have changed the list. The reader may
    // have moved to another channel within the second, where this index would point at a different
    // message. If the message is still not found, -1 becomes 0 and the jump goes to the first
    // entry.
    if (root.currentChannel === channel) root.ui.jumpToMessage(Math.max(0, channel.findMessageIdx(messageId)));
  }, 1000);
}
