// The polls of the chat's back end. A poll without a template is one itself; starting it makes a run, another poll.

export interface PollDto {
  id: number;
  channelId?: string | number;
  question: string;
  /** Empty for an open-ended poll. */
  options: PollOptionDto[];
  status: 'new' | 'queued' | 'in_progress' | 'done';
  templateId: number | null;
  /** Answers are free text. */
  isOpenEnded?: boolean;
  /** There are right answers. */
  withAnswer?: boolean;
  isMultiselect?: boolean;
  /** Whoever asks has answered. */
  isVoted?: boolean;
  votes?: PollOpenEndedAnswer[];
  createdAt: string;
  startedAt?: string | null;
  stoppedAt?: string | null;
  updatedAt?: string | null;
  answerPreset?: 'freeText' | 'letterOptions' | 'yesNoAbstain' | 'trueFalse' | null;
  correctAnswersVisibility?: 'immediate' | 'immediateForModerators';
  votesVisibility?: 'all' | 'moderators';
  autoStopDuration?: 'off' | 'fiveMinutes';
  participantsCount?: number;
  answeredParticipantsCount?: number;
  participantResults?: PollParticipantAnswerDto[];
  participantAnswers?: PollParticipantAnswerDto[];
}

export interface PollOptionDto {
  /** A text for an option that was added in an editor and is not saved yet. */
  id: number | string;
  option: string;
  valid?: boolean | null;
  votesCount?: number;
  /** Whoever asks has picked it. */
  isVoted?: boolean;
}

export interface PollUserDto {
  id: string | number;
  displayName: string;
  username?: string;
}

export interface PollOpenEndedAnswer {
  id: number | string;
  answer: string;
  user: PollUserDto;
}

export interface PollParticipantAnswerDto {
  isCorrect?: boolean | null;
  user: PollUserDto;
  optionIds?: number[];
  answer?: string | null;
}

export interface PollVotesUpdatePayload {
  channelId: string | number;
  pollId: number;
  options: { id: number; votesCount: number; valid?: boolean | null }[];
  timestamp: number;
  answeredParticipantsCount?: number;
  participantsCount?: number;
  participantAnswer?: PollParticipantAnswerDto;
}

export interface PollOpenEndedVotePayload extends PollOpenEndedAnswer {
  channelId: string | number;
  pollId: number;
}

/** What a new poll is made of. */
export interface PollFields extends Partial<
  Pick<
    PollDto,
    | 'isOpenEnded'
    | 'isMultiselect'
    | 'withAnswer'
    | 'answerPreset'
    | 'correctAnswersVisibility'
    | 'votesVisibility'
    | 'autoStopDuration'
  >
> {
  question: string;
  options: string[];
  /** Which of the options are right, one flag for each. */
  validOptions: boolean[];
}
