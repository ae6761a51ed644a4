// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import { eventBus } from '../Bus/eventBus.ts';
import { logger } from '../Telemetry/logger.ts';
import { RecordBroadcast } from './RecordBroadcast.ts';
import type { RecordState } from './RecordState.ts';

/**
 * The secret is a word that can be searched for: it must turn up neither in the logged calls nor
 * in localStorage.
 */
const settings = { rtmpUrl: 'rtmp://a', rtmpSecret: 'hush' };
const room = { id: 'room', spaceId: 'space', calls: { callId: 'call-1' } };
/**
 * Nothing updates these flags by itself. The tests set them by hand, and `beforeEach` puts them
 * back, since all tests share the objects.
 */
const cloudRoomRecorder = { isReady: true, stopRecord: vi.fn() };
const recorder = { isRecording: false, cloudRoomRecorder };
const start = vi.spyOn(pelQuintApiClient.recordBroadcast, 'start');
const log = vi.spyOn(logger, 'error').mockImplementation(() => {});

const create = () => new RecordBroadcast(room as never, recorder as never, { canUseRecordBroadcasting: true });
const tell = (recordState: RecordState) => eventBus.post('roomStreaming', { recordState });

let broadcast: RecordBroadcast;
beforeEach(() => {
  // Must come before `create`, or the new instance could find an address that an earlier test has
  // saved.
  localStorage.clear();
  vi.clearAllMocks();
  start.mockResolvedValue({} as never);
  recorder.isRecording = false;
  cloudRoomRecorder.isReady = true;
  broadcast = create();
});
afterEach(() => {
  eventBus.unregister(broadcast);
  // Only one test fakes the timers, but restoring them here also covers the case that it fails
  // halfway.
  vi.useRealTimers();
});

test('the status follows the service, also when its event is faster than its answer', async () => {
  await broadcast.startBroadcast('u', 'k');
  expect([broadcast.status, broadcast.canStart]).toEqual(['pending', false]);
  tell('uploading');
  expect(broadcast.status).toBe('pending');
  tell('recording');
  expect(broadcast.isStartedByMe).toBe(true);
  // With another address: it goes on, and no event tells of that.
  await broadcast.startBroadcast('v', 'k');
  // The mock accepts the second start and no event follows. Were the status pending again, it
  // would stay so and the broadcast could not be stopped.
  expect(broadcast.canStop).toBe(true);
  vi.spyOn(pelQuintApiClient.recordBroadcast, 'stop').mockResolvedValueOnce({} as never);
  await broadcast.stopBroadcast();
  expect(broadcast.status).toBe('pending');
  tell('failed');
  expect([broadcast.status, broadcast.canStart]).toEqual(['stopped', true]);

  // The event comes before the answer, and the start must still count as one's own.
  start.mockImplementationOnce(async () => (tell('recording'), {}) as never);
  await broadcast.startBroadcast('u', 'k');
  expect(broadcast.isStartedByMe).toBe(true);
  tell('failed');
  // The failure told just before must be forgotten by the time the request goes out. The new one
  // arrives ahead of the answer, which may not turn the status back to pending.
  start.mockImplementationOnce(async () => {
    expect(broadcast.hasFailed).toBe(false);
    tell('failed');
    return {} as never;
  });
  await broadcast.startBroadcast('u', 'k');
  expect([broadcast.status, broadcast.canStart, broadcast.hasFailed]).toEqual(['stopped', true, true]);
});

test('a refused start is told, without the key', async () => {
  // The error carries the request settings, secret included, so logging it whole would give the
  // key away.
  start.mockResolvedValueOnce({ error: 'no', errorDetails: { originalError: { config: settings } } } as never);
  await broadcast.startBroadcast(settings.rtmpUrl, settings.rtmpSecret);
  expect([broadcast.status, broadcast.errorText]).toEqual(['idle', 'records.broadcast.startError']);
  expect(JSON.stringify(log.mock.calls)).not.toContain('hush');
});

test('a running recording ends first; without its end nothing starts, which is told', async () => {
  vi.useFakeTimers();
  recorder.isRecording = true;
  await broadcast.startBroadcast('u', 'k');
  expect(cloudRoomRecorder.stopRecord).toHaveBeenCalledOnce();
  expect(start).toHaveBeenCalledOnce();

  broadcast.reset();
  // From here on the recording does not end.
  cloudRoomRecorder.isReady = false;
  // Not awaited at once: the wait for the end runs on the faked clock, which has to be moved
  // first.
  const starting = broadcast.startBroadcast('u', 'k');
  await vi.advanceTimersByTimeAsync(5000);
  await starting;
  // The one call is that of the first start; the second gave up within the 5000 ms and is no
  // longer busy.
  expect([start.mock.calls.length, broadcast.isBusy]).toEqual([1, false]);
  expect(broadcast.errorText).toBe('records.broadcast.startError');
});

test('who is in another room when the recording has ended does not send that one out, and reads so', async () => {
  recorder.isRecording = true;
  // The room changes while the start waits for the recording to stop.
  cloudRoomRecorder.stopRecord.mockImplementationOnce(async () => void (room.id = 'group'));
  await broadcast.startBroadcast('u', 'k');
  // Put back before the check, so that a failure here does not leave the wrong id to later tests.
  room.id = 'room';
  expect([start.mock.calls, broadcast.errorText]).toEqual([[], 'records.broadcast.startError']);
});

test('the address is remembered for the call, the key only by the page', () => {
  broadcast.saveBroadcastSettingsForActiveCall(settings);
  expect(broadcast.hasSavedSettings).toBe(true);
  expect(JSON.stringify({ ...localStorage })).not.toContain('hush');
  // So whoever comes later hears that it runs.
  eventBus.post('currentStateSent', { activeStreaming: { callId: 'call-1' } });
  expect(broadcast.isStarted).toBe(true);
  expect(broadcast.savedSettings).toMatchObject(settings);

  // A second instance plays the reloaded page: it shares localStorage with the first, but not its
  // memory. So it gets the address back without the key, which is not enough to count as saved
  // settings.
  const reloaded = create();
  reloaded.setBroadcastInfo({ callId: 'call-1' });
  expect([reloaded.savedSettings?.rtmpUrl, reloaded.hasSavedSettings]).toEqual(['rtmp://a', false]);
  // What was saved belongs to call-1 and is not offered for another call.
  reloaded.setBroadcastInfo({ callId: 'call-2' });
  expect(reloaded.savedSettings).toBe(null);

  // An entry that does hold the key is still used, but once it has been read the key is gone from
  // storage.
  localStorage.setItem(reloaded.localStorageKey, JSON.stringify({ callId: 'call-3', ...settings }));
  reloaded.setBroadcastInfo({ callId: 'call-3' });
  expect(reloaded.hasSavedSettings).toBe(true);
  expect(localStorage.getItem(reloaded.localStorageKey)).not.toContain('hush');
  // `afterEach` knows only `broadcast`, so this instance has to leave the bus here.
  eventBus.unregister(reloaded);
});
