import { action, computed, observable, observableRef, runInAction } from 'mobx';
import type {
  PollDto,
  PollOpenEndedVotePayload,
  PollParticipantAnswerDto,
  PollsController,
  PollVotesUpdatePayload,
} from '#chat/boundary.ts';
import { lock } from '../Api/lock.ts';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { isRoomModeratorRole } from '#shared/roles.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { AppState } from '#shared/busEvents.ts';
import { sleep } from '#shared/timing.ts';
import { type LogContext, logger } from '../Telemetry/logger.ts';
import type { UserStore } from '../User/UserStore.ts';
import { arrangePolls } from './arrangePolls.ts';
import { PollsPanelState } from './PollsPanelState.ts';
import {
  countByVotes,
  countIn,
  hasNoAnswerPreset,
  hasUserAnswered,
  isOpenEndedVote,
  isSameId,
  isSavedPoll,
  participantAnswersOf,
  PollAnswerPreset,
  type PollForm,
  type PollId,
  PollStatus,
  PollsUIScreen,
  toParticipantResult,
  withAnswer,
  withAnswerPreset,
} from './polls.ts';

/** When the list is looked at again after a stop: the service needs a moment to take a deleted poll out of it. */
const RECHECK_DELAY_MS = 1000;

/**
 * The polls of the room: moderators write and run them, everybody answers. The chat keeps them and brings the way to
 * them. What fails answers false or null, and `lastErrorText` names the text that says so.
 */
export class PollsStore {
  /** One of the operations marked with `lock` runs. */
  @observable accessor isBusy = false;
  readonly panel = new PollsPanelState();
  /** The one that runs. */
  @observableRef accessor currentPoll: PollDto | null = null;
  /** For moderators. */
  @observableRef accessor polls: readonly PollDto[] = [];
  /** Key of the text of the last failure. */
  @observable accessor lastErrorText: string | null = null;
  /** Of the current poll, in the order in which they came. */
  @observableRef accessor participantAnswers: readonly PollParticipantAnswerDto[] = [];
  /** The way to the service. It comes with the chat of the room. */
  @observableRef private accessor pollsController: PollsController | null = null;

  /** When the service made the last count of the current poll. */
  private countedAt = 0;
  /** How often a poll has begun or ended, or the room has changed. */
  private turns = 0;
  private templatePolls: readonly PollDto[] = [];
  private isSendingAnswer = false;
  /** The room whose polls are here. */
  private chatRoomId: string | null = null;

  constructor(
    readonly room: RoomStore,
    readonly userStore: UserStore,
  ) {
    eventBus.register(this);
  }

  /** Each start of the chat brings a new one. The polls stay, unless the room is another. */
  setPollsController(controller: PollsController) {
    logger.info('Polls: Setting polls controller');
    if (this.chatRoomId && this.chatRoomId !== this.room.id) this.resetForNewRoom();
    this.chatRoomId = this.room.id;
    runInAction(() => (this.pollsController = controller));
    controller.setCallbacks({
      onStartPoll: (poll) => void this.handlePollStart(poll, true),
      onStopPoll: (poll) => void this.handlePollStop(poll),
      onPollResultsUpdate: (results) => this.handlePollResultsUpdate(results),
      onPollsSynced: (reason) => void this.handlePollsSynced(reason),
    });
  }

  /** The next ones come with the chat of the other room. Until then nobody may end or start those of the last one. */
  @action resetForNewRoom() {
    const context = { case: 'resetForNewRoom', previousRoomId: this.chatRoomId, roomId: this.room.id };
    logger.debug('Polls: Room changed, resetting polls state', context);
    this.pollsController = null;
    this.chatRoomId = null;
    this.turns += 1;
    this.setCurrentPoll(null);
    this.polls = [];
    this.templatePolls = [];
    // A breakout session may take a moderator along who is writing. What was never saved can be asked there too.
    if (!this.panel.isWriting || isSavedPoll(this.panel.selectedPoll!)) this.panel.reset();
  }

  @action resetErrors() {
    this.lastErrorText = null;
  }

  @computed get chatUserInfo() {
    return this.pollsController?.getChatUserInfo() ?? null;
  }

  /** Where the polls are kept; none while the chat starts. */
  @computed get channelId() {
    return this.pollsController?.channelId;
  }

  @computed get canNavigateBack() {
    return this.panel.isPollOpen && this.isModerator;
  }

  @computed get participantsResults() {
    const selected = this.panel.selectedPoll;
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

  /** The first screen of somebody who has none yet. */
  setInitialUIScreen(isModerator: boolean) {
    if (!this.room.myPeer || this.panel.uiScreen) return;
    if (isModerator) this.panel.setUIScreen(PollsUIScreen.PollsList);
    else this.showActivePollScreen();
  }

  showActivePollScreen() {
    if (this.currentPoll) this.setActivePoll(this.currentPoll);
  }

  editPoll(id: PollId) {
    const poll = this.isCurrentPoll(id) ? this.currentPoll : this.findPoll(id);
    if (poll) this.panel.open(withAnswerPreset(poll), PollsUIScreen.PollEdit);
    else logger.warn(`Polls: Poll with id ${id} not found`, { case: 'selectPoll' });
  }

  openPollResultsById(id: PollId) {
    const poll = this.findPoll(id);
    if (poll) this.openPollResults(poll);
    else logger.error(`Polls: Poll with id ${id} not found`, { case: 'openPollResultsById' });
  }

  @action openPollResults(poll: PollDto) {
    logger.info('Polls: Open poll results', { pollId: poll.id });
    this.panel.open(withAnswerPreset(poll), PollsUIScreen.PollResults);
    if (this.isCurrentPoll(poll.id)) this.panel.showResultsOf(this.currentPoll!);
    else if (hasNoAnswerPreset(poll)) this.panel.setOverallResults(countByVotes(poll));
    else this.panel.showResultsOf(poll);
  }

  /** Everybody sees the poll that runs, but for a moderator who is writing another one. */
  @action setActivePoll(poll: PollDto) {
    this.setCurrentPoll(poll);
    if (this.panel.isWriting) return;
    this.panel.open(withAnswerPreset(poll), PollsUIScreen.PollResults);
    this.panel.showResultsOf(poll);
  }

  @action addParticipantAnswer(answer: PollParticipantAnswerDto) {
    if (this.currentPoll && this.chatUserInfo) this.participantAnswers = withAnswer(this.participantAnswers, answer);
    else logger.error('Polls: No poll to add participant answer');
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
    if (this.panel.isSelected(vote.pollId)) this.panel.setOverallResults(results);
    if (!isForCurrent) return;
    this.countedAt = timestamp;
    this.currentPoll = countIn(this.currentPoll!, results);
    if (this.panel.isSelected(vote.pollId)) this.panel.updateSelectedPoll({ options: this.currentPoll.options });
    if (participantAnswer) this.addParticipantAnswer(participantAnswer);
  }

  @lock()
  async getPolls(): Promise<readonly PollDto[] | null> {
    const polls = await this.loadPolls();
    // While the chat starts they are still to come.
    const isFailure = !polls && (this.channelId !== undefined || this.room.chat.hasError);
    if (isFailure) this.fail('failedToLoad', 'Failed to load polls', { case: 'getPolls' });
    return polls;
  }

  /** Says nothing when it fails: after another failure one message is enough. A colleague may have deleted a poll. */
  private async loadPolls(): Promise<readonly PollDto[] | null> {
    const { countedAt, turns } = this;
    const records = await this.pollsController?.getPolls();
    if (!records) return null;
    // A poll has begun or ended meanwhile: the list may be older.
    if (this.turns !== turns) return this.loadPolls();
    const { current, polls, templates } = arrangePolls(records);
    runInAction(() => {
      this.setCurrentPoll(current && this.withNewerCounts(current, countedAt));
      this.polls = polls;
      this.templatePolls = templates;
    });
    return polls;
  }

  /** Answers whether it is stored. */
  @lock()
  async savePoll(form: PollForm): Promise<boolean> {
    logger.info('Polls: Saving poll', { case: 'savePoll' });
    const isOpenEnded = form.answerPreset === PollAnswerPreset.OpenEnded;
    const poll = { ...form, isOpenEnded, ...(isOpenEnded && { options: [], isMultiselect: false }) };
    return isSavedPoll(poll) ? this.updatePoll(poll) : this.createPoll(poll);
  }

  /** The poll goes with its template and all its runs. */
  @lock()
  async deletePoll(id: PollId): Promise<boolean> {
    logger.info('Polls: Deleting poll', { case: 'deletePoll', pollId: id });
    const poll = this.findPoll(id);
    const template = poll && this.findTemplate(poll);
    if (!poll || !template) {
      const context = { case: 'deletePoll', pollId: id, pollTemplateId: poll?.templateId };
      logger.warn(`Polls: Poll with id ${id} not found`, context);
      return false;
    }
    if (this.isCurrentPoll(id) && poll.status === PollStatus.InProgress) await this.stopPoll();
    if (!(await this.pollsController?.deletePoll(template.id))) {
      this.fail('failedToDelete', 'Failed to delete poll', { case: 'deletePoll', pollId: id });
      await this.loadPolls();
      return false;
    }
    await this.getPolls();
    return true;
  }

  @lock()
  async startPoll(id: PollId): Promise<boolean> {
    const context = { case: 'startPoll', pollId: id };
    logger.info('Polls: Starting poll', context);
    this.setCurrentPoll(null);
    if (!(await this.pollsController?.startPoll(id))) {
      this.fail('failedToStart', 'Failed to start poll', context);
      await this.loadPolls();
      return false;
    }
    // Everybody hears of it, and sees it, before this answer as a rule: the person may be back at the list by now.
    const wasShown = this.currentPoll !== null;
    const isLoaded = await this.getPolls();
    const isOpen = this.currentPoll && this.panel.isViewingPollResults(this.currentPoll.id);
    if (isLoaded && (!wasShown || isOpen)) this.showActivePollScreen();
    return true;
  }

  /** The poll stays current until everybody hears that it has ended. */
  @lock()
  async stopPoll(): Promise<void> {
    const context = { case: 'stopPoll', pollId: this.currentPoll?.id };
    logger.info('Polls: Stopping poll', context);
    if (!this.currentPoll) {
      logger.error('Polls: No poll to stop');
      return;
    }
    if (await this.pollsController?.stopPoll(this.currentPoll.id)) return;
    this.fail('failedToStop', 'Failed to stop poll', context);
  }

  @lock()
  async sendAnswer(optionIds: PollId[]): Promise<boolean | null> {
    logger.info('Polls: Sending answer', { pollId: this.currentPoll?.id });
    if (!this.chatUserInfo || !this.currentPoll) return false;
    // Only a saved poll runs, and its options have numbers.
    const answer = { optionIds: optionIds.map(Number) };
    return this.submitAnswer(answer, 'sendAnswer', (controller) => controller.sendAnswer(optionIds));
  }

  @lock()
  async sendFreeAnswer(text: string): Promise<boolean | null> {
    const answer = { answer: text, optionIds: [] };
    return this.submitAnswer(answer, 'sendFreeAnswer', (controller) => controller.sendFreeAnswer(text));
  }

  /** Someone who leads the room from now on counts among those who are asked. */
  @lock()
  async refreshPollDataOnModeratorRole(): Promise<void> {
    const { turns } = this;
    const selectedId = this.panel.selectedPoll?.id;
    const poll = this.currentPoll
      ? await this.pollsController?.getCurrentPoll()
      : selectedId !== undefined && (await this.pollsController?.getPoll(selectedId));
    if (poll && poll.status === PollStatus.InProgress && this.turns === turns) await this.joinPoll(poll.id);
  }

  async handlePollStart(poll: PollDto, join = false) {
    logger.info('Polls: Poll started', { pollId: poll.id, shouldJoin: join });
    this.turns += 1;
    if (this.isCurrentPoll(poll.id)) return;
    this.setActivePoll(poll);
    if (join) await this.joinPoll(poll.id);
  }

  async handlePollStop(stopped: PollDto) {
    const { id, templateId } = stopped;
    this.turns += 1;
    logger.info('Polls: Poll stopped', { case: 'handlePollStop', pollId: id });
    runInAction(() => {
      if (this.isCurrentPoll(id)) this.setCurrentPoll(null);
      if (this.panel.isViewingPollResults(id)) this.panel.setOverallResults(null);
    });
    if (!this.isModerator || !(await this.getPolls())) return;
    if (this.panel.isViewingPollResults(id)) this.openPollResultsById(id);

    await sleep(RECHECK_DELAY_MS);
    const polls = await this.getPolls();
    const isListed = polls?.some((poll) => poll.id === id || poll.id === templateId || isRunOf(poll, templateId));
    // It was deleted while it ran: there are no results to look at. Who writes another poll meanwhile goes on with it.
    if (polls && !isListed && this.panel.isViewingPollResults(id)) this.panel.setUIScreen(PollsUIScreen.PollsList);
  }

  /** The chat was cut off for a while or has begun anew: polls may have begun and ended. */
  @lock()
  async handlePollsSynced(reason: string): Promise<void> {
    if (!this.pollsController || !this.isReturnOfChat(reason)) return;
    const previousId = this.currentPoll?.id ?? null;
    const context = { case: 'handlePollsSynced', reason, previousCurrentPollId: previousId };
    logger.info('Polls: Polls synced from chat', context);

    const { countedAt, participantAnswers: known, turns } = this;
    const poll = await this.pollsController.getCurrentPoll();
    if (poll === undefined) return;
    if (this.turns !== turns) return this.handlePollsSynced(reason);
    if (poll?.status === PollStatus.InProgress) {
      // The record may be older than the answers that came while it was under way.
      const newer = this.participantAnswers.filter((answer) => !known.includes(answer));
      this.renewCurrentPoll(this.withNewerCounts(poll, countedAt), newer);
      await this.joinPoll(poll.id);
      return;
    }
    this.setCurrentPoll(null);
    if (!this.isModerator || !(await this.getPolls()) || previousId === null) return;
    const previous = await this.pollsController.getPoll(previousId);
    if (previous && this.panel.isViewingPollResults(previousId)) this.openPollResults(previous);
  }

  @subscribe(RoomEvent.UpdateTemporaryRoleForParticipant)
  handleUpdateTemporaryRoleForParticipant({ payload }: BusEvent<typeof RoomEvent.UpdateTemporaryRoleForParticipant>) {
    if (payload.participantId !== this.room.rootStore.participantStore.id) return;
    const isModerator = isRoomModeratorRole(payload.role);
    if (!isModerator || !this.panel.isWriting) this.panel.setUIScreen(null);
    if (isModerator) {
      this.refreshPollDataOnModeratorRole().catch((error: unknown) => {
        const context = { case: 'refreshPollDataOnModeratorRole', error };
        logger.error('Polls: Failed to refresh poll data after moderator role granted', context);
      });
    }
    this.setInitialUIScreen(isModerator);
  }

  /** Whoever comes while a poll runs sees it at once. */
  @subscribe(AppState.ChatInitialized)
  async onChatInitialized() {
    logger.info('Polls: Chat initialized');
    const { turns } = this;
    const poll = await this.pollsController?.getCurrentPoll();
    // What was heard meanwhile is newer: the poll may have ended.
    if (!poll || this.turns !== turns) return;
    const { answeredParticipantsCount, participantsCount } = poll;
    const settings = [poll.votesVisibility, poll.correctAnswersVisibility, poll.autoStopDuration].join(' ');
    logger.info(`Polls: Current poll: ${answeredParticipantsCount}/${participantsCount}, ${settings}`, {
      case: 'onChatInitialized',
    });
    await this.handlePollStart(poll);
  }

  private findTemplate({ id, templateId }: Pick<PollDto, 'id'> & Partial<PollDto>) {
    return this.templatePolls.find((template) => isSameId(template.id, templateId ?? id));
  }

  /** Answers that came to another poll go with it. */
  @action private setCurrentPoll(poll: PollDto | null) {
    if (!this.isCurrentPoll(poll?.id)) {
      this.participantAnswers = [];
      this.countedAt = 0;
    }
    this.currentPoll = poll;
    if (poll) for (const answer of participantAnswersOf(poll)) this.addParticipantAnswer(answer);
  }

  /** Counts that came while the record was under way are newer than it. */
  private withNewerCounts(poll: PollDto, countedAt: number): PollDto {
    if (!this.isCurrentPoll(poll.id) || this.countedAt === countedAt) return poll;
    const { answeredParticipantsCount, participantsCount, options } = this.currentPoll!;
    return countIn(poll, { answeredParticipantsCount, participantsCount, options });
  }

  /** Whoever knows of the poll already may look at something else. */
  @action private renewCurrentPoll(poll: PollDto, newerAnswers: readonly PollParticipantAnswerDto[]) {
    this.participantAnswers = [];
    if (this.isCurrentPoll(poll.id) && !this.panel.isViewingPollResults(poll.id)) this.setCurrentPoll(poll);
    else this.setActivePoll(poll);
    for (const answer of newerAnswers) this.addParticipantAnswer(answer);
  }

  /**
   * The service may bring the channel back with the connection, or only when it is asked for it. A chat that begins anew,
   * as with another role, joins it again by hand; the first join is told by `AppState.ChatInitialized`.
   */
  private isReturnOfChat(reason: string) {
    const isNewStart = reason === 'manual' && this.room.chat.isChatReady;
    return isNewStart || reason === 'socket_connected' || reason === 'socket_resubscribed';
  }

  private get isModerator() {
    return Boolean(this.room.myPeer?.isModerator);
  }

  @lock()
  private async createPoll(poll: PollForm): Promise<boolean> {
    const created = await this.pollsController?.createPoll({
      ...poll,
      options: poll.options.map(({ option }) => option),
      validOptions: poll.options.map(({ valid }) => Boolean(valid)),
    });
    return Boolean(created) || this.fail('failedToCreate', 'Failed to create poll', { case: 'createPoll' });
  }

  @lock()
  private async updatePoll(poll: PollForm & Pick<PollDto, 'id'>): Promise<boolean> {
    const { options, ...withoutOptions } = poll;
    const record = poll.isOpenEnded ? withoutOptions : { ...withoutOptions, options };
    if (await this.pollsController?.updatePoll(record as PollDto)) return true;
    // What somebody went on writing while a colleague deleted it is a poll of its own.
    const isDeleted = (await this.loadPolls()) && !this.findTemplate(poll);
    if (isDeleted) return this.createPoll({ ...poll, id: undefined, templateId: undefined, status: undefined });
    return this.fail('failedToUpdate', 'Failed to update poll', { case: 'updatePoll', pollId: poll.id });
  }

  /** One answer at a time: null for a repeated one, and when the service does not take it. */
  private async submitAnswer(
    answer: Pick<PollParticipantAnswerDto, 'answer' | 'optionIds'>,
    name: string,
    send: (controller: PollsController) => Promise<boolean>,
  ): Promise<true | null> {
    if (this.isSendingAnswer) {
      const context = { case: name, pollId: this.currentPoll?.id };
      logger.warn('Polls: An answer is already on its way, ignoring the repeated submit', context);
      return null;
    }
    const pollId = this.currentPoll?.id;
    this.isSendingAnswer = true;
    try {
      const isSent = this.pollsController && (await send(this.pollsController));
      if (!isSent) return await this.adoptStoredAnswer(name);
    } finally {
      this.isSendingAnswer = false;
    }
    const user = this.chatUserInfo;
    // The poll may have ended meanwhile.
    if (user && this.isCurrentPoll(pollId)) this.addParticipantAnswer({ ...answer, isCorrect: null, user });
    return true;
  }

  /** The service refuses a second answer of the same person: then the first one, perhaps of another tab, is shown. */
  private async adoptStoredAnswer(name: string): Promise<true | null> {
    const poll = this.currentPoll && (await this.pollsController?.getCurrentPoll());
    if (poll && this.isCurrentPoll(poll.id) && hasUserAnswered(poll, this.chatUserInfo?.id)) {
      logger.info('Polls: The vote was refused, but the server already holds an answer', {
        case: 'findPollWithStoredAnswer',
        pollId: poll.id,
      });
      this.setActivePoll(poll);
      return true;
    }
    this.fail('failedToSendAnswer', 'Failed to send answer', { case: name });
    return null;
  }

  /** Counts this participant among those who are asked. */
  private async joinPoll(id: PollId) {
    if (!this.room.roomCall?.isJoinedCall || !this.pollsController) return;
    // Nobody misses one that has ended meanwhile.
    if ((await this.pollsController.joinPoll(id)) || !this.isCurrentPoll(id)) return;
    this.fail('failedToJoinPoll', `Failed to join poll ${id}`, { case: 'joinPoll' });
  }

  @action private fail(error: string, message: string, context: LogContext): false {
    logger.error(`Polls: ${message}`, context);
    this.lastErrorText = `polls.errors.${error}`;
    return false;
  }
}

const isRunOf = ({ templateId }: PollDto, id: PollId | null) => isSameId(templateId, id);
