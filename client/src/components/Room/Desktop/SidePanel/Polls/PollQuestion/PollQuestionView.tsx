/*
 * Shows a poll to the person answering it, through voting, the recorded answer and the result.
 * Mode, selection, written answer and remaining time all come from the parent; just the collapsed
 * state is kept here. The view works out from them what is locked and shown, then hands choices
 * and text back through callbacks. Polls with options go to Options, the others get a text field.
 */
import ChevronUp from 'lucide-react/icons/chevron-up';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { isSameId, PollAnswerPreset, type PollForm, type PollId } from '#modules/Polls/polls.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { TextArea } from '#ui-kit/components/TextArea.tsx';
import { MAX_POLL_QUESTION_LENGTH } from '../PollEditor/pollForm.ts';
import { getOptionHighlight, type PollQuestionViewMode } from './getOptionHighlight.ts';
import { PollBanner } from './PollBanner.tsx';
import { PollOptionRowDisplay } from './PollOptionRowDisplay.tsx';
import styles from './PollQuestionView.module.css';

interface PollQuestionViewProps {
  value: PollForm;
  mode: PollQuestionViewMode;
  /** In the order in which they were chosen. */
  selectedOptionIds: readonly PollId[];
  openEndedAnswer: string;
  /** Whole seconds; null for a poll without a timer. */
  remainingTime: number | null;
  isDisabled: boolean;
  /** The right answers may be marked. */
  showAnswer: boolean;
  isModerator: boolean;
  onSelectedOptionIdsChange(ids: PollId[]): void;
  onOpenEndedAnswerChange(text: string): void;
  onSubmit(): void;
}

/** The question of a poll with its answers, or with a field for one. */
export const PollQuestionView = (props: PollQuestionViewProps) => {
  const { t } = useTranslation();
  const { value: poll, mode, remainingTime, isModerator, onSubmit } = props;
  const [isCollapsed, setCollapsed] = useState(false);

  // Null means no timer and must be tested first, because null <= 0 is true in JavaScript and
  // would lock a poll that has none.
  const isExpired = remainingTime !== null && remainingTime <= 0;
  // Mode 'answer' is not part of this: there the submit button is disabled by its own condition,
  // and the fields follow isDisabled and the timer.
  const isLocked = props.isDisabled || isExpired || mode === 'result';
  // Enables submitting: at least one chosen option, or a written answer that is more than blanks.
  const isAnswered = hasOptions(poll) ? props.selectedOptionIds.length > 0 : props.openEndedAnswer.trim() !== '';
  // An open-ended poll has nothing to show under its question in the result, so just the header
  // remains.
  const isFormShown = !isCollapsed && (mode !== 'result' || hasOptions(poll));
  return (
    <section className={styles.view}>
      <header className={styles.header}>
        {/* The panel opens by itself when a poll begins: who doesn't see it hears the question. */}
        <div role={mode === 'poll' ? 'alert' : undefined} className={styles.question}>
          <FigmaTypography
            as="h3"
            size="main-text-bold"
            multilineWithEllipsis={isCollapsed ? 2 : undefined}
            style={{ margin: 0, wordBreak: 'normal' }}
          >
            {poll.question || t('polls.noTitle')}
          </FigmaTypography>
        </div>
        <IconButton
          id="poll-question-collapse"
          size="small"
          aria-expanded={!isCollapsed}
          aria-label={t(isCollapsed ? 'polls.showQuestion' : 'polls.hideQuestion')}
          icon={<Icon of={ChevronUp} className={`${styles.arrow} ${isCollapsed ? styles.down : ''}`} />}
          onClick={() => setCollapsed(!isCollapsed)}
        />
      </header>
      {isFormShown && (
        <>
          {hasOptions(poll) ? (
            <Options {...props} isLocked={isLocked} />
          ) : (
            <TextArea
              id="poll-question-open-ended"
              label={t('polls.vote.openEndedLabel')}
              placeholder={t('polls.vote.openEndedPlaceholder')}
              maxLength={MAX_POLL_QUESTION_LENGTH}
              minHeight={100}
              disabled={isLocked}
              value={props.openEndedAnswer}
              onChange={(event) => props.onOpenEndedAnswerChange(event.target.value)}
            />
          )}
          {mode !== 'result' && (
            <IconButton
              id="poll-question-submit"
              variant="primary"
              size="small"
              fullWidth
              text={t('polls.vote.submit')}
              disabled={mode === 'answer' || isLocked || !isAnswered}
              onClick={onSubmit}
            />
          )}
          {mode === 'poll' && remainingTime !== null && <TimeLeft seconds={remainingTime} isModerator={isModerator} />}
          {mode === 'answer' && <PollBanner variant="success" text={t('polls.vote.thankYou')} />}
        </>
      )}
    </section>
  );
};

const Options = ({
  value: { options, isMultiselect },
  mode,
  selectedOptionIds,
  showAnswer,
  isLocked,
  onSelectedOptionIdsChange,
}: PollQuestionViewProps & { isLocked: boolean }) => {
  // For a single choice the new id replaces the list. For several it is appended, which keeps the
  // order of choosing: with 3 and 5 chosen, adding 1 gives 3, 5, 1, and then dropping 5 gives 3,
  // 1.
  const change = (id: PollId, isSelected: boolean) => {
    if (isLocked) return;
    if (!isMultiselect) onSelectedOptionIdsChange([id]);
    else if (isSelected) onSelectedOptionIdsChange([...selectedOptionIds, id]);
    else onSelectedOptionIdsChange(selectedOptionIds.filter((one) => !isSameId(one, id)));
  };
  // Which options are right comes after the own answer, which is not wrong until then.
  const isJudged = showAnswer && options.some(({ valid }) => typeof valid === 'boolean');
  return (
    <div className={styles.options}>
      {options.map((option, index) => {
        // A vote recorded on the option counts as well as the local selection, so the own answer
        // still shows when selectedOptionIds is empty.
        const isSelected = Boolean(option.isVoted) || selectedOptionIds.some((id) => isSameId(id, option.id));
        return (
          <PollOptionRowDisplay
            key={option.id}
            index={index}
            option={option}
            isMultiselect={isMultiselect}
            isSelected={isSelected}
            isDisabled={isLocked}
            hideControl={mode === 'result'}
            highlight={getOptionHighlight(mode, isJudged, option, isSelected)}
            onSelectChange={(isChosen) => change(option.id, isChosen)}
          />
        );
      })}
    </div>
  );
};

const TimeLeft = ({ seconds, isModerator }: { seconds: number; isModerator: boolean }) => {
  const { t } = useTranslation();
  const variant = getTimerVariant(seconds);
  // 65 seconds give "1:05". Fractions would show up in the text, hence the need for whole seconds.
  const time = `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
  // Used once the time is up, when moderators read a different text from everybody else.
  const ended = isModerator ? 'polls.vote.finishedByTimerAdmin' : 'polls.vote.finishedByTimerUser';
  return (
    <FigmaTypography as="p" className={`${styles.time} ${styles[variant]}`} style={{ margin: 0 }}>
      {variant === 'expired' ? t(ended) : t('polls.vote.finishIn', { time })}
    </FigmaTypography>
  );
};

/**
 * The result is also the name of a class in the stylesheet, so a new variant needs a style of its
 * own.
 */
function getTimerVariant(seconds: number) {
  if (seconds <= 0) return 'expired';
  // The warning begins below a full minute: 60 is still 'default', 59 is 'warning'.
  return seconds < 60 ? 'warning' : 'default';
}

/**
 * A chosen answer type decides alone, even if the list of options is empty. Without a type, the
 * poll counts as having options as soon as there is one. The preview uses the same rule, so both
 * agree on what is open-ended.
 */
export const hasOptions = ({ answerPreset, options }: PollForm) =>
  answerPreset ? answerPreset !== PollAnswerPreset.OpenEnded : options.length > 0;
