/*
 * Tests a CapturedTrack together with its real NoiseSuppression, while the SoundCleaner behind
 * them is replaced by one that the tests run and break at will. Before each test a microphone is
 * captured, suppression is asked for and the track is published, which is what sets off the first
 * start. The tests then compare the track that goes out, the enabled flag of the microphone and
 * the order of the denoiser events.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CapturedTrack, type Publisher } from './CapturedTrack.ts';
import { Emitter } from './Emitter.ts';
import { type CleanerListener, SoundCleaner } from './SoundCleaner.ts';
import type { MediaClientEvents } from './types.ts';

// Vitest moves this above the imports, so that the code under test gets the mocked start as well.
vi.mock('./SoundCleaner.ts', () => ({ SoundCleaner: { start: vi.fn() } }));

const createSound = () =>
  Object.assign(new EventTarget(), {
    kind: 'audio',
    readyState: 'live',
    getSettings: () => ({}),
    enabled: true,
    // Only the state changes, which is how the tests see that a track was ended.
    stop() {
      this.readyState = 'ended';
    },
  }) as unknown as MediaStreamTrack;

/** One that begins when the test says so. */
class Cleaner {
  readonly track = createSound();
  readonly listenTo = vi.fn();
  isRunning = false;
  constructor(readonly listener: CleanerListener) {}
  run(isRunning: boolean) {
    // Set before the listener is told, because it looks at isRunning to choose between the clean
    // sound and the capture.
    this.isRunning = isRunning;
    this.listener.runningChanged();
  }
  stop() {
    this.track.stop();
  }
}

let cleaners: Cleaner[];
let events: string[];
let microphone: MediaStreamTrack;
let track: CapturedTrack;
const start = vi.mocked(SoundCleaner.start);
/**
 * A timer comes after the promise callbacks that are already waiting, so short chains of them have
 * run through by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(async () => {
  cleaners = [];
  events = [];
  start.mockReset().mockImplementation(async (listener) => {
    cleaners.push(new Cleaner(listener));
    return cleaners.at(-1) as unknown as SoundCleaner;
  });
  const observer = new Emitter<MediaClientEvents>();
  for (const name of ['initializing', 'enabled', 'fallback', 'failed'] as const) {
    // The initializing event comes twice, with true at the beginning and false at the end. The end
    // is noted under a name of its own.
    observer.on(`denoiser-${name}`, (payload) => events.push(payload === false ? 'initialized' : name));
  }
  microphone = createSound();
  const publisher = {
    observer,
    publish: async (published: CapturedTrack) => void (published.producerId = 'microphone'),
    sourceChanged: async () => {},
    announcePaused: async () => {},
  };
  const options = { label: 'microphone', mediaStreamTrack: microphone, constraints: {} } as const;
  track = new CapturedTrack(options, publisher as unknown as Publisher);
  await track.enableNoiseSuppression();
  await settle();
  // Suppression is wanted, but nobody can hear an unpublished microphone, so no cleaner may be
  // started yet.
  expect(start).not.toHaveBeenCalled();
  await track.publish();
});
afterEach(() => vi.unstubAllGlobals());

test('a microphone is heard as it is until its sound is clean, and whenever the browser holds that back', async () => {
  await vi.waitFor(() => expect(cleaners[0]?.listenTo).toHaveBeenCalledWith(microphone));
  const [cleaner] = cleaners as [Cleaner];
  // The cleaner is there but doesn't run yet, so the microphone itself still goes out.
  expect([track.mediaStreamTrack, events]).toEqual([microphone, ['initializing', 'initialized']]);
  for (const isRunning of [true, false, true]) {
    cleaner.run(isRunning);
    expect(track.mediaStreamTrack).toBe(isRunning ? cleaner.track : microphone);
  }

  const other = createSound();
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => ({ getTracks: () => [other] }) } });
  // With a running cleaner the outgoing track stays the same object; only what the cleaner listens
  // to is exchanged.
  await track.changeDevice('other');
  expect(cleaner.listenTo).toHaveBeenLastCalledWith(other);
  expect([track.mediaStreamTrack, microphone.readyState]).toEqual([cleaner.track, 'ended']);

  cleaner.listener.brokeDown(new Error('Out of memory'));
  await settle();
  expect([track.mediaStreamTrack, other.enabled, cleaner.track.readyState]).toEqual([other, true, 'ended']);
  // After the two events of the start come one for each of the two runs. Neither the interruption
  // nor the new device adds any.
  expect(events.slice(2)).toEqual(['enabled', 'enabled', 'failed']);
});

test('who is muted stays so, whatever becomes of the cleaning, and begins anew with it', async () => {
  await vi.waitFor(() => expect(cleaners[0]?.listenTo).toHaveBeenCalled());
  const [cleaner] = cleaners as [Cleaner];
  // At once; that the track pauses comes a moment later.
  track.mediaStreamTrack.enabled = false;
  // The clean sound is ready while the microphone is off. Changing over now must not make the
  // muted one heard.
  cleaner.run(true);
  expect([track.mediaStreamTrack, microphone.enabled]).toEqual([microphone, false]);
  track.mediaStreamTrack.enabled = true;
  cleaner.run(true);
  track.mediaStreamTrack.enabled = false;
  await track.pause();
  expect([track.mediaStreamTrack, microphone.enabled]).toEqual([microphone, false]);
  // A paused microphone is heard by nobody, so its cleaner is ended and not kept for later.
  await vi.waitFor(() => expect(cleaner.track.readyState).toBe('ended'));

  await track.resume();
  expect([track.mediaStreamTrack, microphone.enabled]).toEqual([microphone, true]);
  // Resuming starts a second cleaner; the ended one isn't used again.
  await vi.waitFor(() => expect(cleaners).toHaveLength(2));
});

test('of a switch that is pressed several times only the last press counts', async () => {
  await track.disableNoiseSuppression();
  await track.enableNoiseSuppression();
  await track.disableNoiseSuppression();
  await settle();
  // Even a cleaner that reports late that it runs must not change what goes out or cause an
  // enabled event.
  for (const cleaner of cleaners) cleaner.run(true);
  expect(track.mediaStreamTrack).toBe(microphone);
  // Holds for however many cleaners were made: each one has to be ended.
  expect(cleaners.map((cleaner) => cleaner.track.readyState)).toEqual(cleaners.map(() => 'ended'));
  expect(events).toEqual(['initializing', 'initialized', 'initializing', 'initialized']);
});

test.each([
  ['can not do it', () => Promise.resolve(undefined), 'fallback'],
  ['has no library', () => Promise.reject(new Error('404')), 'failed'],
])('where the browser %s, the microphone is heard as it is', async (_, answer, event) => {
  // Gets rid of the cleaner from the preparation, so that the next start meets the answer of this
  // case.
  await track.disableNoiseSuppression();
  await settle();
  events = [];
  start.mockImplementation(answer);
  await track.enableNoiseSuppression();
  // The start is reported as over before its outcome is told.
  await vi.waitFor(() => expect(events).toEqual(['initializing', 'initialized', event]));
  expect([track.mediaStreamTrack, microphone.enabled]).toEqual([microphone, true]);
});
