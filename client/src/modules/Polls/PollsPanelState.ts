import { action, observable, observableRef } from 'mobx';
import type { PollDto } from '#chat/boundary.ts';
import { logger } from '../Telemetry/logger.ts';
import {
  blankPoll,
  isSameId,
  type PollAnswer,
  type PollForm,
  type PollId,
  type PollOverallResults,
  PollsUIScreen,
} from './polls.ts';

/** The panel of the polls: its screen, and the poll on it. */
export class PollsPanelState {
  @observable accessor uiScreen: PollsUIScreen | null = null;
  /** The one on the screen that edits it, sets it up or shows its results. */
  @observableRef accessor selectedPoll: PollForm | null = null;
  /** Of the selected poll. */
  @observableRef accessor overallResults: PollOverallResults | null = null;
  /** What this participant has chosen or written last, sent or not. It outlives the panel. */
  @observableRef private accessor ownAnswer: { pollId: PollId; answer: PollAnswer } | null = null;
  /** The selected poll as it came onto the screen. */
  private unchangedPoll: PollForm | null = null;

  get isPollOpen() {
    return this.uiScreen !== null && this.uiScreen !== PollsUIScreen.PollsList;
  }

  /** Something was written in the editor: nobody else takes its place. */
  get isWriting() {
    const isEditorOpen = this.uiScreen === PollsUIScreen.PollEdit || this.uiScreen === PollsUIScreen.PollSettings;
    return isEditorOpen && this.selectedPoll !== this.unchangedPoll;
  }

  isSelected(id: PollId | undefined) {
    return isSameId(this.selectedPoll?.id, id);
  }

  isViewingPollResults(id: PollId) {
    return this.uiScreen === PollsUIScreen.PollResults && this.isSelected(id);
  }

  @action setUIScreen(screen: PollsUIScreen | null) {
    this.uiScreen = screen;
  }

  @action navigateBack() {
    const { PollEdit, PollResults, PollSettings, PollsList } = PollsUIScreen;
    if (this.uiScreen === PollSettings) this.uiScreen = PollEdit;
    else if (this.uiScreen === PollEdit || this.uiScreen === PollResults) this.uiScreen = PollsList;
  }

  editNewPoll() {
    this.open(blankPoll, PollsUIScreen.PollEdit);
  }

  @action open(poll: PollForm, screen: PollsUIScreen) {
    if (!this.isSelected(poll.id)) this.overallResults = null;
    this.selectedPoll = this.unchangedPoll = { ...poll };
    this.uiScreen = screen;
  }

  @action updateSelectedPoll(fields: Partial<PollForm>) {
    if (this.selectedPoll) this.selectedPoll = { ...this.selectedPoll, ...fields };
    else logger.error('Polls: No poll to update');
  }

  @action setOverallResults(results: PollOverallResults | null) {
    this.overallResults = results;
  }

  /** The service may count answers and keep back the options: the last counts then stay. */
  showResultsOf({ answeredParticipantsCount, participantsCount, options, isOpenEnded }: PollDto) {
    if (answeredParticipantsCount && !options.length && !isOpenEnded) return;
    this.setOverallResults({ answeredParticipantsCount, participantsCount, options });
  }

  getOwnAnswer(pollId: PollId | undefined): PollAnswer | null {
    return isSameId(this.ownAnswer?.pollId, pollId) ? this.ownAnswer!.answer : null;
  }
  @action setOwnAnswer(pollId: PollId, answer: PollAnswer) {
    this.ownAnswer = { pollId, answer };
  }

  @action reset() {
    this.uiScreen = null;
    this.selectedPoll = null;
    this.overallResults = null;
  }
}
