/*
 * Checks getResultsView with two tables of cases. The first joins the mode and the visible tabs
 * into one string, so that a case reads as a short sentence of what is on the screen. The second
 * looks at the marks on right answers alone.
 */
import { expect, test } from 'vitest';
import { blankPoll, type PollParticipantResult } from '#modules/Polls/polls.ts';
import { getResultsView } from './getResultsView.ts';

/**
 * One row is enough for the view to count as having rows.
 */
const row: PollParticipantResult = { id: '0', userId: 1, name: 'Anna', optionIds: [1], answers: ['1'], results: [] };
/**
 * The count has to be above zero, or the view would treat these results as missing.
 */
const counts = { participantsCount: 4, options: [] };
const forAll = { votesVisibility: 'all' } as const;

// The columns are the name, the changes to a blank poll, the changes to the situation and the
// expected words.
test.each([
  ['a moderator sees everything', {}, { isModerator: true }, 'poll Statistics Distribution'],
  ['without rows there are only counts', {}, { isModerator: true, participantsResults: [] }, 'poll Distribution'],
  ['nobody was asked', {}, { isModerator: true, participantsResults: [], overallResults: null }, 'poll'],
  ['results that are for moderators', {}, { hasOwnAnswer: true }, 'answer'],
  ['results for all come after the own answer', forAll, {}, 'poll'],
  ['then they are counts', forAll, { hasOwnAnswer: true }, 'answer Distribution'],
  ['or what people wrote', { ...forAll, isOpenEnded: true }, { hasOwnAnswer: true }, 'answer Statistics'],
  ['the end of the poll', forAll, { hasOwnAnswer: true, isPollActive: false }, 'result Distribution'],
])('%s', (_, poll, situation, expected) => {
  // Without changes this is a running poll with rows and counts, seen by somebody who is no
  // moderator and has not answered. The situation is spread last so that it can replace any of
  // these.
  const view = getResultsView({
    poll: { ...blankPoll, ...poll },
    participantsResults: [row],
    overallResults: counts,
    isPollActive: true,
    isModerator: false,
    hasOwnAnswer: false,
    ...situation,
  });
  // Hidden tabs give false and are filtered out, so a lone mode leaves no spaces behind.
  const shown = [view.mode, view.isStatisticsShown && 'Statistics', view.isDistributionShown && 'Distribution'];
  expect(shown.filter(Boolean).join(' ')).toBe(expected);
});

test.each([
  ['immediate', false, true],
  ['immediateForModerators', false, false],
  ['immediateForModerators', true, true],
] as const)('right answers while the poll runs: %s, for a moderator: %s', (visibility, isModerator, expected) => {
  // Without withAnswer the result would be false in all three cases, whatever the visibility.
  const poll = { ...blankPoll, withAnswer: true, correctAnswersVisibility: visibility };
  // A running poll with an own answer has the mode 'answer', the one mode where the visibility
  // matters.
  const situation = { participantsResults: [row], overallResults: counts, isPollActive: true, hasOwnAnswer: true };
  expect(getResultsView({ poll, isModerator, ...situation }).showAnswer).toBe(expected);
});
