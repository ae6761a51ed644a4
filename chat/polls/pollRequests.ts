import { path } from '#shared/path.ts';
import {
  deleteRequest,
  readRequest,
  secondWriteRequest,
  type TraceContext,
  updateRequest,
  writeRequest,
} from '../api/ChatHttp.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Channel } from '../models/Channel.ts';
import type { Poll } from '../models/Poll.ts';
import type { PollDto, PollFields, PollOptionDto } from './pollRecords.ts';
import { watchVotes } from './watchVotes.ts';

type PollId = string | number;

/** Answers `otherwise` when the request fails. */
async function orElse<Result, Otherwise>(
  request: Promise<Result>,
  otherwise: Otherwise,
  failure: string,
  context: Record<string, unknown>,
): Promise<Result | Otherwise> {
  try {
    return await request;
  } catch (error) {
    chatLogger.error(failure, { ...context, error });
    return otherwise;
  }
}

/** An open-ended poll has no options: the back end may write null for them. */
const withOptions = (poll: PollDto): PollDto => poll && { ...poll, options: poll.options ?? [] };

const readPolls = async (address: string, query: object) =>
  ((await readRequest<PollDto[] | null>(address, query)) || []).map(withOptions);

/** Those that run. */
export const readCurrentPolls = (query: { channelId: string; includeAnswered?: boolean }) =>
  readPolls('polls/current', query);

/** Templates and runs. */
export const getPollListForChannel = (channelId: string) =>
  orElse(readPolls('polls', { channelId }), undefined, 'Failed to fetch polls', {
    case: 'getPollListForChannel',
    channelId,
  });

export const getPollById = (pollId: PollId) =>
  orElse(readRequest<PollDto>(path`polls/${String(pollId)}`).then(withOptions), undefined, 'Failed to fetch poll', {
    case: 'getPollById',
    pollId,
  });

/** Whether it is gone. */
export const deletePoll = (pollId: PollId) =>
  orElse(
    deleteRequest(path`polls/${String(pollId)}`).then(() => true),
    false,
    'Failed to delete poll',
    { case: 'deletePoll', pollId },
  );

/** Counts the signed-in user among those who are asked. */
export const joinPoll = (pollId: PollId) =>
  orElse(
    secondWriteRequest(path`polls/${String(pollId)}/participants/me`).then(() => true),
    false,
    'Failed to join poll',
    { case: 'joinPoll', pollId },
  );

/** Answers the new run. */
export const startPoll = (pollId: PollId | undefined, trace?: TraceContext) =>
  changeRun(pollId, 'start', trace, 'startPoll');

/** Answers the stopped run. */
export const requestPollStop = (pollId: PollId | undefined, trace?: TraceContext) =>
  changeRun(pollId, 'stop', trace, 'requestPollStop');

async function changeRun(
  pollId: PollId | undefined,
  change: 'start' | 'stop',
  trace: TraceContext | undefined,
  name: string,
) {
  if (!pollId) throw new Error('No poll id');
  try {
    return await writeRequest<PollDto>(`${path`polls/${String(pollId)}`}/${change}`, {}, trace);
  } catch (error) {
    chatLogger.error(`Failed to ${change} poll`, { case: name, error, pollId });
    throw error;
  }
}

export function requestPollCreate(fields: PollFields, channelId: string | number) {
  const { options, validOptions } = fields;
  const marked = options.map((option, index) => ({ option, valid: validOptions[index] }));
  return writeRequest<PollDto>('polls/create', { ...fields, channelId, options: marked });
}

export const requestPollUpdate = (poll: PollDto, channelId: string | number) =>
  updateRequest<PollDto>(path`polls/${String(poll.id)}`, { ...poll, channelId });

/** `answers` are ids of options, or one text. A choice poll answers its options with the new counts. */
export function requestPollVote({ id, isOpenEnded }: Poll, answers: PollId[]) {
  const vote = isOpenEnded ? { answer: String(answers[0]).trim(), poll_id: Number(id) } : { ids: answers.map(Number) };
  return writeRequest<PollOptionDto[]>('polls/vote', vote);
}

export interface PollChange {
  channel: Channel | undefined;
  onError?: (error: unknown) => void;
  /** Asks the back end what really runs. */
  reconcileCurrentPolls?: () => Promise<void>;
  traceContext?: TraceContext;
}

/** For the package's own screens: starts a template and shows its run. */
export async function startTemplatePoll({
  templatePoll,
  channel,
  onError,
  reconcileCurrentPolls,
  traceContext,
}: PollChange & { templatePoll: Poll | undefined }) {
  if (!templatePoll || !channel) return;
  const keepNewVotes = watchVotes(channel);
  try {
    const run = await startPoll(templatePoll.id, traceContext);
    keepNewVotes(() => channel.syncCurrentPolls([run]));
  } catch (error) {
    onError?.(error);
    await reconcileCurrentPolls?.();
  }
}

/** For the package's own screens. `defaultErrorAction` is for callers that handle no error. */
export async function stopActivePoll({
  activePoll,
  channel,
  defaultErrorAction,
  onError,
  reconcileCurrentPolls,
  traceContext,
}: PollChange & { activePoll: Poll | undefined; defaultErrorAction?: () => void }) {
  if (!activePoll || !channel) return;
  try {
    channel.applyPollStopped(await requestPollStop(activePoll.id, traceContext));
  } catch (error) {
    onError?.(error);
    await reconcileCurrentPolls?.();
    if (!onError) defaultErrorAction?.();
  }
}
