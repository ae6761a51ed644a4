/*
 * Runs the broadcast, both boards and the embedded page against a test room. Each test makes its
 * stores with create, drives them through call data, reported starts and stops and prepared
 * answers, and then reads the tile, the error and the requests that were sent. One listener on the
 * shared event bus notes what the stores announce. The stores hang on the same bus, so they are
 * disposed after each test, or they would react to the next one.
 */
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus, subscribe, type BusEvent } from '../Bus/eventBus.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { logger } from '../Telemetry/logger.ts';
import { Broadcast } from './Broadcast.ts';
import { EmbeddedContent } from './EmbeddedContent.ts';
import { Microboard } from './Microboard.ts';
import { MiroBoard } from './MiroBoard.ts';
import type { Demonstration } from '../OutsideData/activeCall.ts';
import { TestRoom } from './testRoom.fixture.ts';

/** What the rest of the client hears. */
class Listener {
  heard: string[] = [];
  constructor() {
    eventBus.register(this);
  }
  @subscribe(CallEvent.StartDemo) onStart({ payload }: BusEvent<typeof CallEvent.StartDemo>) {
    this.heard.push(`${payload.isMyDemo ? 'my' : 'their'} ${payload.demoType} starts`);
  }
  @subscribe(CallEvent.StopDemo) onStop({ payload }: BusEvent<typeof CallEvent.StopDemo>) {
    this.heard.push(`${payload.isMyDemo ? 'my' : 'their'} ${payload.demoType} ends`);
  }
  @subscribe(CallEvent.AdminTurnedOffMiroBoard) onBoardEnded() {
    this.heard.push('ended by others');
  }
  @subscribe(CallEvent.AdminTurnedOffEmbeddedContent) onPageEnded() {
    this.heard.push('ended by others');
  }
  /**
   * Empties the list while returning it, so each reading covers just what was heard since the
   * last.
   */
  take() {
    return this.heard.splice(0);
  }
}

/**
 * Shared by all tests of the file and registered once, which is why its list has to be emptied
 * after each of them.
 */
const listener = new Listener();
let room: TestRoom;
let stores: { dispose(): void }[] = [];

beforeEach(() => {
  for (const level of ['debug', 'info', 'warn', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
  room = new TestRoom();
});
// The list is emptied last, so that nothing posted during disposal reaches the next test.
afterEach(() => {
  for (const store of stores) store.dispose();
  stores = [];
  listener.take();
});

/**
 * Uses the room that beforeEach has just made, and notes the store for disposal. A store built
 * without this has to be added to the list by hand.
 */
function create<Store extends { dispose(): void }>(Kind: new (...params: TestRoom['params']) => Store): Store {
  const store = new Kind(...room.params);
  stores.push(store);
  return store;
}

/**
 * The meta mixes fields of several kinds, so that one helper serves them all. Its type is wrong on
 * purpose: a tile must take its type from the store. By default the id is made from the type, as
 * in 'miro-1', and the stops and expected requests below count on that.
 */
const demo = (type: Demonstration['type'], startedUserId = 'anna', id = `${type}-1`): Demonstration => ({
  id,
  type,
  startedUserId,
  meta: { type: 'InviteSlot', embedAlias: 'alias', url: 'https://a.example', id: 'b', accessLink: 'https://b.example' },
});

test.each([
  ['broadcast', Broadcast, 'Broadcast'],
  ['miro', MiroBoard, 'MiroBoard'],
  ['microboard', Microboard, 'Microboard'],
  ['embedded', EmbeddedContent, 'EmbeddedContent'],
] as const)('a tile of the kind "%s" comes and goes with what the service tells', (type, Kind, shownType) => {
  const store = create<InstanceType<typeof Kind>>(Kind);
  room.loadCall();
  // A demonstration of another kind, which must neither make a tile in this store nor remove one.
  const other = type === 'broadcast' ? 'embedded' : 'broadcast';
  room.start(demo(other));
  expect(store.slot).toBe(null);

  room.start(demo(type));
  // What it shows is ours to say, not the sender's.
  expect(store.slot?.slotData).toMatchObject({ type: shownType, startedUserId: 'anna' });
  // The loaded list still lacks the demonstration. The store remembers which list its last report
  // outdated, and goes by the report as long as that same list is there.
  room.touchCall();
  expect(store.slot, 'call data that is older than the tile').not.toBe(null);
  room.stop(`${other}-1`);
  expect(store.slot).not.toBe(null);
  room.stop(`${type}-1`);
  room.touchCall();
  expect(store.slot).toBe(null);
  // Just the last word of each line is compared. Two entries mean that the other kind and the
  // touched call data announced nothing.
  expect(listener.take().map((line) => line.split(' ').at(-1))).toEqual(['starts', 'ends']);

  // A newly loaded list is not the one the report outdated, so it counts again, and without any
  // event.
  room.loadCall(demo(type, 'me', 'new'));
  expect([store.demonstrationId, store.isStartedByMe]).toEqual(['new', true]);
  room.loadCall();
  expect([store.slot, store.isStartedByMe]).toEqual([null, false]);
});

test('a tile that is right stays when the call is loaded again', () => {
  const board = create(MiroBoard);
  room.loadCall(demo('miro'));
  const { slot } = board;
  room.loadCall(demo('miro'));
  // Compares identity: a new tile with equal data would fail here.
  expect(board.slot).toBe(slot);
});

// The guest has no userId, so the token's group id, 'group', stands in for it and matches the
// starter.
test.each([
  ['mine', {}, 'me', true],
  ['mine as a guest', { userId: undefined }, 'group', true],
  ['of somebody else', {}, 'anna', false],
  ['of somebody else, for a moderator', { isModerator: true }, 'anna', true],
])('who may stop a board: %s', (_, me, starter, canStop) => {
  const board = create(MiroBoard);
  runInAction(() => Object.assign(room.me, me));
  room.loadCall(demo('miro', starter));
  // Starting is refused in each row, as a tile is already there.
  expect([board.canStopBoard, board.canStartBoard]).toEqual([canStop, false]);
});

test.each([
  ['miro', MiroBoard],
  ['embedded', EmbeddedContent],
] as const)('I hear that others ended my %s, but not that I did', async (type, Kind) => {
  const store = create<MiroBoard | EmbeddedContent>(Kind);
  const stop = () => (store instanceof MiroBoard ? store.stopBoard() : store.stopEmbeddedContent());
  room.loadCall(demo(type, 'me'));

  // The event may come after the answer.
  await stop();
  room.stop(`${type}-1`);
  expect(listener.take()).not.toContain('ended by others');

  // Until then a second press asks again, and is refused.
  room.start(demo(type, 'me', 'twice'));
  await stop();
  // The second press for the same id is refused, but the first had succeeded, so no error is
  // shown. The three requests are one for the first demonstration and two for 'twice'.
  room.answer = () => [404, {}];
  await stop();
  expect([store.error, room.requests.length]).toEqual([null, 3]);
  room.stop('twice');
  expect(listener.take()).not.toContain('ended by others');

  room.start(demo(type, 'me', 'second'));
  // A first stop that fails takes the note back: the tile stays, the error shows, and the end that
  // follows counts as the work of others.
  room.answer = () => [500, {}];
  await stop();
  expect([store.error, store.slot]).toEqual([expect.stringContaining('StopError'), expect.anything()]);
  room.stop('second');
  expect(listener.take()).toContain('ended by others');
});

test('what I show ends with my right to show anything', async () => {
  create(MiroBoard);
  room.loadCall(demo('miro', 'me'));
  // The stop hangs on the change from allowed to not allowed; a participant who never had the
  // right would trigger nothing.
  runInAction(() => (room.me.hasScreenSharingPermission = false));
  await vi.waitFor(() => expect(room.requests).toEqual(['DELETE miro/stop/miro-1']));
});

test('a page appears after the answer to its start, and not when it was stopped meanwhile', async () => {
  const content = create(EmbeddedContent);
  const answers: (() => void)[] = [];
  // Holds each answer back until the test releases it, so that events can arrive while the start
  // is still under way.
  room.answer = () => new Promise((resolve) => answers.push(() => resolve([200, {}])));
  content.openDialog();
  const start = content.startEmbeddedContent('https://a.example');
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  // The three events up to the answer wait in order: the first page is shown and removed again,
  // then 'second' is shown and stays.
  room.start(demo('embedded', 'me'));
  expect([content.slot, content.isDialogVisible]).toEqual([null, true]);
  room.stop('embedded-1');
  room.start(demo('embedded', 'me', 'second'));
  answers[0]!();
  await start;
  expect([content.demonstrationId, content.isDialogVisible]).toEqual(['second', false]);

  room.stop('second');
  room.answer = () => [500, {}];
  content.openDialog();
  await content.startEmbeddedContent('https://a.example');
  // After a failed start the dialog stays open with its error.
  expect([content.error, content.isDialogVisible]).toEqual(['room.demo.embeddedContentStartError', true]);
});

test.each([
  ['broadcast', Broadcast, 'broadcastLimit'],
  ['miro', MiroBoard, 'boardInUse'],
  ['embedded', EmbeddedContent, 'embeddedContentLimit'],
] as const)('of two who begin at once, the second reads why their %s is not shown', (type, Kind, text) => {
  const store = create<InstanceType<typeof Kind>>(Kind);
  room.loadCall();
  room.start(demo(type, 'me', 'first'));
  // The hidden one is Anna's, so this participant gets no error. With the roles swapped below, the
  // hidden one is their own and the error appears.
  room.start(demo(type, 'anna', 'second'));
  expect([store.demonstrationId, store.error]).toEqual(['first', null]);
  room.loadCall();
  room.start(demo(type, 'anna', 'first'));
  room.start(demo(type, 'me', 'second'));
  expect([store.demonstrationId, store.error]).toEqual(['first', `room.demo.${text}`]);
});

test('of two who begin at once all show the first, and who comes too late is told', async () => {
  const content = create(EmbeddedContent);
  room.loadCall();
  room.start(demo('embedded', 'anna', 'first'));
  room.start(demo('embedded', 'me', 'second'));
  expect([content.demonstrationId, content.isStartedByMe]).toEqual(['first', false]);
  // The second was still in the reported list, so it moves up as soon as the first is gone.
  room.stop('first');
  expect([content.demonstrationId, content.isStartedByMe]).toEqual(['second', true]);

  content.openDialog();
  await content.startEmbeddedContent('https://a.example');
  // The running page is noticed before anything is sent, hence the empty list of requests.
  expect([content.error, room.requests]).toEqual(['room.demo.embeddedContentLimit', []]);
  content.closeDialog();
  expect(content.error).toBe(null);
});

test('a chosen board takes the place of my old one; a board of somebody else stays', async () => {
  const board = create(MiroBoard);
  const open = vi.fn<NonNullable<typeof miroBoardsPicker>['open']>();
  vi.stubGlobal('miroBoardsPicker', { open });
  room.loadCall(demo('miro'));
  await board.openBoard();
  // While somebody else's board is shown, the picker is not even opened.
  expect(open).not.toHaveBeenCalled();

  room.loadCall(demo('miro', 'me', 'mine'));
  await board.openBoard();
  open.mock.lastCall![0].success({ id: 'new', accessLink: 'a', viewLink: 'v', name: 'Plan' });
  // The old tile is still there when the start goes out. It is no obstacle, because its id is
  // noted as ended by this participant.
  await vi.waitFor(() => expect(room.requests).toEqual(['DELETE miro/stop/mine', 'POST miro/start']));
  room.stop('mine');
  room.start(demo('miro', 'anna', 'faster'));
  // Calls the same picker's callback again, now with Anna's board in the way: the count of
  // requests stays at 2.
  open.mock.lastCall![0].success({ id: 'new', accessLink: 'a', viewLink: 'v', name: 'Plan' });
  expect([board.error, room.requests.length]).toEqual(['room.demo.boardInUse', 2]);

  open.mock.lastCall![0].error(new Error('closed'));
  expect(board.error).toBe('errors.boardPickerError');
  vi.unstubAllGlobals();
});

test('what was being chosen in another room is not shown in this one', async () => {
  const [content, board] = [create(EmbeddedContent), create(MiroBoard)];
  const open = vi.fn<NonNullable<typeof miroBoardsPicker>['open']>();
  vi.stubGlobal('miroBoardsPicker', { open });
  content.openDialog();
  await board.openBoard();
  room.moveTo('another');
  // The picker was opened before the move, so its late choice must not begin a start here.
  open.mock.lastCall![0].success({ id: 'new', accessLink: 'a', viewLink: 'v', name: 'Plan' });
  expect([content.isDialogVisible, board.isStarting]).toEqual([false, false]);
  vi.unstubAllGlobals();
});

test('whoever starts a broadcast gets its link and key, and can end it later with another token', async () => {
  // Stands in for the browser's storage and outlives the store, which lets a later one read what
  // the first has written.
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  const broadcast = create(Broadcast);
  room.loadCall();
  room.answer = () => [500, {}];
  await broadcast.startBroadcast();
  expect([broadcast.error, broadcast.streamKey, stored.size]).toEqual(['room.demo.broadcastStartError', null, 0]);

  const privateMeta = { rtmpLink: 'rtmp://in.example', streamKey: 'secret' };
  room.answer = () => [200, { startedDemonstrationId: 'broadcast-1', privateMeta }];
  await broadcast.startBroadcast();
  expect(broadcast.isBroadcastInfoDlgVisible).toBe(true);
  // The stream key stays in memory and is not written to the storage.
  expect([...stored.values()].join()).not.toContain('secret');
  // The call may be loaded again before the service tells of the start.
  room.loadCall(demo('broadcast', 'me'));
  room.start(demo('broadcast', 'me'));
  expect([broadcast.hasInfo, broadcast.streamKey]).toEqual([true, 'secret']);

  // Acts as the page after a reload: a new room and a new store, with just the storage in common.
  const reloaded = new TestRoom();
  const later = new Broadcast(...reloaded.params);
  stores.push(later);
  reloaded.loadCall(demo('broadcast', 'somebody'));
  // The id 'broadcast-1' is known from the storage, so stopping is allowed although the starter's
  // id differs. The link and key are gone.
  expect([later.isStartedByMe, later.canStopBroadcast, later.hasInfo]).toEqual([false, true, false]);
  // The id 'another' was never stored, so nothing gives the right to stop it.
  reloaded.loadCall(demo('broadcast', 'somebody', 'another'));
  expect(later.canStopBroadcast).toBe(false);
  vi.unstubAllGlobals();
});
