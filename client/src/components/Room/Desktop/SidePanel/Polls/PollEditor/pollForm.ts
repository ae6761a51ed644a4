import type { PollOptionDto } from '#chat/boundary.ts';
import { t } from '#locales/i18n.ts';
import { PollAnswerPreset, type PollForm } from '#modules/Polls/polls.ts';
import { randomUuid } from '#shared/identifiers.ts';

export const MAX_POLL_OPTIONS = 8;
/** Removing one and choosing several need more than this. */
export const MIN_POLL_OPTIONS = 1;
/** Also of an open-ended answer. */
export const MAX_POLL_QUESTION_LENGTH = 250;
export const MAX_POLL_OPTION_LENGTH = 250;

/** The types of answers, in the order in which they are offered, with what they begin with. */
export const pollPresetOptions: Readonly<Record<PollAnswerPreset, () => string[]>> = {
  [PollAnswerPreset.TrueFalse]: () => [t('polls.form.presets.trueFalse.true'), t('polls.form.presets.trueFalse.false')],
  [PollAnswerPreset.CustomOptions]: () => ['A', 'B', 'C', 'D'],
  [PollAnswerPreset.YesNoAbstain]: () => [
    t('polls.form.presets.yesNoAbstain.yes'),
    t('polls.form.presets.yesNoAbstain.no'),
    t('polls.form.presets.yesNoAbstain.abstain'),
  ],
  [PollAnswerPreset.OpenEnded]: () => [],
};

export const createPollOption = (option: string): PollOptionDto => ({ id: randomUuid(), option, valid: false });

/** What was written as answers goes. */
export function applyAnswerPreset(poll: PollForm, answerPreset: PollAnswerPreset): PollForm {
  const isOpenEnded = answerPreset === PollAnswerPreset.OpenEnded;
  const options = pollPresetOptions[answerPreset]().map(createPollOption);
  return { ...poll, answerPreset, options, ...(isOpenEnded && { isMultiselect: false, withAnswer: false }) };
}

/** Turned off, it leaves no more than one right answer. */
export function setMultiselect(poll: PollForm, isMultiselect: boolean): PollForm {
  const isOneMarkedAtMost = poll.options.filter(({ valid }) => valid).length <= 1;
  return isMultiselect || isOneMarkedAtMost ? { ...poll, isMultiselect } : { ...clearMarks(poll), isMultiselect };
}

export function markOption(poll: PollForm, id: PollOptionDto['id'], isMarked: boolean): PollForm {
  const options = poll.options.map((option) => {
    if (option.id === id) return { ...option, valid: isMarked };
    return poll.isMultiselect ? option : { ...option, valid: false };
  });
  return { ...poll, options };
}

/** Of a single answer nobody can choose several. */
export const settleMultiselect = (poll: PollForm): PollForm =>
  poll.isMultiselect && poll.options.length <= MIN_POLL_OPTIONS ? { ...clearMarks(poll), isMultiselect: false } : poll;

export function isPollSaveDisabled({ answerPreset, options, withAnswer }: PollForm): boolean {
  if (!answerPreset || options.some(({ option }) => !option.trim())) return true;
  const isAnswerMissing = withAnswer && !options.some(({ valid }) => valid);
  return answerPreset !== PollAnswerPreset.OpenEnded && Boolean(isAnswerMissing);
}

const clearMarks = (poll: PollForm): PollForm => ({
  ...poll,
  options: poll.options.map((option) => ({ ...option, valid: false })),
});
