/*
 * Draws the outcome of a poll: a short thanks for an open question, otherwise one bar per option.
 * The votes of all options are summed first, then each bar gets its part of that sum and a colour.
 * Both reach the stylesheet as the custom properties --share and --bar.
 */
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import type { Poll } from '../../models/Poll.ts';
import { useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatColor } from '../../theme/colors.ts';
import type { PollOptionDto } from '../pollRecords.ts';
import styles from './PollPortal.module.css';

/** How everybody has answered so far. An open question only thanks. */
export const PollResultsBars = observer(({ poll }: { poll: Poll }) => {
  const { me } = useChatRoot().auth;
  const { t } = useChatTexts();
  if (poll.isOpenEnded) {
    return (
      <div role="alert" className={styles.thanks}>
        <h3 className={styles.question}>{t('thanks')}</h3>
        {t('answerAccepted')}
      </div>
    );
  }
  // The person's own choice takes the colour of their avatar, and the accent colour stands in
  // while there is no signed-in user to ask.
  const ownColor = me ? ChatColor[me.getAvatarColor] : ChatColor.ACCENT_BASE;
  const total = poll.options.reduce((sum, { votesCount = 0 }) => sum + votesCount, 0);
  return (
    <div className={styles.options}>
      {poll.options.map((option) => {
        const { id, votesCount = 0 } = option;
        const strong = strongColorOf(option, ownColor);
        // The right answer is seen also where nobody gave it.
        const share = votesCount ? votesCount / total : Number(option.valid === true);
        // With 3 votes and 1 vote the shares are 75% and 25%. An option without votes gets 0%, or
        // 100% when it is the right one. The division runs only for a count above zero, so the
        // total can't be zero there.
        const look = { '--bar': strong ?? ChatColor.SECONDARY_01, '--share': `${share * 100}%` } as CSSProperties;
        return (
          <div
            key={id}
            className={clsx(styles.result, strong && styles.strong, option.valid && styles.right)}
            style={look}
          >
            <span className={styles.name}>{option.option}</span>
            <span className={styles.count}>{votesCount}</span>
          </div>
        );
      })}
    </div>
  );
});

/** Right and wrong answers have their colours, and so has what the person chose. */
function strongColorOf({ valid, isVoted }: PollOptionDto, ownColor: string) {
  // The order matters: a verdict on the option wins over the person's choice, so their own colour
  // shows only where valid is neither true nor false.
  if (valid === true) return ChatColor.SUCCESS_BASE;
  if (valid === false) return ChatColor.ERROR_BASE;
  return isVoted ? ownColor : undefined;
}
