/*
 * Drives a real PollsStore with a fake service and a bare room, then checks the store, its panel
 * and the calls that reached the service. The store hands its callbacks over in
 * setPollsController; the tests keep them and call them to play what the service announces. Many
 * cases turn on order: an announcement is put between a request and its answer, and the state
 * after both is compared. The controller and the room are shared, so the hooks reset the room's id
 * and role, build a new store and clear the recorded calls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PollDto, PollParticipantAnswerDto, PollsController, PollsControllerCallbacks } from '#chat/boundary.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { RoomEvent } from '../Realtime/roomEvents.ts';
import { RoomRole } from '#shared/roles.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import type { UserStore } from '../User/UserStore.ts';
import { PollsStore } from './PollsStore.ts';

const anna = { id: 7, displayName: 'Anna' };
const boris = { id: 8, displayName: 'Boris' };
/**
 * A run of the template below, tied to it by templateId 1. Results show options by position, so an
 * answer with id 21 reads '1' and one with 22 reads '2'.
 */
const running: PollDto = {
  id: 2,
  templateId: 1,
  status: 'in_progress',
  question: 'When?',
  options: [
    { id: 21, option: 'Now' },
    { id: 22, option: 'Later' },
  ],
  answerPreset: 'letterOptions',
  createdAt: '2026-01-01T10:00:00Z',
};
const template: PollDto = { ...running, id: 1, templateId: null, status: 'new' };

/**
 * The fake getPolls reads this variable when it is called, so a test that assigns it anew changes
 * what the next load finds.
 */
let stored: PollDto[];
let callbacks: PollsControllerCallbacks;
const controller = {
  setCallbacks: (given: PollsControllerCallbacks) => void (callbacks = given),
  // The chat gives the id as text while answers carry the number 7. The own answer is found only
  // if the store treats both as the same id.
  getChatUserInfo: () => ({ ...anna, id: '7' }),
  getPolls: vi.fn(async () => stored),
  getCurrentPoll: vi.fn(async (): Promise<PollDto | null | undefined> => null),
  createPoll: vi.fn(async () => template),
  updatePoll: vi.fn(async () => null),
  deletePoll: vi.fn(async () => true),
  startPoll: vi.fn(async () => null),
  stopPoll: vi.fn(async () => running),
  joinPoll: vi.fn(async () => true),
  sendAnswer: vi.fn(async () => true),
};
/**
 * A joined call is needed for joinPoll to reach the service, and a ready chat for the sync reason
 * 'manual' to be accepted.
 */
const room = {
  id: 'planning',
  myPeer: { isModerator: true },
  roomCall: { isJoinedCall: true },
  chat: { isChatReady: true },
  rootStore: { participantStore: { id: 'me' } },
};
let store: PollsStore;

beforeEach(() => {
  stored = [template, running];
  room.id = 'planning';
  room.myPeer.isModerator = true;
  store = new PollsStore(room as unknown as RoomStore, {} as UserStore);
  store.setPollsController(controller as unknown as PollsController);
});
afterEach(() => {
  // The constructor registers the store on the shared bus. Left there, it would also react to role
  // events that later tests post.
  eventBus.unregister(store);
  vi.clearAllMocks();
  vi.useRealTimers();
});

const answers = () => store.participantsResults.map(({ name, answers: given }) => `${name}: ${given.join()}`);
/**
 * The default timestamp 1 is later than the store's initial 0, and repeated votes with 1 still
 * count because just a strictly smaller one is held to be older. Without an answer this is a bare
 * count.
 */
const vote = (participantAnswer?: PollParticipantAnswerDto, fields = {}) =>
  callbacks.onPollResultsUpdate({
    vote: {
      pollId: 2,
      channelId: 1,
      timestamp: 1,
      answeredParticipantsCount: 1,
      participantsCount: 2,
      options: [{ id: 21, votesCount: 1, valid: true }],
      participantAnswer,
      ...fields,
    },
  });

test('who comes while a poll runs is asked, and nobody is by a record that is older than its end', async () => {
  room.myPeer.isModerator = false;
  controller.getCurrentPoll.mockResolvedValueOnce(running);
  await store.onChatInitialized();
  expect([store.currentPoll?.id, controller.joinPoll.mock.calls]).toEqual([2, []]);

  // The end is announced before the record arrives, and the record still says 'in_progress'. The
  // store notices because its turn counter moved between asking and hearing.
  const answerLate = async () => (callbacks.onStopPoll(running), running);
  controller.getCurrentPoll.mockImplementationOnce(answerLate);
  await store.refreshPollDataOnModeratorRole();
  expect(controller.joinPoll).not.toHaveBeenCalled();
  controller.getCurrentPoll.mockImplementationOnce(answerLate);
  await store.onChatInitialized();
  expect(store.currentPoll).toBe(null);
});

test('an answer is sent once, however often it is submitted', async () => {
  // The handler makes the poll current before its first await, so the next line can already answer
  // or vote without waiting.
  callbacks.onStartPoll(running);
  // Both submits start before the service has replied. The first has marked an answer as under
  // way, so the second gives null and sends nothing.
  expect(await Promise.all([store.sendAnswer([22]), store.sendAnswer([22])])).toEqual([true, null]);
  expect(controller.sendAnswer).toHaveBeenCalledTimes(1);
  expect(store.selectedPollUserAnswer?.answers).toEqual(['2']);
});

test('a refused answer shows the one that the service holds, or an error', async () => {
  callbacks.onStartPoll(running);
  controller.sendAnswer.mockResolvedValue(false);
  expect(await store.sendAnswer([22])).toBeNull();
  expect(store.lastErrorText).toBe('polls.errors.failedToSendAnswer');

  store.resetErrors();
  // The service already holds Anna's answer 21. Although 22 was submitted, the store adopts the
  // record: the result is true and the answer reads '1', not '2'.
  controller.getCurrentPoll.mockResolvedValueOnce({
    ...running,
    participantResults: [{ user: anna, optionIds: [21], isCorrect: null }],
  });
  expect(await store.sendAnswer([22])).toBe(true);
  expect([store.lastErrorText, store.selectedPollUserAnswer?.answers]).toEqual([null, ['1']]);
});

test('who is not counted among those asked reads so as long as the poll runs', async () => {
  room.myPeer.isModerator = false;
  controller.joinPoll.mockResolvedValueOnce(false);
  await store.handlePollStart(running, true);
  expect(store.lastErrorText).toBe('polls.errors.failedToJoinPoll');

  store.resetErrors();
  // Another id is needed: poll 2 is still current, and a start of the current poll returns before
  // it joins.
  const next = { ...running, id: 3 };
  // The poll ends before the refusal arrives. It is no longer current then, so the failed join is
  // not reported.
  controller.joinPoll.mockImplementationOnce(async () => (callbacks.onStopPoll(next), false));
  await store.handlePollStart(next, true);
  expect(store.lastErrorText).toBeNull();
});

test('votes fill the results: the first answer of each participant stays', () => {
  callbacks.onStartPoll(running);
  vote({ user: boris, optionIds: [] });
  vote({ user: boris, optionIds: [22, 21], isCorrect: false });
  vote({ user: boris, optionIds: [21], isCorrect: true });
  expect(answers()).toEqual(['Boris: 2,1']);
  expect(store.participantsResults[0]?.results).toEqual(['incorrect', 'correct']);

  // A count that claims answers but lists no options is dropped whole: neither Anna's answer nor
  // the 2 is taken, so one row and a count of 1 remain.
  vote({ user: anna, optionIds: [21] }, { options: [], answeredParticipantsCount: 2 });
  expect([answers().length, store.panel.overallResults?.answeredParticipantsCount]).toEqual([1, 1]);
});

test('what is right stays open until a count says it, also for the own answer that came first', async () => {
  callbacks.onStartPoll(running);
  await store.sendAnswer([21]);
  // The count for everybody keeps it back; the one for moderators follows.
  vote(undefined, { options: [{ id: 21, votesCount: 1, valid: null }] });
  expect(store.panel.selectedPoll?.options[0]?.valid).toBeNull();
  // This count has the same timestamp as the one before. Equal is not older, so its numbers are
  // taken and the option turns from null to true.
  vote({ user: anna, optionIds: [21], isCorrect: true });
  expect(store.panel.selectedPoll?.options[0]?.valid).toBe(true);
  expect(store.selectedPollUserAnswer?.results).toEqual(['correct']);
});

test('an older count that comes late brings its answer, but not its numbers', () => {
  callbacks.onStartPoll(running);
  vote({ user: anna, optionIds: [21] }, { timestamp: 5, answeredParticipantsCount: 2 });
  // Timestamp 4 is below the 5 already counted. Boris's answer is added, but his count of 1 does
  // not replace the 2.
  vote({ user: boris, optionIds: [21] }, { timestamp: 4 });
  expect([answers(), store.panel.overallResults?.answeredParticipantsCount]).toEqual([['Anna: 1', 'Boris: 1'], 2]);
});

test('votes change nothing on the screen of another poll', () => {
  callbacks.onStartPoll(running);
  // Poll 2 stays current behind this screen. The vote changes its counts and answers there, while
  // the panel keeps the 9 of poll 5.
  store.openPollResults({ ...template, id: 5, status: 'done', participantsCount: 9 });
  vote({ user: boris, optionIds: [21] });
  expect(store.panel.overallResults?.participantsCount).toBe(9);
  expect(answers()).toEqual([]);
});

test('open answers that everybody reads have no names, also those that were there before', () => {
  const open: PollDto = { ...running, options: [], isOpenEnded: true, votesVisibility: 'all' };
  callbacks.onStartPoll({ ...open, participantResults: [{ user: anna, answer: 'Soon' }] });
  // An open answer comes without counts, so it is just added to the answers. The one in the poll's
  // own record came in when the poll was made current.
  callbacks.onPollResultsUpdate({ vote: { id: 1, pollId: 2, channelId: 1, answer: 'Never', user: boris } });
  expect(answers()).toEqual([': Soon', ': Never']);
});

test('a poll goes with its template, and is stopped first while it runs', async () => {
  // Deleting looks up the poll and its template in the loaded lists; without this load it would
  // answer false.
  await store.getPolls();
  expect(await store.deletePoll(2)).toBe(true);
  expect(controller.deletePoll).toHaveBeenCalledWith(1);
  // Vitest numbers calls across all mocks, so the orders of two different ones can be compared.
  expect(controller.stopPoll.mock.invocationCallOrder[0]).toBeLessThan(
    controller.deletePoll.mock.invocationCallOrder[0]!,
  );
});

test.each([
  ['the results of a deleted poll give way to the list', () => {}, 'polls_list'],
  ['a poll that is being written stays on the screen', () => store.panel.editNewPoll(), 'poll_edit'],
])('%s', async (_, goOn, expected) => {
  // The clock must be fake before the stop is announced, because the stop leads to the wait for
  // the second look at the list.
  vi.useFakeTimers();
  callbacks.onStartPoll(running);
  stored = [];
  callbacks.onStopPoll({ ...running, status: 'done' });
  goOn();
  // The wait starts only after the first reload has resolved. The async variant lets promises
  // settle between timers, so both the reload and the later look complete.
  await vi.advanceTimersByTimeAsync(1000);
  expect(store.panel.uiScreen).toBe(expected);
});

test.each([
  ['a colleague starts another', () => callbacks.onStartPoll(running)],
  ['the chat is back while another runs', () => syncWith(running)],
  ['a new role lets its writer go on', () => changeRole('me', RoomRole.CoModerator)],
  [
    'a breakout session takes its writer along',
    () => {
      room.id = 'another';
      store.setPollsController(controller as unknown as PollsController);
    },
  ],
])('a poll that is being written stays when %s', async (_, happen) => {
  store.panel.editNewPoll();
  // The changed question makes this count as writing; an editor just opened would give way to a
  // running poll.
  store.panel.updateSelectedPoll({ question: 'Why?' });
  await happen();
  expect([store.panel.uiScreen, store.panel.selectedPoll?.question]).toEqual(['poll_edit', 'Why?']);
});

test('an editor in which nothing was written gives way to the poll that runs', () => {
  store.panel.editNewPoll();
  callbacks.onStartPoll(running);
  expect(store.panel.uiScreen).toBe('poll_results');
});

test.each([
  ['goes on as a poll of its own when a colleague has deleted it', [], true],
  ['is not stored a second time when the service refuses it', [template], false],
])('a changed poll %s', async (_, left, isStored) => {
  // The update is refused in both cases, and the reloaded list decides: with the template gone the
  // text is created as a new poll, with it still there the save fails.
  stored = left;
  expect(await store.savePoll({ ...template, question: 'Why?' })).toBe(isStored);
  const asked = controller.createPoll.mock.calls.flat();
  expect(asked).toEqual(isStored ? [expect.objectContaining({ question: 'Why?', id: undefined })] : []);
});

test.each([
  ['failedToStart', () => store.startPoll(2)],
  [
    'failedToDelete',
    () => {
      controller.deletePoll.mockResolvedValueOnce(false);
      return store.deletePoll(2);
    },
  ],
])('a poll that a colleague has deleted goes from the list, and only "%s" is told', async (failure, act) => {
  await store.getPolls();
  // The reload after the failure fails as well. The old list with its one row stays, and the
  // message of the first failure is not replaced.
  controller.getPolls.mockResolvedValueOnce(null as never);
  expect([await act(), store.lastErrorText, store.polls.length]).toEqual([false, `polls.errors.${failure}`, 1]);
  stored = [];
  expect([await act(), store.lastErrorText, store.polls.length]).toEqual([false, `polls.errors.${failure}`, 0]);
});

test.each([
  ['shows the poll', () => {}, 'poll_results'],
  [
    'leaves alone who has seen it and gone back to the list',
    () => {
      callbacks.onStartPoll(running);
      store.panel.navigateBack();
    },
    'polls_list',
  ],
])('the answer to a start %s', async (_, happen, expected) => {
  // What happens here falls between the request and its answer. If the poll was announced and then
  // left for the list, the answer does not open it again.
  controller.startPoll.mockImplementationOnce(async () => (happen(), running) as never);
  await store.startPoll(template.id);
  expect(store.panel.uiScreen).toBe(expected);
});

/**
 * Undefined means the service could not be asked and changes nothing; null means that no poll runs
 * and ends the current one.
 */
async function syncWith(poll: PollDto | null | undefined, reason = 'socket_connected') {
  controller.getCurrentPoll.mockResolvedValueOnce(poll);
  await store.handlePollsSynced(reason);
}

test('a chat that begins anew ends no poll before it can ask, and finds the one that began meanwhile', async () => {
  room.myPeer.isModerator = false;
  callbacks.onStartPoll(running);
  await syncWith(undefined);
  expect(store.currentPoll).toBe(running);
  store.panel.navigateBack();
  await syncWith({ ...running, participantsCount: 2 }, 'manual');
  expect([store.currentPoll?.participantsCount, store.panel.uiScreen]).toEqual([2, 'polls_list']);

  await syncWith(null, 'manual');
  expect(store.currentPoll).toBeNull();
  await syncWith(running, 'manual');
  expect([store.currentPoll, store.panel.uiScreen]).toEqual([running, 'poll_results']);
});

test('a poll that begins while the service is asked for polls goes on', async () => {
  // This list is outdated once the poll begins, and taking it would end the poll. The store loads
  // again and finds the run in the stored records.
  controller.getPolls.mockResolvedValueOnce([template]);
  const loading = store.getPolls();
  callbacks.onStartPoll(running);
  await loading;
  expect(store.currentPoll?.id).toBe(running.id);

  callbacks.onStopPoll(running);
  controller.getCurrentPoll.mockResolvedValueOnce(null).mockResolvedValueOnce(running);
  const syncing = store.handlePollsSynced('socket_connected');
  callbacks.onStartPoll(running);
  await syncing;
  expect(store.currentPoll?.id).toBe(running.id);

  // A moderator's store reloads the list after a stop. If the run were still stored, that reload
  // would make it current again.
  stored = [template];
  callbacks.onStopPoll(running);
  controller.getCurrentPoll.mockResolvedValueOnce(running).mockResolvedValueOnce(null);
  const syncingAgain = store.handlePollsSynced('socket_connected');
  // No poll is current before or after this pair, so comparing polls would show no change. The
  // counter has moved by two, and the outdated first record is dropped for the second.
  callbacks.onStartPoll(running);
  callbacks.onStopPoll(running);
  await syncingAgain;
  expect(store.currentPoll).toBeNull();
});

test('an answer that comes while the record of its poll is under way stays', async () => {
  callbacks.onStartPoll(running);
  const syncing = syncWith({ ...running, participantResults: [{ user: anna, optionIds: [21] }] });
  // Boris is not among the answers known when the sync began, so he is added again after the
  // record's own Anna. The vote's count of 1 is kept too.
  vote({ user: boris, optionIds: [22] });
  await syncing;
  expect(answers()).toEqual(['Anna: 1', 'Boris: 2']);
  expect(store.panel.overallResults?.answeredParticipantsCount).toBe(1);

  const loading = store.getPolls();
  // The last count had timestamp 1. With 1 again the store would see no newer count and take the
  // list's record, which has none; 2 keeps the new numbers.
  vote(undefined, { answeredParticipantsCount: 2, timestamp: 2 });
  await loading;
  expect(store.currentPoll).toMatchObject({ answeredParticipantsCount: 2, options: [{ votesCount: 1 }, {}] });
});

/**
 * Leaving the role out stands for the end of a temporary one. The tables above call this from
 * closures, so it is defined by the time they run.
 */
const changeRole = (participantId: string, role?: RoomRole) =>
  eventBus.post(RoomEvent.UpdateTemporaryRoleForParticipant, { participantId, role });

test('another role brings its own first screen', () => {
  callbacks.onStartPoll(running);
  changeRole('somebody else', RoomRole.Moderator);
  expect(store.panel.uiScreen).toBe('poll_results');
  changeRole('me', RoomRole.Moderator);
  expect(store.panel.uiScreen).toBe('polls_list');
  changeRole('me');
  expect(store.panel.uiScreen).toBe('poll_results');
});

test('who goes to another room can start nothing in the last one, and reads of no failure while the chat there starts', async () => {
  callbacks.onStartPoll(running);
  store.resetForNewRoom();
  expect([await store.startPoll(template.id), controller.startPoll.mock.calls]).toEqual([false, []]);
  // The refused start has left its own message, which must go before the silent load can be
  // checked.
  store.resetErrors();
  expect([await store.getPolls(), store.lastErrorText]).toEqual([null, null]);
});

test('a new start of the chat keeps the polls of its room, not those of another', () => {
  callbacks.onStartPoll(running);
  store.setPollsController(controller as unknown as PollsController);
  expect(store.currentPoll).toBe(running);
  room.id = 'another';
  store.setPollsController(controller as unknown as PollsController);
  expect([store.currentPoll, store.panel.selectedPoll, store.panel.uiScreen]).toEqual([null, null, null]);
});
