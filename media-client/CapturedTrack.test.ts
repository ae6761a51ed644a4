/*
 * Drives CapturedTrack through pausing, resuming, changing device, replacement, effects and
 * ending, without real devices. The stubbed getUserMedia stays pending until a test hands a
 * Capture to `open`, so a test can act between the request for a device and its arrival. Many
 * tests then compare the readyState of the captures involved, which shows whether one was left
 * running or stopped too early. Stubs and fake timers are undone after each test, and `open` is
 * cleared before each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CapturedTrack, type Publisher } from './CapturedTrack.ts';

/** A device that opens when the test says so. */
class Capture extends EventTarget {
  readonly kind = 'video';
  readyState = 'live';
  enabled = true;
  /**
   * Empty, so the code under test can't learn a device id from the capture, only from its
   * constraints.
   */
  getSettings = () => ({});
  /**
   * As in browsers, stop() sends no 'ended' event. An 'ended' that a test hears was therefore
   * dispatched by the code under test.
   */
  stop() {
    this.readyState = 'ended';
  }
}

/**
 * Set synchronously by each call of getUserMedia, so undefined means that no device has been asked
 * for yet. A second request replaces it, and the first can then no longer be answered.
 */
let open: ((capture: Capture) => void) | undefined;
beforeEach(() => {
  open = undefined;
  const getUserMedia = () => new Promise((resolve) => (open = (capture) => resolve({ getTracks: () => [capture] })));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Holds only what every test may need. Tests that need `forget` or `kits` spread this object and
 * add them.
 */
const publisher = { sourceChanged: async () => {}, announcePaused: async () => {} } as unknown as Publisher;

test.each([
  ['goes on again', (track: CapturedTrack) => track.pause().then(() => track.resume())],
  ['moves to another device', (track: CapturedTrack) => track.changeDevice('other')],
])('a track that ends while it %s leaves no device open', async (_, change) => {
  const mediaStreamTrack = new Capture() as unknown as MediaStreamTrack;
  const options = { label: 'camera', mediaStreamTrack, constraints: {}, stopTrackOnPause: true } as const;
  const track = new CapturedTrack(options, publisher);
  const changed = change(track);
  // The first row asks for a device only after its pause has settled, so `open` isn't there at
  // once.
  await vi.waitFor(() => expect(open).toBeDefined());
  track.end();
  const late = new Capture();
  // The device arrives after end(). Nothing else holds this capture, so the track itself has to
  // stop it as well as reject the change.
  open!(late);
  await expect(changed).rejects.toThrow();
  expect(late.readyState).toBe('ended');
});

test('a microphone that Safari has silenced sounds again after "off" and "on"', async () => {
  // Extends the stubbed navigator, which is dropped after the test, so other tests don't see this
  // vendor.
  Object.assign(navigator, { vendor: 'Apple Computer, Inc.' });
  const silenced = Object.assign(new Capture(), { kind: 'audio', muted: true });
  const mediaStreamTrack = silenced as unknown as MediaStreamTrack;
  const track = new CapturedTrack({ label: 'microphone', mediaStreamTrack, constraints: {} }, publisher);
  await track.pause();
  const resumed = track.resume();
  // Nothing is awaited after resume(), so the old capture must already be ended and the new one
  // requested in the same turn. The options have no stopTrackOnPause: the capture is replaced
  // because it is muted.
  expect([silenced.readyState, open]).toEqual(['ended', expect.any(Function)]);
  const next = new Capture();
  open!(next);
  await resumed;
  expect([track.mediaStreamTrack, next.enabled]).toEqual([next, true]);
});

test('a shared screen that takes over another capture ends its own, and later that one', async () => {
  // Ends whatever track it is handed. The second capture must be live after the replacement all
  // the same, because it then belongs to the first track.
  const forget = (track: CapturedTrack) => track.end();
  const [first, second] = [new Capture(), new Capture()];
  const [track, next] = [first, second].map((capture) => {
    const mediaStreamTrack = capture as unknown as MediaStreamTrack;
    return new CapturedTrack({ label: 'screen-video', mediaStreamTrack }, { ...publisher, forget });
  }) as [CapturedTrack, CapturedTrack];
  await track.replaceTrack(next);
  expect([first.readyState, second.readyState, track.mediaStreamTrack]).toEqual(['ended', 'live', second]);
  track.end();
  expect(second.readyState).toBe('ended');
});

test('who is silenced while their device opens anew stays silent', async () => {
  const mediaStreamTrack = new Capture() as unknown as MediaStreamTrack;
  const track = new CapturedTrack({ label: 'microphone', mediaStreamTrack, constraints: {} }, publisher);
  const changed = track.changeDevice('other');
  // Switched off on the old capture while the request is pending. The new capture starts enabled,
  // so the state has to be carried over when the device arrives, not when it was asked for.
  track.mediaStreamTrack.enabled = false;
  const next = new Capture();
  open!(next);
  await changed;
  expect([track.mediaStreamTrack, next.enabled]).toEqual([next, false]);
});

test('a camera goes on again on the device that it had when another one could not be opened', async () => {
  const mediaStreamTrack = new Capture() as unknown as MediaStreamTrack;
  const constraints = { deviceId: { exact: 'face' } };
  const options = { label: 'camera', mediaStreamTrack, constraints, stopTrackOnPause: true } as const;
  const track = new CapturedTrack(options, publisher);
  const getUserMedia = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  // Only the first request, for 'keys', fails. Later ones reach the stub again.
  getUserMedia.mockRejectedValueOnce(new DOMException('Could not start video source', 'NotReadableError'));
  await expect(track.changeDevice('keys')).rejects.toThrow();
  await track.pause();
  // Not awaited, because nobody answers this request and it would never settle.
  void track.resume();
  // The last request must name 'face'. A failed change that kept its new constraints, or a resume
  // that asked for nothing, would leave 'keys' as the last one.
  expect(getUserMedia).toHaveBeenLastCalledWith({ video: constraints });
});

// The columns after the name are `held`, the ids that are refused, mixed with the switches 'slow'
// and 'left'; `asked`, the ids requested in order; and `expected`, the final readyState and
// whether 'ended' was heard on the first capture.
test.each([
  ['shows the other camera', [], 'back back', ['live', false]],
  ['shows the other camera once the first one has closed, slowly', ['slow'], 'back back back', ['live', false]],
  ['goes on with the first one when the other is held elsewhere', ['back'], 'back back back face', ['live', false]],
  ['tells that its camera is off when neither can be had', ['back', 'face'], 'back back back face', ['ended', true]],
  ['opens none for whoever leaves meanwhile', ['back', 'left'], 'back back', ['ended', false]],
])('a phone that opens one camera at a time %s', async (_, held, asked, expected) => {
  let opened = new Capture();
  const mediaStreamTrack = opened as unknown as MediaStreamTrack;
  const constraints = { deviceId: { exact: 'face' } };
  const track = new CapturedTrack({ label: 'camera', mediaStreamTrack, constraints }, publisher);
  const ended = vi.fn();
  opened.addEventListener('ended', ended);

  const ids: string[] = [];
  const getUserMedia = async ({ video }: { video: typeof constraints }) => {
    ids.push(video.deviceId.exact);
    if (ids.length === 2 && held.includes('left')) track.end();
    const isStillClosing = ids.length === 2 && held.includes('slow');
    // In the third row, request 1 fails because the first camera is still live, and 2 and 3
    // because 'back' is held. Request 4 asks for 'face', which is free since the first capture was
    // stopped, hence 'back back back face'.
    const isBusy = opened.readyState === 'live' || isStillClosing || held.includes(ids.at(-1)!);
    if (isBusy) throw new DOMException('Busy', 'NotReadableError');
    opened = new Capture();
    return { getTracks: () => [opened] };
  };
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  vi.useFakeTimers();
  const changed = track.changeDevice('back', undefined, true);
  // The expectation is attached before the timers run. Otherwise the promise could reject with no
  // handler and be reported as an unhandled rejection.
  const settled = held.includes('back') ? expect(changed).rejects.toThrow() : changed;
  await vi.runAllTimersAsync();
  await settled;
  expect(ids.join(' ')).toBe(asked);
  expect([track.mediaStreamTrack.readyState, ended.mock.calls.length > 0]).toEqual(expected);
});

test('a camera whose effects fail on another device goes on as it was', async () => {
  const shown = new Capture();
  const process = vi.fn(() => ({ track: shown, apply: async () => {}, stop: () => shown.stop() }));
  vi.stubGlobal('tsvb', { isSupported: async () => true, process });
  const kits = { effectsChanged: vi.fn(), effectsFailed: vi.fn() };
  const camera = new Capture();
  const options = {
    label: 'camera',
    mediaStreamTrack: camera as unknown as MediaStreamTrack,
    constraints: {},
  } as const;
  const track = new CapturedTrack({ ...options, effects: true }, { ...publisher, kits } as unknown as Publisher);
  await track.applyEffects({ backgroundColor: 0 });

  // Fails one call only, the one for the new device. The effects on the first camera have already
  // begun with the normal mock.
  process.mockImplementationOnce(() => {
    throw new Error('No memory');
  });
  const changed = track.changeDevice('other');
  const next = new Capture();
  open!(next);
  await expect(changed).rejects.toThrow('No memory');
  expect(track.mediaStreamTrack).toBe(shown);
  // The raw camera and the picture made from it both have to survive the failed change. Only the
  // capture opened for that change is closed.
  expect([camera, shown, next].map(({ readyState }) => readyState)).toEqual(['live', 'live', 'ended']);
  expect(kits.effectsFailed).toHaveBeenCalledOnce();
});

test('a camera that is seen goes on when effects do not begin, and one that was off stays off', async () => {
  const process = () => Promise.reject(new Error('No memory'));
  vi.stubGlobal('tsvb', { isSupported: async () => true, process });
  const kits = { effectsChanged: vi.fn(), effectsFailed: vi.fn() };
  const mediaStreamTrack = new Capture() as unknown as MediaStreamTrack;
  const options = { label: 'camera', mediaStreamTrack, constraints: {}, stopTrackOnPause: true } as const;
  const track = new CapturedTrack({ ...options, effects: true }, { ...publisher, kits } as unknown as Publisher);
  await track.applyEffects({ blur: 1 });
  // The failed start doesn't reject applyEffects: the raw capture simply stays in view.
  expect([track.mediaStreamTrack, track.isEffectsProcessing]).toEqual([mediaStreamTrack, false]);

  await track.pause();
  await track.applyEffects({ blur: 1 });
  const resumed = track.resume();
  const next = new Capture();
  open!(next);
  // Here the effects are due on a capture that has yet to be shown. Their failure rejects
  // resume(), the track stays paused and the new capture is closed, so the raw picture doesn't
  // appear in their place.
  await expect(resumed).rejects.toMatchObject({ errorCode: 'effects_failed' });
  expect([track.isPaused, next.readyState]).toEqual([true, 'ended']);
});

test('a camera keeps its effects on every new capture, until they are turned off', async () => {
  const sessions: { track: Capture; apply: ReturnType<typeof vi.fn>; stop(): void }[] = [];
  const process = () => {
    const track = new Capture();
    sessions.push({ track, apply: vi.fn(async () => {}), stop: () => track.stop() });
    return sessions.at(-1);
  };
  vi.stubGlobal('tsvb', { isSupported: async () => true, process });
  const kits = { effectsChanged: vi.fn(), effectsFailed: vi.fn() };
  const camera = new Capture();
  const mediaStreamTrack = camera as unknown as MediaStreamTrack;
  const options = {
    label: 'camera',
    mediaStreamTrack,
    constraints: {},
    stopTrackOnPause: true,
    effects: true,
  } as const;
  const track = new CapturedTrack(options, { ...publisher, kits } as unknown as Publisher);

  // A key whose value is undefined counts as no effect, so the raw camera stays.
  await track.applyEffects({ blur: undefined });
  expect(track.mediaStreamTrack).toBe(camera);
  await track.applyEffects({ blur: 1 });
  expect(track.mediaStreamTrack).toBe(sessions[0]!.track);

  await track.pause();
  expect(camera.readyState).toBe('ended');
  const resumed = track.resume();
  await vi.waitFor(() => expect(open).toBeDefined());
  const next = new Capture();
  open!(next);
  await resumed;
  // The resume needs a second session, because pausing ended the capture under the first. Its
  // options come from the track's memory: the test doesn't call applyEffects again.
  expect(sessions.map((session) => session.track.readyState)).toEqual(['ended', 'live']);
  expect(sessions[1]!.apply).toHaveBeenCalledWith({ blur: 1 });
  expect([track.mediaStreamTrack, next.enabled, sessions[1]!.track.enabled]).toEqual([sessions[1]!.track, true, true]);

  await track.applyEffects({});
  // With the effects off, the raw capture is shown again, so it must have been kept running
  // beneath them.
  expect([track.mediaStreamTrack, sessions[1]!.track.readyState, next.readyState]).toEqual([next, 'ended', 'live']);
  // Two calls in all: neither the undefined blur nor the pause and resume reports a change.
  expect(kits.effectsChanged.mock.calls).toEqual([[true], [false]]);
});

test('of two captures whose effects begin at the same time the later one is shown', async () => {
  // The resolvers of the pending sessions, in the order in which they were asked for.
  const begun: ((session: object) => void)[] = [];
  vi.stubGlobal('tsvb', { isSupported: async () => true, process: () => new Promise((begin) => begun.push(begin)) });
  const kits = { effectsChanged: vi.fn(), effectsFailed: vi.fn() };
  const [camera, next] = [new Capture(), new Capture()];
  const mediaStreamTrack = camera as unknown as MediaStreamTrack;
  const options = { label: 'camera', mediaStreamTrack, constraints: {}, effects: true } as const;
  const track = new CapturedTrack(options, { ...publisher, kits } as unknown as Publisher);
  const applied = track.applyEffects({ blur: 1 });
  const changed = track.changeDevice('other');
  open!(next);
  // Both sessions must have been requested before the loop below. One that came later would never
  // begin, and Promise.all would hang.
  await vi.waitFor(() => expect(begun).toHaveLength(2));

  const shown = begun.map((begin) => {
    const picture = new Capture();
    begin({ track: picture, apply: async () => {}, stop: () => picture.stop() });
    return picture;
  });
  await Promise.all([applied, changed]);
  expect(track.mediaStreamTrack).toBe(shown[1]);
  // The overtaken session and the first camera are closed. The later session stays live along with
  // the capture that feeds it.
  expect([...shown, camera, next].map(({ readyState }) => readyState)).toEqual(['ended', 'live', 'ended', 'live']);
});

test('a picture of constant quality tells what it gave up for that', () => {
  const track = (constantQuality: boolean) => {
    const mediaStreamTrack = new Capture() as unknown as MediaStreamTrack;
    const made = new CapturedTrack({ label: 'screen-video', mediaStreamTrack, constantQuality }, publisher);
    const sent = { bitrate: 8000, wireBitrate: 9000, packetRate: 1, keyFramesEncoded: 2 };
    return Object.assign(made, { videoWebRTCStats: { ...sent, framesPerSecond: 12, sourceFramesPerSecond: 30 } });
  };
  // Bitrates are divided by 1000, so 8000 gives 8 and 9000 gives 9. The dropped frames are the
  // source's 30 less the 12 sent, which is 18.
  expect(track(true).encodedVideoStats).toEqual({ fps: 12, kbps: 8, wireKbps: 9, keyFrames: 2, droppedFps: 18 });
  expect(track(true).mediaStreamTrack.contentHint).toBe('detail');
  expect(track(false).encodedVideoStats).toBeUndefined();
});
