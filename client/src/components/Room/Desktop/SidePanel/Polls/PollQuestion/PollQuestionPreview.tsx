/*
 * A read-only summary of a poll form: the question, or a substitute text when it is empty, and
 * below it the answers if the poll has any to choose from. Answers are highlighted as in a
 * finished poll that nobody on this screen has voted in, so those marked valid show as correct and
 * none can show as incorrect.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import type { PollForm } from '#modules/Polls/polls.ts';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { getOptionHighlight } from './getOptionHighlight.ts';
import { PollOptionRowDisplay } from './PollOptionRowDisplay.tsx';
import { hasOptions } from './PollQuestionView.tsx';
import styles from './PollQuestionView.module.css';

/** The question and its answers at a glance, for the moderator. */
export const PollQuestionPreview = ({ poll }: { poll: PollForm }) => {
  const { t } = useTranslation();
  return (
    <div data-testid="poll-preview" className={styles.preview}>
      <FigmaTypography as="p" size="main-text-bold" className={styles.question} style={{ margin: 0 }}>
        {poll.question || t('polls.noTitleForPreview')}
      </FigmaTypography>
      {hasOptions(poll) && (
        <>
          <Divider />
          {poll.options.map((option, index) => (
            <PollOptionRowDisplay
              key={option.id}
              index={index}
              option={option}
              hideControl
              highlight={getOptionHighlight('result', true, option, false)}
            />
          ))}
        </>
      )}
    </div>
  );
};
