/*
 * Derives from the poll, its results and the viewer's role what the results screen shows. It is a
 * pure function: the mode comes first, then the right to look, and the tabs follow from both the
 * right and the kind of poll.
 */
import {
  hasUserAnswered,
  type PollForm,
  type PollOverallResults,
  type PollParticipantResult,
} from '#modules/Polls/polls.ts';
import type { PollQuestionViewMode } from '../PollQuestion/getOptionHighlight.ts';

interface ResultsSituation {
  poll: PollForm;
  participantsResults: readonly PollParticipantResult[];
  overallResults: PollOverallResults | null;
  isPollActive: boolean;
  isModerator: boolean;
  hasOwnAnswer: boolean;
}

interface ResultsView {
  mode: PollQuestionViewMode;
  /** The right answers may be marked. */
  showAnswer: boolean;
  isStatisticsShown: boolean;
  isDistributionShown: boolean;
}

/** What somebody sees of a poll: moderators more than others, and those only once they have answered. */
export function getResultsView(situation: ResultsSituation): ResultsView {
  const { poll, participantsResults, overallResults, isPollActive, isModerator, hasOwnAnswer } = situation;
  const isAnswered = hasOwnAnswer || hasUserAnswered(poll);
  // Once the poll has stopped the mode is 'result', also for those who never answered.
  const mode = isPollActive ? (isAnswered ? 'answer' : 'poll') : 'result';

  const isForAll = poll.votesVisibility === 'all';
  const hasCounts = Boolean(overallResults?.participantsCount);
  const hasRows = participantsResults.length > 0;
  // Moderators need no answer of their own, but even they see no tabs while there are neither
  // counts nor rows.
  const mayLook = (isModerator || (isForAll && isAnswered)) && (hasCounts || hasRows);
  // Such a poll has numbers but no rows to list, so the statistics tab would hold an empty table.
  const isCountsOnly = !poll.isOpenEnded && !hasRows;
  return {
    mode,
    showAnswer:
      Boolean(poll.withAnswer) && (mode !== 'answer' || isModerator || poll.correctAnswersVisibility === 'immediate'),
    isStatisticsShown: mayLook && !isCountsOnly && (isModerator || Boolean(poll.isOpenEnded && isForAll)),
    isDistributionShown: mayLook && !poll.isOpenEnded,
  };
}
