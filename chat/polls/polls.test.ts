/*
 * Runs whole chats against a test service and checks what the polls controller answers, which
 * events the client hears and what the channel's model keeps. `open` starts a chat for a named
 * person and records its poll events in order; `hear` then waits for one of them. The later tests
 * prepare answers of the service through `/control/answer`, so that an older list of polls meets a
 * change made while it was on its way. The service is shared by the tests, while the chats are
 * closed after each one.
 */
import { afterAll, afterEach, expect, test } from 'vitest';
import { startTestService } from '../../service/testService.ts';
import { eventually, openChat } from '../testChat.fixture.ts';
import type { PollDto, PollFields } from './pollRecords.ts';
import type { PollsController } from './PollsController.ts';

const service = await startTestService();
const opened: { close(): void }[] = [];
// `splice(0)` empties the list while handing it over, so the next test doesn't close these chats
// again.
afterEach(() => opened.splice(0).forEach((chat) => chat.close()));
afterAll(() => service.close());

/** Somebody's chat, whose client takes the polls. `hear` waits for the first event that has the field. */
async function open(displayName: string, { isOwner = false } = {}) {
  // Filled by the callbacks in the order of arrival. The reason of a sync is wrapped in an object,
  // since `hear` looks for a field in each payload.
  const heard: [string, any][] = [];
  const controllers: PollsController[] = [];
  const pollsInitCallback = (controller: PollsController) => {
    controllers.push(controller);
    controller.setCallbacks({
      onStartPoll: (poll) => heard.push(['start', poll]),
      onStopPoll: (poll) => heard.push(['stop', poll]),
      onPollResultsUpdate: ({ vote }) => heard.push(['vote', vote]),
      onPollsSynced: (reason) => heard.push(['synced', { reason }]),
    });
  };
  const chat = await openChat(service, displayName, { isOwner, pollsInitCallback });
  opened.push(chat);
  const hear = (event: string, field = 'channelId') =>
    eventually(() => {
      // Searches from the beginning, so an event heard long ago satisfies the wait at once. A test
      // that needs a fresh one must empty `heard` first.
      const found = heard.find(([name, payload]) => name === event && field in payload);
      if (!found) throw new Error(`no ${event}`);
      return found[1];
    });
  // Takes the newest controller at each call, should the callback have been given more than one.
  return { chat, heard, hear, polls: () => controllers.at(-1)! };
}

/**
 * The flags go with the options by position: '3' is wrong, '4' is right.
 */
const fields: PollFields = {
  question: 'Two and two?',
  options: ['3', '4'],
  validOptions: [false, true],
  withAnswer: true,
  correctAnswersVisibility: 'immediateForModerators',
  votesVisibility: 'moderators',
};

test('everybody is asked, and only who leads learns who chose what', async () => {
  const olga = await open('Olga', { isOwner: true });
  const anna = await open('Anna');
  const template = (await olga.polls().createPoll(fields))!;
  // Anna doesn't own the chat: starting a poll and listing the polls are refused, which the
  // controller turns into null.
  expect(await anna.polls().startPoll(template.id)).toBeNull();
  expect(await anna.polls().getPolls()).toBeNull();

  const run = (await olga.polls().startPoll(template.id))!;
  const asked: PollDto = await anna.hear('start');
  // The right answer is '4', but Anna is sent null for both flags and can't tell.
  expect([asked.id, asked.options.map(({ valid }) => valid)]).toEqual([run.id, [null, null]]);

  const rightId = run.options[1]!.id;
  // The id goes as a text on purpose: `requestPollVote` makes numbers of the ids of a choice poll.
  expect(await anna.polls().sendAnswer([String(rightId)])).toBe(true);
  // Waits for the field, because a vote event may come without `participantAnswer`.
  const vote = await olga.hear('vote', 'participantAnswer');
  expect(vote.participantAnswer).toMatchObject({
    user: { displayName: 'Anna' },
    optionIds: [rightId],
    isCorrect: true,
  });
  // With `votesVisibility` at 'moderators' Anna hears that one person has answered, but gets no
  // counts of the options.
  expect(await anna.hear('vote')).toMatchObject({ options: [], answeredParticipantsCount: 1 });
  expect(await anna.polls().sendAnswer([rightId])).toBe(false);

  expect(await anna.polls().stopPoll(run.id)).toBeNull();
  await olga.polls().stopPoll(run.id);
  // Anna's chat must have learned of the end before she tries again, or the last check would
  // depend on timing.
  await anna.hear('stop');
  expect(await anna.polls().sendAnswer([rightId])).toBe(false);
});

test('an open answer travels without the blanks around it', async () => {
  const olga = await open('Olga', { isOwner: true });
  const why = { question: 'Why?', options: [], validOptions: [], isOpenEnded: true };
  const { id } = (await olga.polls().createPoll(why))!;
  const run = (await olga.polls().startPoll(id))!;
  // An answer goes to the active poll of the channel, so the chat has to hear of the run before it
  // can send one.
  await olga.hear('start');
  expect(await olga.polls().sendFreeAnswer('  Because. ')).toBe(true);
  expect(await olga.hear('vote')).toMatchObject({ pollId: run.id, answer: 'Because.' });
  await olga.polls().stopPoll(run.id);
});

test.each([
  ['all', ['Light']],
  ['moderators', undefined],
] as const)('open answers for %s: who has answered finds these later', async (votesVisibility, forAnna) => {
  const olga = await open('Olga', { isOwner: true });
  const anna = await open('Anna');
  const question = { question: 'What else?', options: [], validOptions: [], isOpenEnded: true, votesVisibility };
  const run = (await olga.polls().startPoll((await olga.polls().createPoll(question))!.id))!;
  await anna.hear('start');
  const read = async ({ polls }: typeof anna) => (await polls().getPoll(run.id))!.votes;

  // Before she has answered, Anna gets no `votes` at all, whatever the visibility.
  expect(await read(anna)).toBeUndefined();
  expect(await anna.polls().sendFreeAnswer('Light')).toBe(true);
  // Once Olga hears the vote, the back end has it, and both can read the poll again. The id must
  // be the same in the event and in the poll.
  const { id } = await olga.hear('vote');
  expect(await read(olga)).toMatchObject([{ id, answer: 'Light', user: { displayName: 'Anna' } }]);
  expect((await read(anna))?.map(({ answer }) => answer)).toEqual(forAnna);
  await olga.polls().stopPoll(run.id);
});

test('an open-ended poll has an empty list of options, also where the back end writes null', async () => {
  const { polls } = await open('Olga', { isOwner: true });
  // `runningPoll` is declared further down, which is fine: the tests run after the whole module
  // has been evaluated. The list and the single poll are checked apart, as they are read by
  // different requests.
  const poll = { ...runningPoll(101, 1), options: null };
  await service.call('POST', '/control/answer', { path: '/v1/chat/polls', status: 200, body: [poll] });
  expect(await polls().getPolls()).toMatchObject([{ id: 101, options: [] }]);
  await service.call('POST', '/control/answer', { path: '/v1/chat/polls/101', status: 200, body: poll });
  expect(await polls().getPoll(101)).toMatchObject({ id: 101, options: [] });
});

test('after another start of the chat the client hears of each poll once', async () => {
  const olga = await open('Olga', { isOwner: true });
  await olga.chat.start();
  const { id } = (await olga.polls().createPoll(fields))!;
  const run = (await olga.polls().startPoll(id))!;
  await olga.polls().stopPoll(run.id);
  // A start comes before its stop, so once the stop is there, a doubled start would have been
  // recorded too. Both starts of the chat write to the same `heard`.
  await olga.hear('stop');
  expect(olga.heard.map(([event]) => event).filter((event) => event === 'start')).toHaveLength(1);
});

/**
 * `hour` is one digit, put after a 1: 5 gives 15:00. The template id marks the poll as a run.
 */
const runningPoll = (id: number, hour: number): PollDto => ({
  id,
  question: '',
  options: [{ id: 1, option: 'A' }],
  status: 'in_progress',
  templateId: 100,
  createdAt: `2026-01-01T1${hour}:00:00Z`,
});

test('a channel asks the newest of its polls, and forgets one that ended unless it was answered', async () => {
  const { channel } = (await open('Olga', { isOwner: true })).chat;
  // 201 began at 15:00 and 202 at 11:00, so the time decides, not the higher id.
  channel.syncCurrentPolls([runningPoll(201, 5), runningPoll(202, 1)]);
  expect(channel.getActivePoll?.id).toBe('201');

  channel.updateVotesCounter(201, [{ id: 1, votesCount: 5 }], 20);
  // The last argument is the time of the counts: 10 is older than 20, so the 4 is ignored and the
  // 5 stays.
  channel.updateVotesCounter(201, [{ id: 1, votesCount: 4 }], 10);
  expect(channel.getActivePoll?.options[0]?.votesCount).toBe(5);

  channel.setPollVoted([1], [{ id: 1, option: 'A' }]);
  channel.syncCurrentPolls([]);
  expect(channel.getActivePoll?.id).toBe('201');
  // 203 takes the place of the answered 201. Nobody has answered 203, so the next empty list
  // leaves no active poll, and 201 doesn't come back.
  channel.syncCurrentPolls([runningPoll(203, 6)]);
  channel.syncCurrentPolls([]);
  expect(channel.getActivePoll).toBeUndefined();
});

test('a poll that begins while the chat asks for polls can be answered', async () => {
  const olga = await open('Olga', { isOwner: true });
  const anna = await open('Anna');
  const template = (await olga.polls().createPoll(fields))!;
  // Forgets the sync from the opening of the chat, so that the wait below is for the one that
  // joining again brings.
  anna.heard.length = 0;
  // This list is empty and held back for 300 ms, which leaves time for the poll to start before it
  // arrives. Taking it at its word would remove the new run.
  const olderAnswer = { path: '/v1/chat/polls/current', status: 200, body: [], delayMs: 300 };
  await service.call('POST', '/control/answer', olderAnswer);
  await anna.chat.joinChannelByExternalId(anna.chat.root, anna.chat.channel.externalId!, null);
  const run = (await olga.polls().startPoll(template.id))!;
  await anna.hear('synced', 'reason');
  // The first option is the wrong one: true means that the answer was accepted, not that it was
  // right.
  expect(await anna.polls().sendAnswer([run.options[0]!.id!])).toBe(true);
});

test('what somebody answers while the chat asks for polls stays, and so do newer counts', async () => {
  const anna = await open('Anna');
  const { channel, root } = anna.chat;
  // Each chat has modules of its own.
  const { syncChannelPolls } = await import('./syncPolls.ts');
  await syncChannelPolls(root, channel.id);
  const older = runningPoll(301, 1);
  channel.syncCurrentPolls([older]);
  const syncWhile = async (change: () => void) => {
    const olderAnswer = { path: '/v1/chat/polls/current', status: 200, body: [older] };
    await service.call('POST', '/control/answer', olderAnswer);
    // Not awaited yet: `change` runs while the request is under way, before its answer can be
    // applied.
    const syncing = syncChannelPolls(root, channel.id);
    change();
    await syncing;
  };
  // The prepared poll carries no counts, so the 2 can only come from the update made meanwhile.
  await syncWhile(() => channel.updateVotesCounter(301, [{ id: 1, votesCount: 2 }], 20));
  expect(channel.getActivePoll?.options[0]?.votesCount).toBe(2);
  await syncWhile(() => channel.setPollVoted([1], [{ id: 1, option: 'A', votesCount: 3 }]));
  expect(channel.findPollById('301')?.isVoted).toBe(true);
});

test('an open answer that comes while polls are on their way is there once, whether they hold it or not', async () => {
  const { channel, root } = (await open('Olga', { isOwner: true })).chat;
  const { loadPollList, syncChannelPolls } = await import('./syncPolls.ts');
  await syncChannelPolls(root, channel.id);
  const user = { id: 1, displayName: 'Anna' };
  const [first, second, third] = [1, 2, 3].map((id) => ({ id, answer: 'Light', user }));
  const run: PollDto = { ...runningPoll(501, 1), options: [], isOpenEnded: true, votes: [first!] };
  channel.syncCurrentPolls([run]);
  const votes = () => channel.findPollById('501')!.votes.map(({ id }) => id);

  await service.call('POST', '/control/answer', { path: '/v1/chat/polls', status: 200, body: [run] });
  const loading = loadPollList(channel);
  // The list on its way holds vote 1 alone. Vote 2 must survive it, which gives 1, 2.
  channel.findPollById('501')!.addVote(second!);
  await loading;
  expect(votes()).toEqual([1, 2]);
  // This answer already holds vote 3, which is also added by hand during the sync. It must not be
  // there twice.
  const body = [{ ...run, votes: [first, second, third] }];
  await service.call('POST', '/control/answer', { path: '/v1/chat/polls/current', status: 200, body });
  const syncing = syncChannelPolls(root, channel.id);
  channel.findPollById('501')!.addVote(third!);
  await syncing;
  expect(votes()).toEqual([1, 2, 3]);

  const { startTemplatePoll } = await import('./pollRequests.ts');
  await service.call('POST', '/control/answer', { path: '/v1/chat/polls/501/start', status: 200, body: run });
  const starting = startTemplatePoll({ templatePoll: channel.findPollById('501'), channel });
  channel.findPollById('501')!.addVote({ id: 4, answer: 'Air', user });
  await starting;
  // The started run brings vote 1 only. Votes 2 and 3 were there before the start and go, while 4
  // came during the request and is kept.
  expect(votes()).toEqual([1, 4]);
});

test('a poll that begins while the list of polls is on its way stays in it', async () => {
  const { channel } = (await open('Olga', { isOwner: true })).chat;
  const { loadPollList } = await import('./syncPolls.ts');
  const run = runningPoll(401, 1);
  // Prepares two answers for the list, one without the run and one with it.
  for (const body of [[], [run]]) {
    await service.call('POST', '/control/answer', { path: '/v1/chat/polls', status: 200, body });
  }
  const loading = loadPollList(channel);
  channel.syncCurrentPolls([run]);
  await loading;
  expect(channel.isPollsInProgress).toBe(true);
});
