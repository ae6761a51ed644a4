// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PlaybackEventExtended, PlaybackJoinResult } from '#modules/Api/families/PlaybackEventsApi.ts';
import { autowebinarHolder } from '#modules/Event/Autowebinar.ts';
import { EventStore } from '#modules/Event/EventStore.ts';
import type { RootStore } from '#modules/Root/RootStore.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { EventVideoPlayer } from './EventVideoPlayer.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
/**
 * Hoisted because `vi.mock` is lifted above the imports, and its factory refers to this object.
 */
const platform = vi.hoisted(() => ({ isIOS: false }));
vi.mock('#shared/clientInfo.ts', async (original) => ({
  ...(await original<object>()),
  // A getter, so each read sees the present flag and a test can change it after the modules were
  // imported.
  get isIOS() {
    return platform.isIOS;
  },
}));
// Tells React that updates are wrapped in `act` here; without it React warns.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.stubGlobal('MediaError', { MEDIA_ERR_NETWORK: 2, MEDIA_ERR_SRC_NOT_SUPPORTED: 4 });
// The `readyState` values told below are measured against these: 1 knows only the length, 4 can
// play.
Object.assign(HTMLMediaElement, { HAVE_NOTHING: 0, HAVE_FUTURE_DATA: 3 });

const start = Date.UTC(2026, 0, 1);
const second = 1000;
let root: Root;
let video: HTMLVideoElement;

// The clock stands ten seconds after `start`, so a showing is at second 10 when a test opens it.
beforeEach(() => vi.useFakeTimers({ now: start + 10 * second }));
// Unmounting comes before the real timers return, so that cleanup still meets the fake timers it
// has to clear.
afterEach(() => {
  act(() => root.unmount());
  platform.isIOS = false;
  vi.useRealTimers();
});

/** Shows the player to somebody who came ten seconds after the beginning. */
function open(type: PlaybackEventExtended['type'], isJoinByAlias = false, mediaUrl = 'https://files.test/video') {
  const participantStore = { canModerateSpace: false };
  const metrics = { getUserInfo: () => ({}) };
  const eventStore = new EventStore({ participantStore, metrics } as unknown as RootStore);
  const rootStore = { eventStore, participantStore, metrics };
  eventStore.setPlaybackEvent({ id: 'E', type } as PlaybackEventExtended);
  eventStore.setIsJoinByAlias(isJoinByAlias);
  const startDate = new Date(start).toISOString();
  eventStore.setJoinResult({ id: 'session', mediaUrl, startDate } as PlaybackJoinResult);

  const page = document.createElement('div');
  root = createRoot(page);
  act(() =>
    root.render(
      <StoresContext value={{ ...rootStore, rootStore } as never}>
        <MemoryRouter>
          <EventVideoPlayer />
        </MemoryRouter>
      </StoresContext>,
    ),
  );
  video = page.querySelector('video')!;
  // An empty `played` has length 0, which reads as a video that has not been played yet.
  tell('loadedmetadata', { paused: true, played: [], ended: false, error: null, duration: 240, readyState: 4 });
  // Both mocks answer with the event a browser would send. `load` also clears the error and
  // returns to second 0, so a position that survives it was put back by the player.
  vi.spyOn(video, 'play').mockImplementation(async () => tell('play', { paused: false, played: [1] }));
  vi.spyOn(video, 'load').mockImplementation(() => tell('emptied', { paused: true, error: null, currentTime: 0 }));
  return { getPrompt: () => page.querySelector('button') };
}

/** What the browser says of the video, and by which event. */
function tell(event: string, state: object = {}) {
  // Own properties hide the built-in ones. `writable` lets the player set `currentTime`, and
  // `configurable` lets the next call define the same name again. All are in place before the
  // event goes out, so a handler sees the whole new state.
  for (const [name, value] of Object.entries(state)) {
    Object.defineProperty(video, name, { value, configurable: true, writable: true });
  }
  act(() => void video.dispatchEvent(new Event(event)));
}

/**
 * The async variant also lets promises settle between timers, which retries and renewals depend
 * on.
 */
const pass = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * second));

// Play begins at second 10 and three seconds pass while it is stopped, so the tap resumes at 13
// and not at 10. A pause at the end of the film brings no button.
test('a showing that was stopped from outside goes on by a tap, where the others are', async () => {
  const { getPrompt } = open('webinar');
  await video.play();
  expect(video.currentTime).toBe(10);
  tell('pause', { paused: true });
  await pass(3);
  act(() => getPrompt()!.click());
  expect([video.paused, video.currentTime, getPrompt()]).toEqual([false, 13, null]);

  tell('pause', { paused: true, ended: true });
  await pass(3);
  expect(getPrompt()).toBeNull();
});

// Ten seconds pass before the press and the position is still 0: a record does not follow the
// clock.
test('a published record starts at its beginning, and stays paused without a button over its controls', async () => {
  const { getPrompt } = open('conference', true);
  await pass(10);
  act(() => getPrompt()!.click());
  expect([video.paused, video.currentTime]).toEqual([false, 0]);
  tell('pause', { paused: true });
  await pass(3);
  expect(getPrompt()).toBeNull();
});

// Opened at second 10, the showing is 5 + 55 seconds further when the line returns, hence 70; a
// record keeps its 30.
test.each([
  ['a showing goes on where the others are', 'webinar', false, 70],
  ['a record goes on where it stood', 'record', false, 30],
  ['a record that was paused stays so', 'record', true, 30],
] as const)('when the line is back, %s', async (_, type, isPaused, expected) => {
  open(type, type === 'record');
  await video.play();
  // The error comes before the pause, so `paused` at this moment tells whether the viewer had
  // stopped the video; the later pause must not count as theirs.
  tell('error', { currentTime: 30, paused: isPaused, error: { code: MediaError.MEDIA_ERR_NETWORK } });
  tell('pause', { paused: true });
  await pass(5);
  tell('error', { error: { code: MediaError.MEDIA_ERR_SRC_NOT_SUPPORTED } });
  await pass(55);
  expect(video.load).toHaveBeenCalledTimes(2);
  tell('loadedmetadata');
  expect([video.paused, video.currentTime]).toEqual([isPaused, expected]);
  // Once the video has loaded, no further try may follow.
  await pass(10);
  expect(video.load).toHaveBeenCalledTimes(2);
});

// The address ends at second 600 and the clock jumps to 700 without firing a timer, so only the
// player's own look at the time can notice. The renewal is held open until `end(true)`, which lets
// the old address fail in between.
test('one press plays a record on whose address has ended, also when the old one fails just then', async () => {
  const renewal = vi.spyOn(EventStore.prototype, 'refreshMediaUrl');
  let end = (_isRenewed: boolean) => {};
  renewal.mockReturnValue(new Promise((resolve) => (end = resolve)));
  open('record', true, `https://files.test/video?Expires=${start / second + 600}`);
  // The computer has slept, and its timers with it.
  vi.setSystemTime(start + 700 * second);
  tell('timeupdate', { currentTime: 30 });
  await video.play();
  tell('pause', { paused: true });
  tell('error', { error: { code: MediaError.MEDIA_ERR_NETWORK } });
  end(true);
  await pass(1);
  tell('loadedmetadata', { error: null });
  expect([video.paused, video.currentTime]).toEqual([false, 30]);
  renewal.mockRestore();
});

// The showing opens at 10 and can play two seconds later, hence 12. Then 8 + 10 seconds of
// renewals, 5 for the lost line and 2 until it can play make 37.
test.each([
  ['a showing begins, and goes on, where the others are', 'webinar', 12, 37],
  ['a record goes on where it stood', 'record', 0.1, 30],
] as const)('on an iPhone, which forgets a place that is set too early, %s', async (_, type, first, last) => {
  platform.isIOS = true;
  const sign = () => `https://files.test/video?Expires=${Date.now() / second + 70}`;
  const renewal = vi.spyOn(EventStore.prototype, 'refreshMediaUrl').mockImplementation(async function (
    this: EventStore,
  ) {
    this.setJoinResult({ ...this.joinResult!, mediaUrl: sign() });
    return true;
  });
  open(type, type === 'record', sign());
  // Both times it stands at its first picture.
  const learnLength = () => tell('loadedmetadata', { readyState: 1, currentTime: 0.1 });
  // Telling 0.1 again overwrites any position set since `loadedmetadata`, which is how the
  // forgetting is played out.
  const begin = () => tell('canplay', { readyState: 4, currentTime: 0.1 });
  learnLength();
  await video.play();
  await pass(2);
  begin();
  expect(video.currentTime).toBe(first);

  tell('timeupdate', { currentTime: 30 });
  const replay = vi.spyOn(autowebinarHolder.getInstance(), 'setPlayerTime');
  // The second address comes before the film of the first one can play, and then the line is lost.
  for (const wait of [8, 10]) {
    await pass(wait);
    video.load();
    learnLength();
    tell('timeupdate');
  }
  expect(renewal).toHaveBeenCalledTimes(2);
  tell('error', { error: { code: MediaError.MEDIA_ERR_NETWORK } });
  await pass(5);
  learnLength();
  await pass(2);
  begin();
  expect([video.paused, video.currentTime]).toEqual([false, last]);
  // The chat did not go back to the beginning meanwhile.
  expect(Math.min(...replay.mock.calls.flat())).toBeGreaterThan(10 * second);
  // The spy sits on the prototype that all stores share, so it would reach into the next test.
  renewal.mockRestore();
});

// Only the mock of `load` clears the error here, and it also pauses; the final state therefore
// shows that the press loaded first and played afterwards.
test('a video that never loaded is asked for again only by a press', async () => {
  const { getPrompt } = open('webinar');
  tell('error', { error: { code: MediaError.MEDIA_ERR_SRC_NOT_SUPPORTED } });
  await pass(20);
  expect(video.load).not.toHaveBeenCalled();
  act(() => getPrompt()!.click());
  expect([video.error, video.paused]).toEqual([null, false]);
});
