import { action, computed, observable, observableRef } from 'mobx';
import type {
  PollDto,
  PollOpenEndedVotePayload,
  PollParticipantAnswerDto,
  PollsController,
  PollVotesUpdatePayload,
} from '#chat/boundary.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { logger } from '../Telemetry/logger.ts';
import {
  blankPoll,
  hasNoAnswerPreset,
  isEmptyParticipantAnswer,
  isJudged,
  isOpenEndedVote,
  isSameId,
  isSavedPoll,
  participantAnswersOf,
  type PollForm,
  type PollId,
  type PollOverallResults,
  PollsUIScreen,
  toParticipantResult,
  withAnswerPreset,
} from './polls.ts';

/** What the panel of the polls shows: a screen, the poll on it, and what people have answered. */
export abstract class PollsPanelState {
  @observable accessor uiScreen: PollsUIScreen | null = null;
  /** The one that runs. */
  @observableRef accessor currentPoll: PollDto | null = null;
  /** For moderators. */
  @observableRef accessor polls: readonly PollDto[] = [];
  /** Key of the text of the last failure. */
  @observable accessor lastErrorText: string | null = null;
  /** The one on the screen that edits it, sets it up or shows its results. */
  @observableRef accessor selectedPoll: PollForm | null = null;
  /** Of the selected poll. */
  @observableRef accessor overallResults: PollOverallResults | null = null;
  /** Of the current poll, in the order in which they came. */
  @observableRef accessor participantAnswers: readonly PollParticipantAnswerDto[] = [];
  /** The way to the service. It comes with the chat of the room. */
  @observableRef protected accessor pollsController: PollsController | null = null;

  /** When the service made the last count of the current poll. */
  private countedAt = 0;

  abstract readonly room: RoomStore;

  @computed get chatUserInfo() {
    return this.pollsController?.getChatUserInfo() ?? null;
  }

  /** Where the polls are kept; none while the chat starts. */
  @computed get channelId() {
    return this.pollsController?.channelId;
  }

  @computed get canNavigateBack() {
    const isInside = this.uiScreen !== null && this.uiScreen !== PollsUIScreen.PollsList;
    return isInside && this.isModerator;
  }

  @computed get participantsResults() {
    const selected = this.selectedPoll;
    if (!selected || !isSavedPoll(selected)) return [];
    const isCurrent = this.isCurrentPoll(selected.id);
    const poll = isCurrent ? this.currentPoll! : selected;
    const answers = isCurrent ? this.participantAnswers : participantAnswersOf(selected);
    return answers.map((answer, index) => toParticipantResult(poll, answer, index));
  }

  @computed get selectedPollUserAnswer() {
    const userId = this.chatUserInfo?.id;
    return this.participantsResults.find((row) => isSameId(row.userId, userId)) ?? null;
  }

  findPoll(id: PollId) {
    return this.polls.find((poll) => isSameId(poll.id, id));
  }

  isCurrentPoll(id: PollId | undefined) {
    return isSameId(this.currentPoll?.id, id);
  }

  isViewingPollResults(id: PollId) {
    return this.uiScreen === PollsUIScreen.PollResults && isSameId(this.selectedPoll?.id, id);
  }

  @action setUIScreen(screen: PollsUIScreen | null) {
    this.uiScreen = screen;
  }

  /** The first screen of somebody who has none yet. */
  setInitialUIScreen(isModerator: boolean) {
    if (!this.room.myPeer || this.uiScreen) return;
    if (isModerator) this.setUIScreen(PollsUIScreen.PollsList);
    else this.showActivePollScreen();
  }

  showActivePollScreen() {
    if (this.currentPoll) this.setActivePoll(this.currentPoll);
  }

  @action navigateBack() {
    const { PollEdit, PollResults, PollSettings, PollsList } = PollsUIScreen;
    if (this.uiScreen === PollSettings) this.uiScreen = PollEdit;
    else if (this.uiScreen === PollEdit || this.uiScreen === PollResults) this.uiScreen = PollsList;
  }

  @action editNewPoll() {
    this.select(blankPoll);
    this.uiScreen = PollsUIScreen.PollEdit;
  }

  editPoll(id: PollId) {
    if (this.selectPoll(id)) this.setUIScreen(PollsUIScreen.PollEdit);
  }

  @action selectPoll(id: PollId): boolean {
    const poll = this.isCurrentPoll(id) ? this.currentPoll : this.findPoll(id);
    if (!poll) {
      logger.warn(`Polls: Poll with id ${id} not found`, { case: 'selectPoll' });
      return false;
    }
    this.select(withAnswerPreset(poll));
    return true;
  }

  @action updateSelectedPoll(fields: Partial<PollForm>) {
    if (this.selectedPoll) this.selectedPoll = { ...this.selectedPoll, ...fields };
    else logger.error('Polls: No poll to update');
  }

  openPollResultsById(id: PollId) {
    const poll = this.findPoll(id);
    if (poll) this.openPollResults(poll);
    else logger.error(`Polls: Poll with id ${id} not found`, { case: 'openPollResultsById' });
  }

  @action openPollResults(poll: PollDto) {
    logger.info('Polls: Open poll results', { pollId: poll.id });
    this.select(withAnswerPreset(poll));
    if (this.isCurrentPoll(poll.id)) this.showResultsOf(this.currentPoll!);
    else if (hasNoAnswerPreset(poll)) this.overallResults = countByVotes(poll);
    else this.showResultsOf(poll);
    this.uiScreen = PollsUIScreen.PollResults;
  }

  /** Everybody sees the poll that runs. */
  @action setActivePoll(poll: PollDto, clearAnswers = false) {
    if (clearAnswers) this.participantAnswers = [];
    this.setCurrentPoll(poll);
    this.select(withAnswerPreset(poll));
    this.showResultsOf(poll);
    this.uiScreen = PollsUIScreen.PollResults;
  }

  /**
   * The first answer of a participant stays, until it comes with its judgement. An entry without one only says that the
   * participant was asked.
   */
  @action addParticipantAnswer(answer: PollParticipantAnswerDto) {
    if (!this.currentPoll || !this.chatUserInfo) {
      logger.error('Polls: No poll to add participant answer');
      return;
    }
    const known = this.participantAnswers.find(({ user }) => isSameId(user.id, answer.user.id));
    if (!known) this.participantAnswers = [...this.participantAnswers, answer];
    else if (isEmptyParticipantAnswer(known) || (!isJudged(known) && isJudged(answer))) {
      this.participantAnswers = this.participantAnswers.map((one) => (one === known ? { ...one, ...answer } : one));
    }
  }

  @action handlePollResultsUpdate({ vote }: { vote: PollVotesUpdatePayload | PollOpenEndedVotePayload }) {
    logger.debug('Polls: Poll results update', { pollId: vote.pollId });
    const isForCurrent = this.isCurrentPoll(vote.pollId);
    if (isOpenEndedVote(vote)) {
      const { user, answer } = vote;
      if (isForCurrent) this.addParticipantAnswer({ isCorrect: null, user, answer, optionIds: [] });
      return;
    }
    const { answeredParticipantsCount, participantsCount, options, participantAnswer, timestamp } = vote;
    if (answeredParticipantsCount && !options.length) return;
    if (isForCurrent && timestamp < this.countedAt) {
      // Newer counts are shown already, but only this one brings the answer.
      if (participantAnswer) this.addParticipantAnswer(participantAnswer);
      return;
    }

    const results = { answeredParticipantsCount, participantsCount, options };
    // A moderator may look at another poll meanwhile.
    if (isSameId(this.selectedPoll?.id, vote.pollId)) this.overallResults = results;
    if (!isForCurrent) return;
    this.countedAt = timestamp;
    this.currentPoll = countIn(this.currentPoll!, results);
    if (this.isCurrentPoll(this.selectedPoll?.id)) this.updateSelectedPoll({ options: this.currentPoll.options });
    if (participantAnswer) this.addParticipantAnswer(participantAnswer);
  }

  /** Answers that came to another poll go with it. */
  @action protected setCurrentPoll(poll: PollDto | null) {
    if (!this.isCurrentPoll(poll?.id)) {
      this.participantAnswers = [];
      this.countedAt = 0;
    }
    this.currentPoll = poll;
    if (poll) for (const answer of participantAnswersOf(poll)) this.addParticipantAnswer(answer);
  }

  protected get isModerator() {
    return Boolean(this.room.myPeer?.isModerator);
  }

  private select(poll: PollForm) {
    if (!isSameId(this.selectedPoll?.id, poll.id)) this.overallResults = null;
    this.selectedPoll = { ...poll };
  }

  /** The service may count answers and keep back the options: the last counts then stay. */
  private showResultsOf({ answeredParticipantsCount, participantsCount, options, isOpenEnded }: PollDto) {
    if (answeredParticipantsCount && !options.length && !isOpenEnded) return;
    this.overallResults = { answeredParticipantsCount, participantsCount, options };
  }
}

/** The service counts no participants for a poll that was not made with this client's form. */
function countByVotes({ options }: PollDto): PollOverallResults {
  const total = options.reduce((sum, { votesCount = 0 }) => sum + votesCount, 0);
  return { answeredParticipantsCount: total, participantsCount: total, options };
}

/** Which options are right may come only with the votes, and not with those for everybody. */
function countIn(poll: PollDto, { options, ...counts }: PollOverallResults): PollDto {
  const counted = poll.options.map((option) => {
    const count = options.find(({ id }) => isSameId(id, option.id));
    return count ? { ...option, votesCount: count.votesCount, valid: option.valid ?? count.valid } : option;
  });
  return { ...poll, ...counts, options: counted };
}
