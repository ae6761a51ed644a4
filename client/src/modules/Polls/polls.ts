import type {
  PollDto,
  PollOpenEndedVotePayload,
  PollOptionDto,
  PollParticipantAnswerDto,
  PollVotesUpdatePayload,
} from '#chat/boundary.ts';

/** What the panel of the polls shows. */
export const PollsUIScreen = {
  PollsList: 'polls_list',
  PollEdit: 'poll_edit',
  PollResults: 'poll_results',
  PollSettings: 'poll_settings',
} as const;
export type PollsUIScreen = (typeof PollsUIScreen)[keyof typeof PollsUIScreen];

export const PollStatus = {
  InProgress: 'in_progress',
  Done: 'done',
  Queued: 'queued',
  New: 'new',
} as const satisfies Record<string, PollDto['status']>;

export const PollAnswerPreset = {
  OpenEnded: 'freeText',
  CustomOptions: 'letterOptions',
  YesNoAbstain: 'yesNoAbstain',
  TrueFalse: 'trueFalse',
} as const satisfies Record<string, NonNullable<PollDto['answerPreset']>>;
export type PollAnswerPreset = (typeof PollAnswerPreset)[keyof typeof PollAnswerPreset];

export type PollId = string | number;

/** Chosen options or a text. */
export type PollAnswer = PollId[] | string;

/** A poll as it is written: one that was never saved has no id. */
export type PollForm = Partial<PollDto> & Pick<PollDto, 'question' | 'options'>;

export interface PollOverallResults {
  answeredParticipantsCount?: number;
  participantsCount?: number;
  options: readonly Pick<PollOptionDto, 'id' | 'votesCount' | 'valid'>[];
}

/** A row of the results: what one participant answered. */
export interface PollParticipantResult {
  id: string;
  userId: PollId;
  name: string;
  optionIds: PollId[] | null;
  /** Nothing when nobody judges the answer. */
  correct?: boolean | null;
  /** Numbers of the chosen options, counted from 1, or the text of an open-ended answer. */
  answers: string[];
  /** For each chosen option of a judged answer. */
  results: ('correct' | 'incorrect')[];
}

export const blankPoll: PollForm = {
  question: '',
  answerPreset: null,
  isMultiselect: false,
  withAnswer: false,
  isOpenEnded: false,
  options: [],
  correctAnswersVisibility: 'immediateForModerators',
  votesVisibility: 'moderators',
  autoStopDuration: 'off',
};

/** The same id may come as a number and as a text. */
export const isSameId = (one: PollId | null | undefined, other: PollId | null | undefined) =>
  one !== null && one !== undefined && String(one) === String(other);

export const isSavedPoll = (poll: PollForm): poll is PollForm & Pick<PollDto, 'id'> => poll.id !== undefined;

/** Polls that were not made with this client's form have none. */
export const hasNoAnswerPreset = ({ answerPreset }: PollForm) => !answerPreset;

export function withAnswerPreset<Poll extends PollForm>(poll: Poll): Poll {
  const preset = poll.isOpenEnded ? PollAnswerPreset.OpenEnded : PollAnswerPreset.CustomOptions;
  return { ...poll, answerPreset: poll.answerPreset ?? preset };
}

export const isOpenEndedVote = (
  vote: PollVotesUpdatePayload | PollOpenEndedVotePayload,
): vote is PollOpenEndedVotePayload => 'answer' in vote;

export const isEmptyParticipantAnswer = ({ answer, optionIds }: PollParticipantAnswerDto) =>
  !answer && !optionIds?.length;

export const isJudged = ({ isCorrect }: PollParticipantAnswerDto) => isCorrect !== null && isCorrect !== undefined;

export const participantAnswersOf = ({ participantResults, participantAnswers }: PollForm) =>
  participantResults ?? participantAnswers ?? [];

/** Nobody has answered who was only asked. */
export const hasAnswers = (row: PollParticipantResult | null) => Boolean(row?.answers.length || row?.optionIds?.length);

/** What the service already knows of somebody's answer. */
export function hasUserAnswered(poll: PollForm, userId?: PollId): boolean {
  if (poll.isVoted || poll.options.some(({ isVoted }) => isVoted)) return true;
  return participantAnswersOf(poll).some(
    (answer) => isSameId(answer.user.id, userId) && !isEmptyParticipantAnswer(answer),
  );
}

/** Everybody reads the open answers of such a poll, so nobody's name stands above them. */
const isAnonymous = ({ isOpenEnded, votesVisibility }: PollForm) => isOpenEnded && votesVisibility === 'all';

export function toParticipantResult(
  poll: PollForm,
  participantAnswer: PollParticipantAnswerDto,
  index: number,
): PollParticipantResult {
  const { user, answer, optionIds, isCorrect } = participantAnswer;
  const chosen = (optionIds ?? []).flatMap((id) => {
    const position = poll.options.findIndex((option) => isSameId(option.id, id));
    if (position < 0) return [];
    // Until the option itself is known to be right or wrong, the whole answer tells.
    return [{ number: String(position + 1), isRight: poll.options[position]!.valid ?? isCorrect }];
  });
  return {
    id: String(index),
    userId: user.id,
    name: isAnonymous(poll) ? '' : (user.displayName ?? ''),
    optionIds: optionIds ? [...optionIds] : null,
    correct: isCorrect,
    answers: answer ? [answer] : chosen.map(({ number }) => number),
    results:
      !answer && isJudged(participantAnswer) ? chosen.map(({ isRight }) => (isRight ? 'correct' : 'incorrect')) : [],
  };
}

/** The service counts no participants for a poll that was not made with this client's form. */
export function countByVotes({ options }: PollDto): PollOverallResults {
  const total = options.reduce((sum, { votesCount = 0 }) => sum + votesCount, 0);
  return { answeredParticipantsCount: total, participantsCount: total, options };
}

/** Which options are right may come only with the votes, and not with those for everybody. */
export function countIn(poll: PollDto, { options, ...counts }: PollOverallResults): PollDto {
  const counted = poll.options.map((option) => {
    const count = options.find(({ id }) => isSameId(id, option.id));
    return count ? { ...option, votesCount: count.votesCount, valid: option.valid ?? count.valid } : option;
  });
  return { ...poll, ...counts, options: counted };
}

/**
 * The first answer of a participant stays, until it comes with its judgement. An entry without one only says that the
 * participant was asked.
 */
export function withAnswer(
  answers: readonly PollParticipantAnswerDto[],
  answer: PollParticipantAnswerDto,
): readonly PollParticipantAnswerDto[] {
  const known = answers.find(({ user }) => isSameId(user.id, answer.user.id));
  if (!known) return [...answers, answer];
  if (!isEmptyParticipantAnswer(known) && (isJudged(known) || !isJudged(answer))) return answers;
  return answers.map((one) => (one === known ? { ...one, ...answer } : one));
}
