/*
 * Runs the cloud recorder of a fresh RecordStore against the real event bus and a mocked record
 * API, and checks the status, flags and errors it ends up with. State reaches the recorder by two
 * ways: room events, mostly sent with `tell`, and the answers of the API mocks. Several mocks call
 * `tell` before they answer, which plays the race between an event and a pending request. The
 * clock is faked, because the recorder compares millisecond times to see whether an answer has
 * been overtaken.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import { logger } from '../Telemetry/logger.ts';
import type { RecordState } from './RecordState.ts';
import { RecordStore } from './RecordStore.ts';

const room = { roomId: 'room', spaceId: 'space' };
const api = {
  start: vi.fn(),
  pause: vi.fn(),
  resume: vi.fn(),
  stop: vi.fn(),
  getCurrentRecord: vi.fn(),
  checkSecret: vi.fn(),
};
const log = { info: vi.spyOn(logger, 'info'), error: vi.spyOn(logger, 'error') };

let store: RecordStore;
beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  vi.resetAllMocks();
  // The reset above also drops the silent implementations of the spies, so they are set again for
  // each test.
  for (const spy of Object.values(log)) spy.mockImplementation(() => {});
  store = new RecordStore(api as never);
});
afterEach(() => {
  // The recorder put itself on the shared bus when it was constructed. Left there, it would go on
  // handling the events of later tests.
  eventBus.unregister(store.cloudRoomRecorder);
  vi.useRealTimers();
});

const tell = (recordState: RecordState | undefined, fields: object = {}) => {
  // Each event gets a millisecond of its own; two updates at the same time would look like none to
  // a load that compares `lastStatusUpdateAt`.
  vi.advanceTimersByTime(10);
  // The start is 7000 in milliseconds. `fields` comes last, so a test can replace the id or the
  // dates.
  eventBus.post('roomRecord', { id: 'A', recordState, createdAt: 5000, startedAt: '1970-01-01T00:00:07Z', ...fields });
};

// The first state is taken unchecked, as no record is followed yet; later ones must be a valid
// next state. So `pending` after `recording` is ignored, while `failed` after `stopped` still
// counts.
test.each<[RecordState[], RecordState, string]>([
  [['recording', 'paused', 'recording'], 'recording', 'in_progress'],
  [['recording', 'pending'], 'recording', 'in_progress'],
  [['paused', 'new'], 'new', 'maintenance'],
  [['stopping', 'paused'], 'stopping', 'idle'],
  [['recording', 'stopped'], 'stopped', 'stopped'],
  [['stopped', 'failed'], 'failed', 'idle'],
  [['stopped', 'aborted'], 'stopped', 'stopped'],
  [['recording', 'aborted'], 'aborted', 'idle'],
  [['paused', 'deleted'], 'deleted', 'idle'],
])('a record that is told to be %j is %s', (states, status, shown) => {
  for (const state of states) tell(state);
  const { cloudRoomRecorder: recorder } = store;
  expect([recorder.status, store.state, recorder.isReady]).toEqual([status, shown, shown === 'idle']);
});

test('only a newer record takes the place of the one that is followed, and the state of the call always does', () => {
  const { cloudRoomRecorder: recorder } = store;
  const followed = () => [recorder.currentRecordId, recorder.status];
  tell('recording');
  expect(recorder.startedAt).toBe(7000);
  // Refused for its age: 5000 is not greater than the 5000 of A. The next one has no readable
  // date, and the third has no state, so its newer 9000 is not even looked at.
  tell('stopped', { id: 'B' });
  tell('stopped', { id: 'B', createdAt: 'never' });
  tell(undefined, { id: 'B', createdAt: 9000 });
  expect(followed()).toEqual(['A', 'recording']);
  tell('paused', { id: 'B', createdAt: 5001 });
  expect(followed()).toEqual(['B', 'paused']);

  // Without the field nothing is known and nothing changes. A record given here wins even with a
  // creation time of 1 against 5001, and null clears it.
  eventBus.post('currentStateSent', {});
  expect(followed()).toEqual(['B', 'paused']);
  eventBus.post('currentStateSent', { activeRecord: { id: 'A', state: 'recording', createdAt: 1 } });
  expect(followed()).toEqual(['A', 'recording']);
  eventBus.post('currentStateSent', { activeRecord: null });
  expect(followed()).toEqual([undefined, 'idle']);
});

test('a late answer does not take back what an event has told, unless it must', async () => {
  const { cloudRoomRecorder: recorder } = store;
  api.getCurrentRecord.mockImplementation(async () => {
    tell('paused');
    return { data: { id: 'A', state: 'recording', duration: 70 } };
  });
  // The event during the request moved `lastStatusUpdateAt`, so the answer is dropped.
  expect(await recorder.loadCurrentRecord(room)).toBe(null);
  expect(recorder.status).toBe('paused');
  // With force only the status is compared: it was paused before the request and still is, so the
  // answer is taken. In the next load it goes from recording to paused meanwhile, and the answer
  // is dropped again.
  await recorder.loadCurrentRecord(room, true);
  expect([recorder.status, recorder.duration]).toEqual(['recording', 70]);
  expect(await recorder.loadCurrentRecord(room, true)).toBe(null);
  expect(recorder.status).toBe('paused');
});

test('controls wait for the change that a command brings, which may come before its answer', async () => {
  const { cloudRoomRecorder: recorder } = store;
  api.start.mockResolvedValue({});
  api.pause.mockImplementation(async () => (tell('paused'), {}));
  const starting = recorder.startRecord(room);
  expect(recorder.isBusy).toBe(true);
  await starting;
  expect([recorder.isBusy, recorder.isAwaitingNewStatus]).toEqual([false, true]);
  tell('recording');
  expect(recorder.isAwaitingNewStatus).toBe(false);
  await recorder.pauseRecord(room);
  expect([recorder.status, recorder.isAwaitingNewStatus]).toEqual(['paused', false]);

  tell('recording');
  // The status is the same before and after, so only the count of changes, two higher by then,
  // shows that there is nothing left to wait for.
  api.pause.mockImplementation(async () => (tell('paused'), tell('recording'), {}));
  await recorder.pauseRecord(room);
  expect([recorder.status, recorder.isAwaitingNewStatus]).toEqual(['recording', false]);
});

test('who starts too late follows the recording that runs; other failures are told', async () => {
  const { cloudRoomRecorder: recorder } = store;
  api.start.mockResolvedValueOnce({ error: 'busy', errorDetails: { errorCode: 'already_recording' } });
  api.getCurrentRecord.mockResolvedValueOnce({ data: { id: 'A', state: 'recording' } });
  await recorder.startRecord(room);
  // The load resets the errors as it begins, and the failure is set after that. It stays in
  // `error`, but without a text for the user.
  expect([recorder.status, recorder.error, recorder.errorText]).toEqual(['recording', 'busy', null]);

  api.stop.mockResolvedValueOnce({ error: 'no' });
  await recorder.stopRecord(room);
  expect(recorder.errorText).toBe('records.failedToStopRecording');
  // A colleague was faster.
  for (const [command, status] of [
    ['pause', 'paused'],
    ['resume', 'recording'],
    ['stop', 'stopped'],
  ] as const) {
    // `setStatus` stands in for the event of the colleague's command. Pause and resume compare
    // with the status they want; stop has none and relies on the status being an ended one.
    api[command].mockImplementationOnce(async () => (recorder.setStatus(status), { error: 'no' }));
    await recorder[`${command}Record`](room);
    expect(recorder.errorText).toBeNull();
  }
  // Two ways to say that there is no record: a 404, and data without an id. Neither is a failure,
  // and the reset at the start of the load leaves the status idle.
  for (const nothing of [{ error: 'none', errorDetails: { status: 404 } }, { data: '' }]) {
    api.getCurrentRecord.mockResolvedValueOnce(nothing);
    await recorder.loadCurrentRecord(room);
    expect([recorder.status, recorder.errorText]).toEqual(['idle', null]);
  }
});

test('the tokens of the recorder are kept and not logged, and a refusal is no error', async () => {
  const { cloudRoomRecorder: recorder } = store;
  const page = { ...room, recordId: 'A', secret: 'hush' };
  api.checkSecret.mockResolvedValueOnce({ signalingToken: 'S', centrifugeToken: 'C' });
  expect([await recorder.checkSecret(page), recorder.signalingToken]).toEqual([true, 'S']);
  // axios recognises its errors by this flag, so a plain object will do.
  api.checkSecret.mockRejectedValueOnce({ isAxiosError: true, response: { status: 403 } });
  expect([await recorder.checkSecret(page), log.error.mock.calls, log.info.mock.calls]).toEqual([false, [], []]);
  api.checkSecret.mockRejectedValueOnce(new Error());
  expect([await recorder.checkSecret(page), log.error.mock.calls.length]).toEqual([false, 1]);
});
