/*
 * Runs one Metrics object over stub stores and a fake clock, and reads what reaches the stubbed
 * analytics client. The object, the stores and the mocks are shared by the tests, so a test that
 * changes a store puts it back, and one that expects no call clears the mock first where earlier
 * tests have used it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import type { RootStore } from '../Root/RootStore.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { logger } from './logger.ts';
import { Metrics } from './Metrics.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  // Comes before the real timers return, so that the interval is cleared on the fake clock that
  // made it.
  metrics.stop();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const sendMetrics = vi.fn();
const sendEventMetrics = vi.fn();
const sendEvent = vi.fn(async () => ({ data: {} }));
const eventStore = { isEventInfoFetched: false, playbackEvent: null as object | null, joinResult: null };
/**
 * An object of its own, so that a test can take the call's id away and roomStore sees it.
 */
const calls = { callId: 'call' as string | undefined };
const roomStore = { id: 'room', spaceId: 'space', type: 'lesson', roleInRoom: 'role', myPeer: null, calls };
const participantStore = { id: 'me', clientUniqueId: 'client', name: 'Anna', participantInfo: {} };
const authStore = { accessTokenDecoded: {}, tokenGroupId: undefined };
const analytics = { sendMetrics, sendEventMetrics, sendEvent };
const stores = { authStore, eventStore, participantStore, roomStore, userStore: {}, spaceStore: {}, paymentStore: {} };
/**
 * The spread copies references, so later changes to eventStore and calls reach the object under
 * test.
 */
const metrics = new Metrics({ ...stores, pelQuintAnalyticsApiClient: { analytics } } as unknown as RootStore);

const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);
const lastReport = () => sendMetrics.mock.lastCall![0];
const hear = (volume: number) => eventBus.post(CallEvent.MyPeerAudioVolumeChanged, { volume });
const demo = (isMyDemo: boolean) => eventBus.post(CallEvent.StartDemo, { isMyDemo, demoType: 'board' });

test('every report accounts for its 20 seconds', () => {
  metrics.start();
  pass(20);
  const quiet = { onlineDuration: 20, onlineDurationWithActiveTab: 20, activeCameraDuration: 0 };
  expect(lastReport()).toMatchObject({ ...quiet, activeMicrophoneDuration: 0, callId: 'call', userName: 'Anna' });
  // Without a demo the field is left out rather than sent empty.
  expect(lastReport()).not.toHaveProperty('demoDurations');

  pass(5);
  metrics.trackCameraInUse(true);
  pass(3);
  // Repeating the same state must not restart the count: the camera is on from second 5 to 20,
  // which makes 15. The tab is left at second 8, and the demo runs from 12, for 8 seconds.
  metrics.trackCameraInUse(true);
  metrics.trackTabSwitch(false);
  pass(4);
  demo(true);
  pass(8);
  expect(lastReport()).toMatchObject({
    activeCameraDuration: 15,
    onlineDurationWithActiveTab: 8,
    demoDurations: { board: 8 },
  });

  // Camera and demo carry over the border between reports, so this period begins with 4 seconds of
  // both.
  pass(4);
  metrics.trackCameraInUse(false);
  eventBus.post(CallEvent.StopDemo, { isMyDemo: true, demoType: 'board' });
  // Somebody else's demo, which must not be counted.
  demo(false);
  pass(16);
  expect(lastReport()).toMatchObject({ activeCameraDuration: 4, onlineDurationWithActiveTab: 0 });
  expect(lastReport().demoDurations).toEqual({ board: 4 });
  // The sums cover three periods: 3 × 20 seconds online, and 8 + 4 seconds of the board.
  expect(metrics.collectedMetrics).toMatchObject({ onlineDuration: 60, demoDurations: { board: 12 } });

  metrics.stop();
  sendMetrics.mockClear();
  pass(100);
  expect(sendMetrics).not.toHaveBeenCalled();
});

test('short pauses belong to speaking', () => {
  metrics.start();
  hear(3);
  pass(4);
  hear(0);
  pass(4);
  hear(2);
  pass(2);
  hear(0);
  pass(10);
  // Sound is heard from 0 to 4 and from 8 to 10. The expected 15 takes in the pause of 4 seconds
  // and 5 more after the last sound.
  expect(lastReport().activeMicrophoneDuration).toBe(15);
});

test('reactions and messages are counted once, those from before the call too', () => {
  // Sent before start(), which must keep them for the first report.
  for (const reactionType of ['heart', 'heart', 'fire'] as const)
    metrics.trackReaction({ roomAlias: '', reactionType });
  metrics.trackSentChatMessage('alias');
  metrics.start();
  pass(20);
  expect(lastReport()).toMatchObject({ heartCount: 2, fireCount: 1, reactionsCount: 3, chatMessagesCount: 1 });
  pass(20);
  expect(lastReport()).toMatchObject({ heartCount: 0, fireCount: 0, reactionsCount: 0, chatMessagesCount: 0 });
});

test('without a known call nothing is sent, and the next period tries again', () => {
  const log = vi.spyOn(logger, 'error').mockImplementation(() => {});
  // Calls from earlier tests are still in the mock and would fail the check below.
  sendMetrics.mockClear();
  calls.callId = undefined;
  metrics.start();
  pass(20);
  expect(sendMetrics).not.toHaveBeenCalled();
  expect(log.mock.lastCall![1]).toMatchObject({ missingFields: ['callId'] });
  // The interval was not stopped by the failed report, so giving the id back is enough.
  calls.callId = 'call';
  pass(20);
  expect(sendMetrics).toHaveBeenCalledOnce();
});

test('who watches a recorded event reports the event, its campaign and no devices', () => {
  // The term decodes to a lone percent sign, and the report is expected to leave it out.
  const search = '?utm_source=mail&utm_partner_id=7&utm_term=%25';
  vi.stubGlobal('location', { search });
  vi.stubGlobal('document', { referrer: 'https://site.example/a?code=secret', addEventListener() {} });
  eventStore.isEventInfoFetched = true;
  eventStore.playbackEvent = { id: 'event', playbackId: 'video', spaceId: 'its space', type: 'live' };
  metrics.trackJoinEvent();
  // The referrer loses its query, and the code in it, before it is sent.
  expect(sendEventMetrics.mock.lastCall![0]).toMatchObject({ referer: 'https://site.example/a', playbackId: 'video' });

  // start() calls stop(), which would look for removeEventListener on the stub above; without a
  // document both skip the listener.
  vi.stubGlobal('document', undefined);
  metrics.start();
  pass(20);
  const report = sendEventMetrics.mock.lastCall![0];
  expect(report).toMatchObject({ utmSource: 'mail', utmPartner: '7', playbackEventId: 'event', spaceId: 'its space' });
  // The camera field is absent, not 0, for the viewer of a recorded event.
  for (const field of ['utmTerm', 'activeCameraDuration']) expect(report).not.toHaveProperty(field);
  eventStore.isEventInfoFetched = false;
  eventStore.playbackEvent = null;
});

test('single events: unknown ones and those from nowhere stay here', async () => {
  const log = vi.spyOn(logger, 'warn').mockImplementation(() => {});
  const payment = { amount: 5, currency: undefined, announcementId: 'banner' };
  // 'constructor' is inherited by plain objects, so a lookup that is not limited to own keys would
  // take it for a known state.
  metrics.trackProdamusPaymentEvent({ ...payment, type: 'constructor' });
  expect(await metrics.trackOnboardingEvent({ type: 'other' as never })).toBeUndefined();
  expect(log).toHaveBeenCalledTimes(2);
  // joinResult is null as well, so there is no session to report from.
  calls.callId = undefined;
  metrics.trackProdamusPaymentEvent({ ...payment, type: 'waiting' });
  expect(sendEvent).not.toHaveBeenCalled();

  calls.callId = 'call';
  metrics.trackProdamusPaymentEvent({ ...payment, type: 'waiting' });
  const sent = { event: 'announcement.prodamus.wait', sessionId: 'call', meetingId: 'room', valueNum: 5 };
  expect(sendEvent).toHaveBeenLastCalledWith(expect.objectContaining(sent));
  await metrics.trackOnboardingEvent({ type: 'onboarding.start', durationInSeconds: 0 });
  // A duration of 0 is dropped, which leaves meta empty and therefore undefined.
  expect(sendEvent).toHaveBeenLastCalledWith(expect.objectContaining({ meta: undefined, meetingType: 'conference' }));
});
