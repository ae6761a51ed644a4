/*
 * Lets a person answer the active poll. PollVote picks one of three forms from the poll's flags
 * and hands it the same vote callback and sending flag. A form collects answers as strings, either
 * option ids or one text, and calls vote, which sends them and then records the result on the
 * channel. The forms keep what is chosen or typed in their own state and know nothing about
 * requests.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { chatLogger } from '../../ChatLogger.ts';
import type { Channel } from '../../models/Channel.ts';
import type { Poll } from '../../models/Poll.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatTextField } from '../../theme/ChatTextField.tsx';
import { requestPollVote } from '../pollRequests.ts';
import styles from './PollPortal.module.css';

/**
 * The contract shared by the three forms, so that PollVote can render whichever it picked with the
 * same props.
 */
interface VoteFormProps {
  poll: Poll;
  /** Takes ids of options, or one text. */
  vote(answers: string[]): void;
  isSending: boolean;
}

/**
 * Counted in the trimmed text; an answer of exactly 200 characters still passes.
 */
const maxAnswerLength = 200;

/** The way of answering that a poll asks for. */
export const PollVote = observer(({ poll, channel }: { poll: Poll; channel: Channel }) => {
  const [isSending, setSending] = useState(false);
  // Never rejects because of a failed request: the error is logged and the sending flag falls
  // again, so the buttons come back and the person can retry with the choice still in place. That
  // is why the caller may drop the promise.
  const vote = async (answers: string[]) => {
    setSending(true);
    try {
      const options = await requestPollVote(poll, answers);
      // Another poll may have taken its place meanwhile.
      if (channel.getActivePoll === poll) channel.setPollVoted(answers, options);
    } catch (error) {
      chatLogger.error('Failed to vote', { case: 'voteHandler', error, pollId: poll.id });
    }
    setSending(false);
  };

  // Only a test with a single answer is sent by one click. A plain poll goes through PollMultiVote
  // even if it takes one answer, so there the choice can be changed before it is sent.
  const isAnsweredAtOnce = poll.withAnswer && !poll.isMultiselect;
  const Form = poll.isOpenEnded ? PollOpenEndedReply : isAnsweredAtOnce ? PollSingleVote : PollMultiVote;
  return <Form poll={poll} vote={(answers) => void vote(answers)} isSending={isSending} />;
});

/** A click answers. */
const PollSingleVote = observer(({ poll, vote, isSending }: VoteFormProps) => (
  <div className={styles.options}>
    {poll.options.map(({ id, option }) => (
      <button key={id} type="button" disabled={isSending} className={styles.option} onClick={() => vote([String(id)])}>
        {option}
      </button>
    ))}
  </div>
));

/** Options are chosen first and sent then. */
const PollMultiVote = observer(({ poll, vote, isSending }: VoteFormProps) => {
  // Ids are kept as strings in the order of the clicks. They are sorted by number when sent, so
  // '10' comes after '9'.
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const toggle = (id: string) => {
    // With several answers allowed, a click adds or removes one id: ['3', '1'] and a click on 3
    // leaves ['1']. With one answer the others are dropped: ['1'] and a click on 2 gives ['2'],
    // and a second click on 2 gives an empty list, which disables the reply button.
    const others = poll.isMultiselect ? chosen.filter((other) => other !== id) : [];
    setChosen(chosen.includes(id) ? others : [...others, id]);
  };
  return (
    <div className={styles.options}>
      {poll.options.map(({ id, option }) => (
        <button
          key={id}
          type="button"
          aria-pressed={chosen.includes(String(id))}
          className={styles.option}
          onClick={() => toggle(String(id))}
        >
          {option}
        </button>
      ))}
      <ReplyButton
        disabled={chosen.length === 0 || isSending}
        onClick={() => vote(chosen.toSorted((a, b) => Number(a) - Number(b)))}
      />
    </div>
  );
});

const PollOpenEndedReply = ({ vote, isSending }: VoteFormProps) => {
  const { t } = useChatTexts();
  // Undefined means that nothing has been typed yet. The length is then undefined too, so the
  // button is disabled but no fault is shown. Once the field has been edited and holds only
  // blanks, the length is 0 and the fault appears.
  const [text, setText] = useState<string>();
  const length = text?.trim().length;
  return (
    <div className={styles.options}>
      <ChatTextField
        multiline
        rows={3}
        placeholder={t('yourReply')}
        aria-label={t('yourReply')}
        value={text ?? ''}
        onChange={setText}
      />
      {length === 0 && <div className={styles.fault}>{t('pollValidateAnswerLongerLetters', { length: 1 })}</div>}
      {length! > maxAnswerLength && (
        <div className={styles.fault}>{t('pollValidateAnswerNotLongerLetters', { length: maxAnswerLength })}</div>
      )}
      <ReplyButton disabled={!length || length > maxAnswerLength || isSending} onClick={() => vote([text!])} />
    </div>
  );
};

const ReplyButton = ({ disabled, onClick }: { disabled: boolean; onClick(): void }) => {
  const { t } = useChatTexts();
  return (
    <IconButton
      variant="primary"
      size="medium"
      fullWidth
      text={t('reply')}
      disabled={disabled}
      className={styles.reply}
      onClick={onClick}
    />
  );
};
