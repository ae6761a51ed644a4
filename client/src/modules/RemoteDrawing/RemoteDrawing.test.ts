import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { logger } from '../Telemetry/logger.ts';
import { RemoteDrawingInput } from './RemoteDrawingInput.ts';
import { RemoteDrawingStore } from './RemoteDrawingStore.ts';

beforeEach(() => {
  for (const level of ['info', 'error', 'warn'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
});
const stores: RemoteDrawingStore[] = [];
const answer = async () => ({});
afterEach(() => {
  for (const store of stores.splice(0)) store.dispose();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** One participant's side, with a shared file "pdf" and a screen "screen" of their own. */
function join(myId: string, kind: string | null = null) {
  const sent: object[] = [];
  const listeners: ((publication: { data: unknown }) => void)[] = [];
  const subscription = {
    state: 'subscribed',
    on: (event: string, listener: (publication: { data: unknown }) => void) =>
      event === 'publication' && listeners.push(listener),
    publish: async (event: object) => void sent.push(event),
    removeAllListeners: () => listeners.splice(0),
    unsubscribe: () => {},
  };
  const centrifuge = {
    getSubscription: () => null,
    createSubscription: () => subscription,
    removeSubscription: () => {},
  };
  const role = { remoteDrawingRole: 'none' };
  const room = observable(
    {
      id: 'room',
      spaceId: 'space',
      isRemoteDrawingAllowed: true,
      isConnectionLost: false,
      roomScreenAndCustomVideoTracks: [] as object[],
      roomEventBroker: { centrifuge },
      myPeer: {
        peerId: myId,
        name: myId,
        activePublishers: [{ label: 'custom-video', producerId: 'pdf' }],
        appDataStore: { latest: role },
        setRemoteDrawingRole: async (next: string) => void (room.isConnectionLost || (role.remoteDrawingRole = next)),
      },
    },
    {},
    { deep: false },
  );
  const participant = {
    screenTrackSharing: {
      videoTrack: { producerId: 'screen' },
      desktopScreenSharingKind: kind,
      setToggleError: vi.fn<(error: Error) => void>(),
    },
    pdfTrackSharing: { addListener: () => () => {} },
  };
  const api = {
    request: answer,
    accept: vi.fn<(request: object) => Promise<object>>(answer),
    reject: vi.fn<(request: object) => Promise<object>>(answer),
    finish: vi.fn(answer),
  };
  const store = new RemoteDrawingStore({ room, participant } as never, api as never);
  stores.push(store);
  return {
    store,
    room,
    participant,
    api,
    role,
    sent,
    hear: (data: object) => listeners.forEach((listener) => listener({ data })),
  };
}

const ask = (drawerId: string, demonstrationId = 'pdf') =>
  eventBus.post('remoteDrawingRequested', { hostId: 'host', drawerId, demonstrationId });
const granted = { hostId: 'host', drawerId: 'anna', demoId: 'pdf' };
const accept = (drawerId: string) =>
  eventBus.post('remoteDrawingAccepted', { hostId: 'host', drawerId, demonstrationId: 'pdf', p2pChannel: drawerId });

test('whoever shares is asked once by each, and not about what can not be drawn on', async () => {
  const { store, api } = join('host');
  ask('anna');
  ask('boris');
  expect(store.waitingForRemoteDrawing.map(({ drawerId }) => drawerId)).toEqual(['anna', 'boris']);
  ask('clara', 'screen');
  ask('vera', 'a file that is shared no more');
  ask('anna');
  await vi.waitFor(() => expect(store.waitingForRemoteDrawing).toHaveLength(1));
  expect(api.reject.mock.calls.map(([request]) => request)).toMatchObject([
    { drawerId: 'clara', reason: 'cant_draw_on_demonstration' },
    { drawerId: 'vera', reason: 'cant_draw_on_demonstration' },
    { drawerId: 'anna', reason: 'already_have_drawing_request' },
  ]);
});

test.each([
  ['the whole screen', 'screen', 'screen', 1],
  ['a region', 'region', 'screen', 1],
  ['a file beside the shared screen', 'screen', 'pdf', 0],
])('the overlay opens once for drawings on %s, however they were allowed', async (_, kind, demoId, times) => {
  const { store } = join('host', kind);
  const activateCanvas = vi.fn(async () => {});
  vi.stubGlobal('desktopRemoteDrawingApi', { activateCanvas });
  await store.giveDrawing({ hostId: 'host', drawerId: 'anna', demoId });
  expect(activateCanvas).toHaveBeenCalledTimes(times);
  ask('boris', demoId);
  ask('clara', 'pdf');
  await store.acceptDrawingRequestFor(store.waitingForRemoteDrawing);
  expect(activateCanvas).toHaveBeenCalledTimes(2 * times);
});

test('where nothing can be drawn on the screen, nobody is let, and the one who shares reads why', async () => {
  const { store, participant, api } = join('host', 'screen');
  const reason = new Error('nothing can lie over it');
  vi.stubGlobal('desktopRemoteDrawingApi', { activateCanvas: () => Promise.reject(reason) });
  await store.giveDrawing({ hostId: 'host', drawerId: 'anna', demoId: 'screen' });
  expect(participant.screenTrackSharing.setToggleError).toHaveBeenCalledWith(reason);
  ask('boris', 'screen');
  ask('clara', 'pdf');
  await store.acceptDrawingRequestFor(store.waitingForRemoteDrawing);
  expect(api.accept.mock.calls).toMatchObject([[{ drawerId: 'clara' }]]);
  expect(api.reject.mock.calls).toMatchObject([[{ drawerId: 'boris', reason: 'user_reject' }]]);
});

test('nobody is let draw on a screen whose share ends before the application answers', async () => {
  const { store, participant, api } = join('host', 'screen');
  const gift = { hostId: 'host', drawerId: 'anna', demoId: 'screen' };
  let answerLate = () => {};
  const activateCanvas = () => new Promise<void>((resolve) => (answerLate = resolve));
  vi.stubGlobal('desktopRemoteDrawingApi', { activateCanvas });
  const giving = store.giveDrawing(gift);
  expect(store.isGranted(gift)).toBe(false);
  participant.screenTrackSharing.desktopScreenSharingKind = null;
  answerLate();
  await giving;
  expect([store.isGranted(gift), api.accept.mock.calls]).toEqual([false, []]);
});

test('nobody draws here whom this participant did not let, or no longer lets', async () => {
  const { store, api, role } = join('host');
  accept('anna');
  expect(store.sessions).toEqual([]);
  ask('anna');
  const consent = store.acceptDrawingRequest(granted);
  await store.finishDrawing('anna');
  accept('anna');
  await consent;
  expect([store.sessions, role.remoteDrawingRole]).toEqual([[], 'none']);
  expect(api.finish).toHaveBeenCalledTimes(3);
});

test('the late answer to an end takes nothing from whoever may draw again since', async () => {
  const { store, role } = join('host');
  await store.giveDrawing(granted);
  accept('anna');
  const ending = store.finishDrawing('anna');
  eventBus.post('remoteDrawingFinish', { drawerId: 'anna' });
  const gift = store.giveDrawing(granted);
  accept('anna');
  await Promise.all([ending, gift]);
  expect([store.isDrawingActive(granted), role.remoteDrawingRole]).toEqual([true, 'host']);
});

test('a refusal ends the request that it answers, and nothing that came after it', async () => {
  const { store } = join('anna');
  const refuse = (demonstrationId?: string) =>
    eventBus.post('remoteDrawingRejected', { drawerId: 'anna', demonstrationId, reason: 'user_reject' });
  await store.requestDrawing({ ...granted, demoId: 'earlier' });
  await store.requestDrawing(granted);
  refuse('earlier');
  expect(store.isRemoteDrawingRequested(granted)).toBe(true);
  accept('anna');
  refuse();
  expect(store).toMatchObject({ isMeDrawer: true, error: null });

  await store.requestDrawing(granted);
  refuse();
  // It is told at once.
  expect(store.error).toMatchObject({ code: 'user_reject' });
  await vi.waitFor(() => expect(store.sessions).toEqual([]));
});

test.each([
  ['elsewhere before it', 'other', ['give', 'refuse']],
  ['right after it', 'pdf', ['refuse', 'give']],
] as const)('a refusal leaves drawing that is given %s', async (_, demonstrationId, steps) => {
  const { store, api } = join('anna');
  const news = {
    give: () => eventBus.post('remoteDrawingAccepted', { ...granted, demonstrationId, p2pChannel: 'anna' }),
    refuse: () => eventBus.post('remoteDrawingRejected', { drawerId: 'anna', reason: 'user_reject' }),
  };
  await store.requestDrawing(granted);
  let finish!: (answer: object) => void;
  api.finish.mockReturnValue(new Promise((resolve) => (finish = resolve)));
  for (const step of steps) news[step]();
  finish({});
  await vi.waitFor(() => expect(store.sessions).toMatchObject([{ demoId: demonstrationId, isActive: true }]));
  expect(store.activeTool).toBe('pencil');
});

test('only the drawer of a session is heard, only while it lasts, and only about the own drawing', async () => {
  const { store, role, hear } = join('host');
  const drawn: unknown[] = [];
  const post = vi.spyOn(eventBus, 'post');
  await store.giveDrawing(granted);
  accept('anna');
  await vi.waitFor(() => expect(role.remoteDrawingRole).toBe('host'));
  post.mockImplementation((topic, payload) => void drawn.push([topic, payload]));

  hear({ type: 'drawPaths', payload: { drawerId: 'boris', paths: [] } });
  hear({ type: 'drawPaths', payload: { drawerId: 'anna', demoId: 'other', paths: [] } });
  hear({ type: 'toString', payload: { drawerId: 'anna' } });
  hear(null as never);
  hear({ type: 'primitive', payload: { drawerId: 'anna', primitive: { type: 'line', data: null } } });
  hear({ type: 'mouseMove', payload: { drawerId: 'anna', x: '1', y: 1 } });
  expect(drawn).toEqual([]);
  const stroke = { paths: [{ x: 0, y: 0 }], strokeWidth: 0.1, strokeColor: '#000000', drawMode: true };
  const paths = [{ ...stroke, strokeColor: { toString: 1 } }, stroke];
  hear({ type: 'drawPaths', payload: { drawerId: 'anna', name: 'A'.repeat(10_000), paths } });
  hear({ type: 'deletePaths', payload: { drawerId: 'anna', notThis: true } });
  hear({ type: 'drawPaths', payload: { drawerId: 'anna', paths: [] } });
  expect(drawn).toMatchObject([
    ['drawPaths', { name: 'A'.repeat(200), paths: [stroke] }],
    ['deletePaths', { drawerId: 'anna', notThis: false }],
    ['drawPaths', { name: '', paths: [] }],
  ]);
  post.mockRestore();

  await store.finishDrawing('anna');
  hear({ type: 'drawPaths', payload: { drawerId: 'anna', paths: [] } });
  expect(drawn).toHaveLength(3);
  expect(role.remoteDrawingRole).toBe('none');
  expect(store.isDrawingErasable({ drawerId: 'anna' })).toBe(true);
  await store.deleteDrawerPaths({ drawerId: 'anna', notThis: false });
  expect(store.isDrawingErasable({ drawerId: 'anna' })).toBe(false);
});

test('who was let draws with the pencil at once, until it is over or forbidden', async () => {
  const drawer = join('anna');
  accept('anna');
  expect(drawer.store).toMatchObject({ activeTool: 'pencil', isSlotAnnotationsPanelVisible: true, isMeDrawer: true });
  eventBus.post('remoteDrawingFinish', { drawerId: 'anna' });
  await vi.waitFor(() => expect(drawer.store.isSlotAnnotationsPanelVisible).toBe(false));
  expect(drawer.store.activeTool).toBe('pointer');
  expect(drawer.api.finish).not.toHaveBeenCalled();
  accept('anna');
  eventBus.post('peerLeft', { peerId: 'host' });
  await vi.waitFor(() => expect(drawer.role.remoteDrawingRole).toBe('none'));

  const host = join('host');
  await host.store.giveDrawing(granted);
  accept('anna');
  expect(host.store.sessions).toHaveLength(1);
  runInAction(() => (host.room.isRemoteDrawingAllowed = false));
  await vi.waitFor(() => expect(host.store.sessions).toEqual([]));
  expect(host.api.finish).toHaveBeenCalled();
});

test('who joins the call anew has to ask again, and draws on with the tools of their own file', async () => {
  const [drawer, host] = [join('anna'), join('host')];
  await host.store.giveDrawing(granted);
  accept('anna');
  host.store.setSlotAnnotationsPanelVisible(true);
  for (const { room } of [drawer, host]) {
    const { myPeer } = room;
    runInAction(() => (room.myPeer = null as never));
    runInAction(() => (room.myPeer = myPeer));
  }
  expect(drawer.store).toMatchObject({ isMeDrawer: false, isSlotAnnotationsPanelVisible: false });
  expect([host.store.isGranted(granted), host.store.sessions]).toEqual([false, []]);
  expect(host.store.isSlotAnnotationsPanelVisible).toBe(true);
});

test('the others are told of what began or ended without a line once it is back', async () => {
  const { store, room, role } = join('anna');
  const change = async (step: () => unknown) => {
    runInAction(() => (room.isConnectionLost = true));
    await step();
    runInAction(() => (room.isConnectionLost = false));
    return role.remoteDrawingRole;
  };
  expect(await change(() => accept('anna'))).toBe('drawer');
  expect(await change(() => {})).toBe('drawer');
  expect(await change(() => store.finishDrawing('anna'))).toBe('none');
});

test.each([
  ['a guest who clears it keeps what is drawn on the own file', 'anna', 0],
  ['the one who shares clears the own file', 'host', 1],
])("a guest's drawing: %s", async (_, myId, erasedHere) => {
  const { store, sent } = join(myId);
  await store.giveDrawing(granted);
  accept('anna');
  const deleteDrawerPaths = vi.fn();
  store.attachPdfSketch({ deleteDrawerPaths } as never);
  await store.deleteDrawerPaths({ drawerId: 'anna', notThis: false });
  expect(sent).toMatchObject([{ type: 'deletePaths', payload: { drawerId: 'anna', demoId: 'pdf' } }]);
  expect(deleteDrawerPaths).toHaveBeenCalledTimes(erasedHere);
});

test('long strokes go out in pieces, strokes in progress only with what is new', async () => {
  vi.useFakeTimers();
  const { store, room, sent } = join('anna');
  accept('anna');
  let video: object | null = { clientWidth: 1000, clientHeight: 100, videoWidth: 1000, videoHeight: 100 };
  const input = new RemoteDrawingInput(
    { myPeer: room.myPeer, remoteDrawing: store } as never,
    { hostId: 'host', demoId: 'pdf' },
    () => video as HTMLVideoElement | null,
  );
  const takeCounts = () =>
    sent.splice(0).map((event) => (event as { payload: { paths: { paths: [] }[] } }).payload.paths[0]!.paths.length);

  input.drawPaths([stroke(2500), stroke(0)]);
  expect(takeCounts()).toEqual([1000, 1000, 500]);
  input.drawTempPaths([stroke(3)]);
  input.drawTempPaths([stroke(4)]);
  input.drawTempPaths([stroke(7)]);
  vi.advanceTimersByTime(1000);
  expect(takeCounts()).toEqual([3, 5]);

  input.drawPaths([stroke(7, 0.001)]);
  video = null;
  input.drawPaths([stroke(7, 0.001)]);
  expect(takeCounts(), 'close points are left out, and none when the tile has gone').toEqual([3, 7]);
});

const stroke = (count: number, step = 0.01) => ({
  paths: Array.from({ length: count }, (_, index) => ({ x: index * step, y: 0.5 })),
  strokeWidth: 0.01,
  strokeColor: '#f00',
  drawMode: true,
  startTimestamp: 1,
  endTimestamp: 0,
});
