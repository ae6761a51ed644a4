/*
 * Checks the pure rules of the poll form: when saving is blocked, and how many right answers
 * survive a change of mode. The cases start from one four-option poll and compare the positions of
 * its marked options.
 */
import { expect, test } from 'vitest';
import { blankPoll, PollAnswerPreset, type PollForm } from '#modules/Polls/polls.ts';
import { applyAnswerPreset, isPollSaveDisabled, markOption, setMultiselect, settleMultiselect } from './pollForm.ts';

const letters = applyAnswerPreset(blankPoll, PollAnswerPreset.CustomOptions);
/**
 * Copies the options of letters, ids included, so an id taken from one marked() poll finds the
 * same option in another.
 */
const marked = (...positions: number[]): PollForm => ({
  ...letters,
  withAnswer: true,
  isMultiselect: true,
  options: letters.options.map((option, index) => ({ ...option, valid: positions.includes(index) })),
});
const marks = ({ options }: PollForm) => options.flatMap(({ valid }, index) => (valid ? [index] : []));

test.each([
  ['without a type', blankPoll, true],
  ['without a question', letters, false],
  ['an answer of blanks', { ...letters, options: [{ id: 1, option: '  ' }] }, true],
  ['a test without a right answer', marked(), true],
  ['a test with one', marked(2), false],
  ['an open-ended poll that was a test', applyAnswerPreset(marked(1), PollAnswerPreset.OpenEnded), false],
])('whether a poll may not be saved: %s', (_, poll, expected) => expect(isPollSaveDisabled(poll)).toBe(expected));

// With two marks, turning multiselect off clears both instead of picking one; a single mark stays.
test('right answers are as many as may be chosen', () => {
  expect(marks(markOption(marked(1), marked().options[2]!.id, true))).toEqual([1, 2]);
  expect(marks(setMultiselect(marked(1, 2), false))).toEqual([]);
  const single = setMultiselect(marked(1), false);
  expect(marks(single)).toEqual([1]);
  expect(marks(markOption(single, single.options[3]!.id, true))).toEqual([3]);
  const last = settleMultiselect({ ...marked(0), options: marked(0).options.slice(0, 1) });
  expect([last.isMultiselect, marks(last)]).toEqual([false, []]);
});
