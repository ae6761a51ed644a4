// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PlaybackSampleCollector } from './PlaybackSampleCollector.ts';
import type { RecordWatchIdentity, RecordWatchSample } from './recordWatch.ts';
import { RecordWatchHeartbeatSender } from './RecordWatchHeartbeatSender.ts';

// Failed sends and rejected beacons are logged on purpose here, so the logger is silenced.
vi.mock('../../Telemetry/logger.ts', () => ({ logger: { warn: vi.fn(), debug: vi.fn() } }));

/**
 * 230400 square pixels. Half of it, 115200, is still above the 57600 that is always enough.
 */
const wholePlayer = { visibleAreaPx: 640 * 360, playerAreaPx: 640 * 360 };

/** A player that stands where the test puts it. */
function createVideo(state: object = {}) {
  // The length has a fraction on purpose: samples are expected to report 60.
  const fields = { currentTime: 0, playbackRate: 1, readyState: 4, paused: false, seeking: false, duration: 60.4 };
  // A bare EventTarget is enough, and currentTime stays a plain field that play can write.
  return Object.assign(new EventTarget(), fields, state) as unknown as HTMLVideoElement;
}

/** Plays from one position to the next in so many milliseconds each. */
function play(steps: [mediaTime: number, afterMs: number][], { state = {}, playerVisibility = wholePlayer } = {}) {
  let now = 0;
  const collector = new PlaybackSampleCollector({ playerVisibility, now: () => now, onEnded() {} });
  const video = createVideo(state);
  collector.start(video);
  for (const [mediaTime, afterMs] of steps) {
    // The clock and the position move before the event, since the collector reads both while
    // handling it.
    now += afterMs;
    video.currentTime = mediaTime;
    video.dispatchEvent(new Event('timeupdate'));
  }
  return { collector, video, sample: collector.takeSample() };
}

// Thirty seconds of recording in 250 ms at normal pace is an anomaly, while half a second in 250
// ms fits a rate of 2. Half of the small player fails because 15000 is below 0.8 * 30000 = 24000.
test.each([
  [
    'a jump without a seek',
    [
      [0, 250],
      [30, 250],
    ],
    {},
    { bins: [0, 30], qualifiedBins: [0, 30], anomalyQuantaCount: 1 },
  ],
  [
    'double pace',
    [
      [0, 250],
      [0.5, 250],
      [1, 250],
    ],
    { state: { playbackRate: 2 } },
    { anomalyQuantaCount: 0, maxPlaybackRate: 2 },
  ],
  [
    'half a player that is large enough',
    [[1, 250]],
    { playerVisibility: { ...wholePlayer, visibleAreaPx: 320 * 360 } },
    { qualifiedBins: [1] },
  ],
  [
    'half a small player',
    [[1, 250]],
    { playerVisibility: { visibleAreaPx: 15_000, playerAreaPx: 30_000 } },
    { bins: [1], qualifiedBins: [] },
  ],
  ['a stall', [[1, 250]], { state: { readyState: 2 } }, { bins: [1], qualifiedBins: [] }],
] as [string, [number, number][], object, Partial<RecordWatchSample>][])('%s', (_, steps, place, expected) => {
  const { sample, collector } = play(steps, place);
  expect(sample).toMatchObject({ durationSec: 60, backgroundSec: 0, ...expected });
  // Taking a sample uses it up: with nothing played since, there is none.
  expect(collector.takeSample()).toBeNull();
});

test('a hidden page plays in the background, unless the video has a window of its own', () => {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  const steps: [number, number][] = [
    [0, 1000],
    [1, 1000],
    [2, 1000],
  ];
  // Three updates one second apart enclose two seconds, hence 2 and not 3.
  expect(play(steps).sample).toMatchObject({ bins: [0, 1, 2], qualifiedBins: [], backgroundSec: 2 });
  expect(play(steps, { state: { webkitDisplayingFullscreen: true } }).sample).toMatchObject({
    qualifiedBins: [0, 1, 2],
    backgroundSec: 0,
  });
  // Gives the real visibilityState back to the tests that follow.
  vi.restoreAllMocks();
});

const sampleOf = (bin: number) => ({ bins: [bin] }) as RecordWatchSample;

// Hooks hold for the whole file, so the tests above run with fake timers too.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('reports that did not get through come first the next time; without somebody who watches nothing is taken', async () => {
  // Read through a closure, so the assignment further down takes effect at the next tick.
  let identity: RecordWatchIdentity | null = null;
  const samples = [sampleOf(1), sampleOf(2), sampleOf(3)];
  const transport = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(undefined);
  const beaconTransport = vi.fn(() => true);
  const getSample = () => samples.shift() ?? null;
  const sender = new RecordWatchHeartbeatSender({ getIdentity: () => identity, getSample, transport, beaconTransport });
  sender.setSessionContext({ viewSessionId: 'view' });
  sender.start();

  await vi.advanceTimersByTimeAsync(15_000);
  // The first tick found no identity and did not even ask for a sample.
  expect(samples).toHaveLength(3);
  identity = { recordId: 'record' } as RecordWatchIdentity;
  // Two ticks: the first takes sample 1 and fails, the second takes sample 2 and sends both. The
  // numbers begin at 1 because the tick without an identity did not count.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(transport.mock.calls[1]![0]).toMatchObject([
    { recordId: 'record', viewSessionId: 'view', bins: [1], seq: 1 },
    { bins: [2], seq: 2 },
  ]);

  // Collects the third sample by itself. The first two were delivered by the second request, so
  // the beacon carries only this one.
  window.dispatchEvent(new Event('pagehide'));
  expect(beaconTransport.mock.calls).toMatchObject([[[{ bins: [3], seq: 3 }]]]);
  sender.stop();
  // Gives a timer that was still running something to send; four more intervals pass without a
  // third request.
  samples.push(sampleOf(4));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(transport).toHaveBeenCalledTimes(2);
});
