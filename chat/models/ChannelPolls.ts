import { action, computed, observable, observableShallow } from 'mobx';
import type { PollDto, PollOptionDto, PollVotesUpdatePayload } from '../polls/pollRecords.ts';
import { byNewestCreated } from './listing.ts';
import { Poll } from './Poll.ts';

/** The polls of a channel, and the one that its members are asked to answer. */
export abstract class ChannelPolls {
  @observableShallow accessor polls: Poll[] = [];
  @observable private accessor activePollId: string | undefined;

  /** Nothing when there is none, or when it is no longer held. */
  @computed get getActivePoll(): Poll | undefined {
    return this.findPollById(this.activePollId);
  }

  @computed get isPollsInProgress() {
    return this.polls.some(({ status }) => status === 'in_progress');
  }

  /** Newest first. */
  @computed get getPollTemplates() {
    return this.polls.filter(({ templateId }) => templateId === null).toSorted(byNewestCreated);
  }

  findPollById(id: string | undefined) {
    return id ? this.polls.find((poll) => poll.id === id) : undefined;
  }

  /** The runs of a template, newest first. */
  getPollListByTemplateId(templateId: number | string) {
    return this.polls.filter((poll) => isSame(poll.templateId, templateId)).toSorted(byNewestCreated);
  }

  getActiveOrLastPollByTemplateId(templateId: number | string | undefined) {
    if (!templateId) return undefined;
    const runs = this.getPollListByTemplateId(templateId);
    return runs.find(({ status }) => status === 'in_progress') ?? runs[0];
  }

  @action addPoll(record: PollDto): Poll {
    const poll = new Poll(record);
    this.polls.push(poll);
    return poll;
  }

  @action upsertPoll(record: PollDto): Poll {
    const known = this.findPollById(String(record.id));
    if (!known) return this.addPoll(record);
    known.replace(record);
    return known;
  }

  /** Takes the whole list. Results that were on show go with the old one. */
  @action setPollList(records: PollDto[]) {
    if (this.getActivePoll?.isVoted) this.closePollPortal();
    this.polls = records.map((record) => new Poll(record));
  }

  /** Takes what the back end runs now. Results of an answered poll stay on show when nothing new runs. */
  @action syncCurrentPolls(records: PollDto[]) {
    const active = this.getActivePoll;
    const isListed = records.some(({ id }) => isSame(id, active?.id));
    if (active && !active.isVoted && !isListed) this.closePollPortal();

    const oldestFirst = records.toSorted((a, b) => -byNewestCreated(a, b));
    const newest = oldestFirst.map((record) => this.upsertPoll(record)).at(-1);
    if (newest) this.startPoll(newest);
  }

  @action startPoll(poll: Poll | undefined) {
    if (poll) this.activePollId = poll.id;
  }

  @action closePollPortal() {
    this.activePollId = undefined;
  }

  @action applyPollStopped(stopped: { id: string | number } | undefined) {
    if (!stopped) return;
    const id = String(stopped.id);
    if (this.activePollId === id) this.closePollPortal();
    for (const poll of this.polls) if (poll.id === id) poll.changeStatus('done');
  }

  @action deletePoll({ id }: { id: string }) {
    if (this.activePollId === id) this.closePollPortal();
    this.polls = this.polls.filter((poll) => poll.id !== id);
  }

  /** Marks the active poll answered. A choice poll takes over the options, with their counts, that the vote brought. */
  @action setPollVoted(optionIds: (string | number)[], options: PollOptionDto[]) {
    const poll = this.getActivePoll;
    if (!poll) return;
    if (poll.isOpenEnded) {
      poll.isVoted = true;
      return;
    }
    const isPicked = (option: PollOptionDto) => optionIds.some((id) => isSame(id, option.id));
    poll.options = options.map((option) => (isPicked(option) ? { ...option, isVoted: true } : { ...option }));
    if (options.some(isPicked)) poll.isVoted = true;
  }

  /** Counts may overtake one another: an older one than the last is dropped. */
  @action updateVotesCounter(pollId: number, counts: PollVotesUpdatePayload['options'], timestamp: number) {
    const poll = this.polls.find(({ id }) => isSame(id, pollId));
    if (!poll || (poll.updatedAt !== undefined && poll.updatedAt > timestamp)) return;
    for (const { id, votesCount } of counts) {
      const option = poll.options.find((option) => isSame(option.id, id));
      if (option) option.votesCount = votesCount;
    }
    poll.updatedAt = timestamp;
  }
}

const isSame = (a: string | number | null | undefined, b: string | number | null | undefined) =>
  String(a) === String(b);
