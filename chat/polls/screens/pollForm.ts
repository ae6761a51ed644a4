import type { ChatTextValues } from '../../texts/formatChatText.ts';
import type { ChatTextKey } from '../../texts/en.ts';
import type { PollFields } from '../pollRecords.ts';

export interface PollFormValues {
  /** There are right answers: the poll is a test. */
  withAnswer: boolean;
  /** Answers are free text. */
  isOpenEnded: boolean;
  question: string;
  options: string[];
  /** Which of the options are right. */
  validOptions: boolean[];
}

export const MAX_QUESTION_LENGTH = 250;
export const MAX_OPTION_LENGTH = 250;
export const MIN_OPTIONS = 2;
export const MAX_OPTIONS = 8;

export const newPollForm: PollFormValues = {
  withAnswer: false,
  isOpenEnded: false,
  question: '',
  options: ['', '', ''],
  validOptions: [],
};

/** The first thing that is wrong, as a text and its values. */
export function validatePollForm(form: PollFormValues): [ChatTextKey, ChatTextValues?] | undefined {
  const { withAnswer, isOpenEnded, question, options, validOptions } = form;
  const { length } = question.trim();
  if (!length) return ['questionNotBeEmpty'];
  if (length > MAX_QUESTION_LENGTH) return ['questionValidateNotLongerLetters', { length: MAX_QUESTION_LENGTH }];
  if (isOpenEnded) return undefined;

  if (options.filter(Boolean).length < MIN_OPTIONS) return ['questionValidateWriteLeastTwoAnswerOptions'];
  if (!withAnswer) return undefined;
  if (!validOptions.includes(true)) return ['questionValidateLeastOneCorrectAnswer'];
  const isEmptyMarked = options.some((option, index) => validOptions[index] && !option);
  return isEmptyMarked ? ['questionValidateCorrectAnswerNotEmpty'] : undefined;
}

export function removeOption(form: PollFormValues, removed: number): PollFormValues {
  const isKept = (_: unknown, index: number) => index !== removed;
  return { ...form, options: form.options.filter(isKept), validOptions: flagsOf(form).filter(isKept) };
}

/** What the back end gets: empty options stay behind, and every other one keeps its own flag. */
export function toPollFields(form: PollFormValues, isMultiselect: boolean): PollFields {
  const isFilledIn = (_: unknown, index: number) => form.options[index] !== '';
  return {
    ...form,
    isMultiselect,
    options: form.options.filter(isFilledIn),
    validOptions: flagsOf(form).filter(isFilledIn),
  };
}

/** One for every option. */
const flagsOf = ({ options, validOptions }: PollFormValues) => options.map((_, index) => validOptions[index] ?? false);
