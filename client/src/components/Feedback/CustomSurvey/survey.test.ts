/*
 * Checks the rules of the survey without rendering it: how a choice changes an answer, when an
 * answer counts as given, what the record holds, and which calls are worth a survey.
 */
import { expect, test } from 'vitest';
import type { CallToRate } from '../feedbackRecord.ts';
import { isRealCall } from '../useSurveyStatus.ts';
import { buildSurveyRecord } from './sendSurvey.ts';
import { choose, isAnswered, surveyQuestions } from './surveyQuestions.ts';

/**
 * Taken by position: the first question allows one answer, the fourth up to two. If the questions
 * change places, the cases below run against others.
 */
const [single, , , upToTwo] = surveyQuestions as Required<typeof surveyQuestions>;

// Each row holds a title, the question, the answer so far, the option clicked and the answer
// expected. toEqual treats an undefined otherText like an absent one.
test.each([
  ['the last choice counts', single, { options: ['students'] }, 'clients', { options: ['clients'] }],
  ['words go with "other"', single, { options: ['other'], otherText: 'Cats' }, 'clients', { options: ['clients'] }],
  ['"other" asks for words', single, { options: [] }, 'other', { options: ['other'], otherText: '' }],
  [
    'a third choice is refused',
    upToTwo,
    { options: ['no_lag', 'recording'] },
    'other',
    { options: ['no_lag', 'recording'] },
  ],
  ['a choice is taken back', upToTwo, { options: ['no_lag', 'recording'] }, 'no_lag', { options: ['recording'] }],
  [
    'words stay beside another choice',
    upToTwo,
    { options: ['other'], otherText: 'Cats' },
    'no_lag',
    { options: ['other', 'no_lag'], otherText: 'Cats' },
  ],
])('%s', (_, question, answer, option, expected) => expect(choose(question!, answer, option)).toEqual(expected));

// Two spaces are trimmed away and don't count as words.
test('"other" needs words', () => {
  expect(isAnswered({ options: ['other'], otherText: '  ' })).toBe(false);
  expect(isAnswered({ options: ['other'], otherText: 'Cats' })).toBe(true);
});

// The call is deliberately incomplete, and toMatchObject compares only the fields named here.
// Questions 3 and 4 are left out to show that a missing answer doesn't throw.
test('the service gets every answer, and null for what was not written', () => {
  const record = buildSurveyRecord({ spaceId: '', roomId: 'r' } as CallToRate, {
    question1: { options: ['other'], otherText: 'Cats' },
    question2: { options: ['webinar', 'one_on_one'] },
    question5: { options: ['all_fine'] },
  });
  expect(record).toMatchObject({
    roomId: 'r',
    spaceId: undefined,
    q1_interaction_type: 'other',
    q1_comment: 'Cats',
    q2_call_formats: ['webinar', 'one_on_one'],
    q4_comment: null,
    q5_issue: 'all_fine',
    q5_comment: null,
  });
});

// Both bounds are inclusive: 2 people and 300 seconds are enough, one second less is not, and a
// full hour alone isn't either.
test.each([
  [2, 300, true],
  [2, 299, false],
  [1, 3600, false],
])(
  'a call of %i people that lasted %i seconds is worth a survey: %s',
  (peakParticipants, callDurationSeconds, isReal) =>
    expect(isRealCall({ peakParticipants, callDurationSeconds })).toBe(isReal),
);
