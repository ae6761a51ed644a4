import { action, computed, observable, observableShallow } from 'mobx';
import type { PollDto, PollOpenEndedAnswer, PollOptionDto } from '../polls/pollRecords.ts';

/** One poll of a channel. */
export class Poll {
  readonly id: string;
  @observable accessor question = '';
  @observable accessor isOpenEnded = false;
  @observable accessor withAnswer = false;
  /** The signed-in user has answered. */
  @observable accessor isVoted = false;
  @observable accessor options: PollOptionDto[] = [];
  /** Null for a template; a run names its own. */
  @observable accessor templateId: number | null = null;
  @observable accessor createdAt = '';
  @observable accessor stoppedAt: string | null = null;
  @observable accessor status: PollDto['status'] = 'new';
  @observableShallow accessor votes: PollOpenEndedAnswer[] = [];
  @observable accessor isMultiselect = false;
  /** When the votes were counted that the options carry. */
  @observable accessor updatedAt: number | undefined;

  constructor(record: PollDto) {
    this.id = String(record.id);
    this.replace(record);
  }

  /** Texts of the right answers. */
  @computed get validOptions() {
    return this.options.filter(({ valid }) => valid === true).map(({ option }) => option);
  }

  /** Key of the text that says what kind of poll it is. */
  @computed get getPollKindKey() {
    if (this.withAnswer) return 'test';
    return this.isOpenEnded ? 'pollOpenEnded' : 'poll';
  }

  @action replace(record: PollDto) {
    this.question = record.question;
    this.isOpenEnded = record.isOpenEnded ?? false;
    this.withAnswer = record.withAnswer ?? false;
    this.isVoted = record.isVoted ?? false;
    this.options = (record.options ?? []).map((option) => ({ ...option }));
    this.templateId = record.templateId;
    this.createdAt = record.createdAt;
    this.stoppedAt = record.stoppedAt ?? null;
    this.status = record.status;
    this.votes = record.votes ?? [];
    this.isMultiselect = record.isMultiselect ?? false;
    this.updatedAt = undefined;
  }

  @action changeStatus(status: PollDto['status']) {
    this.status = status;
  }

  /** A list of polls may have brought it already. */
  @action addVote(vote: PollOpenEndedAnswer) {
    if (!this.votes.some(({ id }) => String(id) === String(vote.id))) this.votes.push(vote);
  }
}
