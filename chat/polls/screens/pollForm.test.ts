/*
 * Pins down the rules of the poll form: which fault is reported for which input, and that the
 * marks of right answers stay with their options when other options are removed or left out as
 * empty.
 */
import { expect, test } from 'vitest';
import { newPollForm, type PollFormValues, removeOption, toPollFields, validatePollForm } from './pollForm.ts';

/**
 * Starts from a form with a proper question, so that a case names only the values it is about and
 * no other fault gets in first.
 */
const form = (values: Partial<PollFormValues>): PollFormValues => ({ ...newPollForm, question: 'Why?', ...values });

test.each<[string, Partial<PollFormValues>, string | undefined]>([
  ['a question of blanks', { question: '  ' }, 'questionNotBeEmpty'],
  ['a question that is too long', { question: 'a'.repeat(251) }, 'questionValidateNotLongerLetters'],
  ['an open question without options', { isOpenEnded: true }, undefined],
  ['one option', { options: ['a', '', ''] }, 'questionValidateWriteLeastTwoAnswerOptions'],
  ['a poll with an empty option', { options: ['a', '', 'b'] }, undefined],
  ['a test without a right answer', { withAnswer: true, options: ['a', 'b'] }, 'questionValidateLeastOneCorrectAnswer'],
  [
    'a test whose right answer is empty',
    { withAnswer: true, options: ['a', 'b', ''], validOptions: [false, false, true] },
    'questionValidateCorrectAnswerNotEmpty',
  ],
])('%s', (_, values, fault) => expect(validatePollForm(form(values))?.[0]).toBe(fault));

// The mark belongs to 'c' at index 2, and 'd' has no flag at all. Removing 'a' moves 'c' to index
// 1, and leaving out the empty option does the same, so the flags must come out as [false, true,
// false] both times.
test('options keep their flags when others go', () => {
  const third = form({ withAnswer: true, options: ['a', '', 'c', 'd'], validOptions: [false, false, true] });
  expect(removeOption(third, 0)).toMatchObject({ options: ['', 'c', 'd'], validOptions: [false, true, false] });
  expect(toPollFields(third, false)).toMatchObject({ options: ['a', 'c', 'd'], validOptions: [false, true, false] });
});
