/*
 * Draws the question of one poll and, under it, the tabs with the results that the viewer may see.
 * All props go into getResultsView, and what it returns decides the mode of the question, whether
 * right answers are marked and which tabs exist. A choice or a text goes up through onDraftChange
 * and comes back as the draft prop, so no answer is kept in this component. Sending takes the same
 * answer that is on display.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import {
  type PollAnswer,
  type PollForm,
  type PollOverallResults,
  type PollParticipantResult,
  PollStatus,
} from '#modules/Polls/polls.ts';
import { Tab, Tabs } from '#ui-kit/components/Tabs.tsx';
import { PollBanner } from '../PollQuestion/PollBanner.tsx';
import { PollQuestionView } from '../PollQuestion/PollQuestionView.tsx';
import { getResultsView } from './getResultsView.ts';
import styles from './PollResults.module.css';
import { ResultsFreeAnswer } from './ResultsFreeAnswer.tsx';
import { ResultsGrid } from './ResultsGrid.tsx';
import { ResultsOverall } from './ResultsOverall.tsx';
import { useSecondsLeft } from './useSecondsLeft.ts';

interface PollResultsProps {
  poll: PollForm;
  participantsResults: readonly PollParticipantResult[];
  /**
   * Null counts as nobody asked: getResultsView then looks at the rows alone.
   */
  overallResults: PollOverallResults | null;
  /** It runs. */
  isPollActive: boolean;
  isModerator: boolean;
  /** What the service holds of this person. */
  userAnswer: PollAnswer | null;
  /** What they have chosen or written so far. */
  draft: PollAnswer | null;
  /**
   * Takes option ids or a text, since the question view gets this one callback for both kinds of
   * answer.
   */
  onDraftChange(answer: PollAnswer): void;
  onSubmitAnswer(answer: PollAnswer): void;
}

/** Where everybody answers the poll that runs, and sees what they may of its results. */
export const PollResults = (props: PollResultsProps) => {
  const { t } = useTranslation();
  const { poll, participantsResults, overallResults, isPollActive, isModerator, userAnswer, onDraftChange } = props;
  // A sent answer wins over the draft, even when it is an empty text or an empty list, because ??
  // passes over null and undefined alone.
  const answer = userAnswer ?? props.draft;
  const secondsLeft = useSecondsLeft(poll, isPollActive);

  // A draft must not count as the own answer here: the first click on an option would turn the
  // mode from 'poll' to 'answer' and lock the question before anything was sent.
  const view = getResultsView({ ...props, hasOwnAnswer: userAnswer !== null });
  return (
    <div className={styles.results}>
      {!isPollActive && poll.status === PollStatus.Done && <PollBanner variant="error" text={t('polls.pollEnded')} />}
      <PollQuestionView
        value={poll}
        mode={view.mode}
        showAnswer={view.showAnswer}
        isDisabled={view.mode !== 'poll'}
        isModerator={isModerator}
        remainingTime={secondsLeft}
        selectedOptionIds={Array.isArray(answer) ? answer : []}
        openEndedAnswer={typeof answer === 'string' ? answer : ''}
        onSelectedOptionIdsChange={onDraftChange}
        onOpenEndedAnswerChange={onDraftChange}
        onSubmit={() => answer !== null && props.onSubmitAnswer(answer)}
      />
      {(view.isStatisticsShown || view.isDistributionShown) && (
        // The statistics may come after the counts: they take the view, which nobody could choose before.
        <Tabs key={String(view.isStatisticsShown)}>
          {view.isStatisticsShown && (
            <Tab id="participants-results" header={t('polls.results.statistics')}>
              <div className={styles.tab}>
                {poll.isOpenEnded ? (
                  <ResultsFreeAnswer results={participantsResults} />
                ) : (
                  <ResultsGrid results={participantsResults} isPollActive={isPollActive} />
                )}
              </div>
            </Tab>
          )}
          {view.isDistributionShown && (
            <Tab id="overall-results" header={t('polls.results.answersDistribution')}>
              <div className={styles.tab}>
                <ResultsOverall results={overallResults} />
              </div>
            </Tab>
          )}
        </Tabs>
      )}
    </div>
  );
};
