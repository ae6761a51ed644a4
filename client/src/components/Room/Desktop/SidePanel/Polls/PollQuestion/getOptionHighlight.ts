import type { PollOptionDto } from '#chat/boundary.ts';

/** What a question is shown for: to be answered, with the recorded answer, or once its poll no longer runs. */
export type PollQuestionViewMode = 'poll' | 'answer' | 'result';

export type OptionHighlight = 'correct' | 'incorrect';

/** Nothing is marked while somebody may still choose. */
export function getOptionHighlight(
  mode: PollQuestionViewMode,
  showAnswer: boolean,
  { valid }: Pick<PollOptionDto, 'valid'>,
  isSelected: boolean,
): OptionHighlight | undefined {
  if (!showAnswer || mode === 'poll') return undefined;
  if (valid) return 'correct';
  return mode === 'answer' && isSelected ? 'incorrect' : undefined;
}
