/*
 * Drives one participant's stores against a fake media client and checks which own devices run and
 * which the others can see or hear. Before each test the stores are built anew on fake timers, so
 * `delayMs` and `wait` together decide which request is still open when the next one arrives. The
 * tests then compare the participant's view (off or on, error, wish to start after a join) with
 * the client's lists of published, live and capturing tracks. The table of devices runs the shared
 * rules for microphone and camera alike; the tests below it cover noise, effects, previews and
 * phones that are slow to close a camera.
 */
import { observable, runInAction, when } from 'mobx';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { closeDevices } from '#media-client/devices.ts';
import { MediaClientError } from '#media-client/types.ts';
import { showErrorNotice, showWarningNotice } from '#ui-kit/toasts.tsx';
import { TestStreamTrack } from '../Peers/testMediaPeer.fixture.ts';
import { EffectsSDKStore } from '../Effects/EffectsSDKStore.ts';
import { logger } from '../Telemetry/logger.ts';
import { TestLocalTrack } from './testMediaClient.fixture.ts';
import { createParticipant } from './testStores.fixture.ts';

// With `spy` the notices keep their real behaviour and only have their calls recorded, which is
// what the counts further down rely on.
vi.mock('#ui-kit/toasts.tsx', { spy: true });
/**
 * `vi.mock` factories run before the imports, so the object that they read has to be hoisted too.
 */
const platform = vi.hoisted(() => ({ isMobileDevice: false }));
vi.mock('#shared/deviceDetector.ts', async (original) => ({
  ...(await original<object>()),
  // A getter, placed after the spread, so that a test can switch the platform after the modules
  // have been loaded. A copied value would stay at false.
  get isMobileDevice() {
    return platform.isMobileDevice;
  },
}));

let stores: ReturnType<typeof createParticipant>;
/**
 * Moves the fake clock and lets promises settle on the way. `wait()` with nothing given moves no
 * time and only lets pending work finish.
 */
const wait = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
  stores = createParticipant();
});
afterEach(() => {
  // Disposes of whatever `stores` holds at the end, which may be a later set than the one from
  // `beforeEach`, as `joinInNewPage` replaces it.
  stores.participant.dispose();
  platform.isMobileDevice = false;
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // The notices are mocked once for the whole module, so their calls are cleared here for
  // `toHaveBeenCalledOnce` to count a single test.
  vi.clearAllMocks();
  vi.restoreAllMocks();
});

const closeCamera = () => closeDevices([new TestStreamTrack('video') as unknown as MediaStreamTrack]);

/** The microphone and the camera keep the same promises. */
const devices = [
  {
    label: 'microphone',
    // These are functions because the table is read while the tests are collected, when `stores`
    // is still unset; each call then reaches the stores of the running test.
    isOff: () => stores.participant.isAudioDisabled,
    willStart: () => stores.deviceStore.shouldEnableMicrophoneAfterJoin,
    on: () => stores.participant.enableAudio('button'),
    off: () => stores.participant.disableAudio('button'),
    toggle: () => stores.participant.toggleMicrophone('button'),
    error: () => stores.deviceStore.microphoneError,
    tellIsMissing: () => stores.myPeer.setIsNoMic,
  },
  {
    label: 'camera',
    isOff: () => stores.participant.isVideoDisabled,
    willStart: () => stores.deviceStore.shouldEnableCameraAfterJoin,
    on: () => stores.participant.enableVideo(),
    off: () => stores.participant.disableVideo(),
    // The throttled `toggleCamera` holds back quick clicks, so the tests with several clicks at
    // once would not reach the device with each of them.
    toggle: () => stores.participant.toggleCameraWithoutThrottle(),
    error: () => stores.deviceStore.cameraError,
    tellIsMissing: () => stores.myPeer.setIsNoCam,
  },
] as const;

describe.each(devices)('the $label', ({ label, isOff, willStart, on, off, toggle, error, tellIsMissing }) => {
  test('is published once however often it goes off and on', async () => {
    expect(await on()).toBe(true);
    expect(await off()).toBe(true);
    // Going off pauses the track: it is no longer live but stays published. Going on again must
    // resume that same track, hence still one entry in `tracks`.
    expect(stores.client.live).toEqual([]);
    expect(stores.client.published).toHaveLength(1);
    expect(await on()).toBe(true);
    expect(stores.client.live).toEqual([label]);
    expect(stores.client.tracks).toHaveLength(1);
    // At the join another program may have held it.
    expect(tellIsMissing()).toHaveBeenCalledExactlyOnceWith(false);
  });

  // Each row gives the requests, made without waiting for one another, and their answers. A second
  // "on" while the first is under way answers false, yet the device still ends on.
  test.each([
    ['twice on', () => [on(), on()], [true, false]],
    ['on and off', () => [on(), off()], [true, true]],
    ['on, off and on', () => [on(), off(), on()], [true, true, true]],
    ['one click', () => [toggle()], [true]],
    ['two clicks', () => [toggle(), toggle()], [true, true]],
    ['three clicks', () => [toggle(), toggle(), toggle()], [true, true, true]],
  ] as const)('with a slow capture, %s ends as last asked, with one track', async (name, ask, answers) => {
    stores.client.delayMs = 2000;
    const results = Promise.all(ask());
    // Even a capture, a publish, a pause and a resume one after the other take 4 × 2000 = 8000 ms,
    // so everything has settled after 10 000 ms.
    await wait(10_000);
    expect(await results).toEqual(answers);
    // The two names that end off are listed by hand; a new row that ends off has to be added here
    // as well.
    const isOnAtTheEnd = !['on and off', 'two clicks'].includes(name);
    expect(stores.client.live).toEqual(isOnAtTheEnd ? [label] : []);
    expect([isOff(), willStart()]).toEqual([!isOnAtTheEnd, isOnAtTheEnd]);
    expect(stores.client.published).toHaveLength(1);
  });

  test('that may not be used answers false and keeps the reason; nothing else is harmed', async () => {
    stores.client.captureError = new Error('Permission denied');
    expect(await on()).toBe(false);
    expect([isOff(), willStart(), error()]).toEqual([true, false, 'Permission denied']);
    // The capture still fails, so another press answers false again rather than throwing.
    expect(await toggle()).toBe(false);
  });

  test.each(['publish', 'pause', 'resume'])('is silent when the service refuses to %s', async (operation) => {
    stores.client.delayMs = 10;
    const first = on();
    // With 10 ms per request the capture is done at 10 ms, and a publish begun then answers no
    // earlier than 20 ms. At 15 ms the track exists and can still be told to refuse it.
    await wait(15);
    const [track] = stores.client.tracks;
    track!.refused = operation;
    await wait(100);
    await first;
    // A resume only happens when a published track goes on again, so that case needs an off and an
    // on. The other two end with the off.
    const last = (async () => [await off(), operation === 'resume' && (await on())])();
    await wait(200);
    await last;
    expect(isOff()).toBe(true);
    expect(stores.client.live).toEqual([]);
    expect(willStart()).toBe(false);
  });

  /** As after each connection that comes back. */
  const comeBack = async (lineFailure?: 'connection_lost' | 'timeout') => {
    // Without an argument the failure is cleared, so `comeBack()` stands for a line that works
    // again.
    stores.client.lineFailure = lineFailure;
    stores.participant.applyMediaDevicesState();
    await wait(100);
  };
  const wish = (isOn: boolean) => {
    // Both wishes are set whichever device is under test; the assertions look at the device of the
    // current label.
    stores.deviceStore.setShouldEnableMicrophoneAfterJoin(isOn);
    stores.deviceStore.setShouldEnableCameraAfterJoin(isOn);
  };

  // The second column is the series of failures, the third whether the device comes on once the
  // line works. One time-out is forgiven, two in a row leave the error `timeout` and drop the
  // wish.
  test.each([
    ['goes on again however often it broke', ['connection_lost', 'connection_lost', 'connection_lost'], true],
    ['goes on again after a single time-out', ['timeout', 'connection_lost'], true],
    ['counts as broken when nothing is ever answered', ['timeout', 'timeout'], false],
  ] as const)('that the page turns on while the line breaks %s', async (_, failures, isOn) => {
    wish(true);
    for (const failure of failures) {
      await comeBack(failure);
      // The fake capture ignores `lineFailure`, so the device does open and the publish fails. An
      // empty `capturing` proves that the opened device was closed again after each attempt.
      expect([isOff(), stores.client.capturing]).toEqual([true, []]);
    }
    expect(error()).toBe(isOn ? null : 'timeout');
    await comeBack();
    expect([isOff(), willStart()]).toEqual([!isOn, isOn]);
  });

  // The difference from the page's own attempts: a press that fails is answered with false at
  // once, so the device must not come on by surprise when the line returns.
  test('that the person could not turn on for a lost line does not go on later', async () => {
    stores.client.lineFailure = 'connection_lost';
    expect(await toggle()).toBe(false);
    expect(error()).toBeNull();
    await comeBack();
    expect(isOff()).toBe(true);
  });

  test('that is turned off while the line breaks stays off', async () => {
    wish(true);
    stores.client.delayMs = 1000;
    // `comeBack` moves only 100 ms of the 1000 ms that the capture takes, so the request to turn
    // off arrives while the device is still opening.
    await comeBack('connection_lost');
    const result = off();
    await wait(5000);
    await result;
    stores.client.delayMs = 0;
    await comeBack();
    expect([isOff(), willStart()]).toEqual([true, false]);
  });

  // An error set by something else must not make a running device count as off; otherwise the
  // press would try to turn it on and the person would stay live.
  test('can be turned off after its device reported an error', async () => {
    await on();
    stores.deviceStore.setMicrophoneError('The level meter failed');
    stores.deviceStore.setCameraError('The preview failed');
    expect(await toggle()).toBe(true);
    expect(stores.client.live).toEqual([]);
  });

  test('that a moderator turns off stays off for whoever was about to press too', async () => {
    await on();
    stores.client.observer.emit('track-force-closed', { label });
    // For 500 ms after the moderator's act a press is answered with true but changes nothing. At
    // 499 ms the device stays off; one millisecond later, at 500 ms, the same press turns it on.
    await wait(499);
    expect([await toggle(), isOff()]).toEqual([true, true]);
    await wait(1);
    expect([await toggle(), isOff()]).toEqual([true, false]);
  });

  test('that a moderator turns off is news to whoever has it on or is pressing, not to whoever had it off', async () => {
    const { client, uiStore } = stores;
    await on();
    await off();
    client.observer.emit('track-force-closed', { label });
    expect(uiStore.setCommonToast).not.toHaveBeenCalled();
    // The device was already off when the event came, so no such pause applies and the press works
    // immediately.
    expect([await toggle(), isOff()]).toEqual([true, false]);

    await off();
    client.delayMs = 100;
    const result = toggle();
    // The press is still waiting for its 100 ms answer, so the person is about to be on and has to
    // hear of it.
    client.observer.emit('track-force-closed', { label });
    expect(uiStore.setCommonToast).toHaveBeenCalledOnce();
    await wait(1000);
    await result;
  });

  test('that is opened slowly does not go on in a call that was left meanwhile', async () => {
    stores.client.delayMs = 2000;
    const result = on();
    await wait(1000);
    // The capture answers at 2000 ms, after the call was left at 1000 ms. The late track has to be
    // stopped, or the device would keep running with nobody holding it.
    stores.participant.reset();
    await wait(10_000);
    expect(await result).toBe(false);
    expect([isOff(), stores.client.capturing]).toEqual([true, []]);
    // It was asked for: a rejoin brings it.
    expect([willStart(), error()]).toEqual([true, null]);
  });

  // Here the track already exists and it is a resume that is cut short, after 500 of its 1000 ms.
  // The wish survives for the next join although the device is off.
  test('that goes on again while the call is left is off afterwards', async () => {
    await on();
    await off();
    stores.client.delayMs = 1000;
    const result = on();
    await wait(500);
    stores.participant.reset();
    await wait(5000);
    expect([await result, isOff(), willStart(), error()]).toEqual([false, true, true, null]);
  });
});

test('an unplugged microphone says so, and stays off when another takes its place, until the person wants it', async () => {
  const { participant, deviceStore, client } = stores;
  await deviceStore.setCurrentAudioDevice('headset');
  await participant.enableAudio('button');
  client.tracks[0]!.unplug();
  // Checked before any waiting: the state has to change within the `ended` event itself, while the
  // warning may follow a moment later.
  expect(participant.isAudioDisabled).toBe(true);
  await wait();
  expect(showWarningNotice).toHaveBeenCalledOnce();
  await deviceStore.setCurrentAudioDevice('built-in');
  expect([client.live, client.capturing, deviceStore.shouldEnableMicrophoneAfterJoin]).toEqual([[], [], false]);

  expect(await participant.toggleMicrophone('button')).toBe(true);
  // Just one published track, on the new device, shows that the unplugged one was withdrawn and
  // not left behind.
  expect(client.published.map(({ deviceId }) => deviceId)).toEqual(['built-in']);
});

test('a microphone that is muted while it moves to another device stays muted', async () => {
  const { participant, client } = stores;
  await participant.enableAudio('button');
  client.delayMs = 500;
  // Both start without waiting, so the mute meets a change of device that still needs 500 ms.
  // Whatever finishes last must not unmute the microphone.
  const changes = [participant.replaceMicrophoneTrack('built-in'), participant.toggleMicrophone('hotkey')];
  await wait(2000);
  await Promise.all(changes);
  expect([participant.isAudioDisabled, client.live]).toEqual([true, []]);
});

test('noise is taken out of a microphone that is on, while the plan allows it and the person wants it', async () => {
  vi.stubGlobal('navigator', { userAgent: 'Chrome/140.0.0.0' });
  const { participant, client, rootStore, roomStore } = stores;
  // Observable, so that a plan that is set later can reach code that reacts to it.
  const paymentStore = observable({ currentPlan: null as object | null });
  Object.assign(rootStore, { paymentStore });
  const setPlan = (noiseSuppression: boolean) =>
    runInAction(() => (paymentStore.currentPlan = { features: { noiseSuppression } }));
  const effectsSDK = new EffectsSDKStore(participant);
  Object.assign(roomStore, { effectsSDK });
  await participant.userSettings.load();

  const toggle = () => participant.toggleMicrophone('button');
  // The steps run in order on one track, and each starts from the state that the last one left.
  // Suppression is expected only while microphone, plan and wish are all on: switching it on while
  // muted still gives false, and the next unmute gives true.
  const steps: [name: string, act: () => unknown, isSuppressed: boolean][] = [
    ['no plan is known yet', toggle, false],
    ['the plan comes late', () => setPlan(true), true],
    ['muted', toggle, false],
    ['unmuted', toggle, true],
    ['switched off', () => effectsSDK.setDenoiserState(false), false],
    ['muted again', toggle, false],
    ['switched on while muted', () => effectsSDK.setDenoiserState(true), false],
    ['unmuted again', toggle, true],
    ['the plan has ended', () => setPlan(false), false],
  ];
  for (const [name, act, isSuppressed] of steps) {
    await act();
    expect(client.tracks[0]!.isNoiseSuppressed, name).toBe(isSuppressed);
  }
});

test('an unplugged camera is gone, also when it was just being published', async () => {
  const { participant, client, deviceStore } = stores;
  client.delayMs = 100;
  const result = participant.enableVideo();
  // At 150 ms the capture (0 to 100 ms) is done and the publish, due at 200 ms, is still open. Its
  // late answer must not bring the lost camera back.
  await wait(150);
  client.tracks[0]!.unplug();
  await wait(1000);
  await result;
  expect([participant.isVideoDisabled, participant.cameraTrack, client.published]).toEqual([true, undefined, []]);
  expect(deviceStore.shouldEnableCameraAfterJoin).toBe(false);
});

describe.each(['for the first time', 'again'])('a camera that is going on %s', (time) => {
  async function changeMeanwhile(change: () => Promise<void>) {
    const { participant, client } = stores;
    // Leaves a paused track behind, so that the next `enableVideo` resumes instead of capturing.
    if (time === 'again') await Promise.all([participant.enableVideo(), participant.disableVideo()]);
    client.delayMs = 100;
    void participant.enableVideo();
    // The capture has been asked for by then, but a paused track has not resumed.
    if (time !== 'again') await wait(50);
    void change();
    await wait(2000);
    expect([participant.isVideoDisabled, client.live]).toEqual([false, ['camera']]);
    // The track that is published in the end, which may be another one than the first capture.
    return client.published[0]!;
  }

  test('ends on the device that is chosen meanwhile', async () => {
    const track = await changeMeanwhile(() => stores.deviceStore.setCurrentVideoDevice('usb'));
    expect(track.deviceId).toBe('usb');
  });

  test('is published anew when full HD is switched meanwhile', async () => {
    const track = await changeMeanwhile(() => stores.participant.videoConfigStore.toggleUiCameraFullHD());
    expect(track).not.toBe(stores.client.tracks[0]);
  });
});

// Columns are the chosen camera, the cameras that get shown and the error that the browser gives.
// `shown` also tells how often something went on: one entry means once, none means that the camera
// stays off.
test.each([
  ['the one that the browser takes', 'front', ['main'], undefined],
  ['the one that it takes once the last one has closed', 'front', ['main'], 'NotReadableError'],
  ['the chosen one if it looks there', 'wide', ['wide'], undefined],
  ['the chosen one where none is found', 'front', ['front'], 'OverconstrainedError'],
  ['none if the person refuses, who is asked once', 'front', [], 'NotAllowedError'],
] as const)('whoever shows what is behind the phone, camera off, turns on %s', async (_, chosenId, shown, failure) => {
  const { participant, deviceStore } = stores;
  platform.isMobileDevice = true;
  let refusal: string | undefined = failure;
  const cameras = ['front', 'wide', 'main'].map((deviceId) => ({ deviceId, groupId: '', label: '' }));
  deviceStore.setAvailableVideoDevices(cameras.map((camera) => ({ ...camera, kind: 'videoinput' })));
  const getUserMedia = async ({ video }: { video: MediaTrackConstraints }) => {
    // Asserted within the request itself: the lock has to be held while the browser searches, and
    // the side has to be demanded exactly, not merely preferred.
    expect([participant.isEnableVideoLock, video.facingMode]).toEqual([true, { exact: 'environment' }]);
    if (refusal) throw new DOMException('', refusal);
    // The browser answers with `wide` only when asked for it by its id; otherwise it finds `main`.
    // That is why choosing `front` ends on `main` and choosing `wide` stays there.
    const found = { getSettings: () => ({ deviceId: video.deviceId === 'wide' ? 'wide' : 'main' }), stop() {} };
    return { getTracks: () => [found], getVideoTracks: () => [found] };
  };
  vi.stubGlobal('navigator', { userAgent: '', mediaDevices: { getUserMedia } });
  await deviceStore.setCurrentVideoDevice(chosenId);
  // Turned on and off once before anything is recorded, so that a paused track of the chosen
  // camera exists when the side is asked for.
  await participant.enableVideo();
  await participant.disableVideo();

  const seen: unknown[] = [];
  for (const start of ['publish', 'resume'] as const) {
    // Replaced only now, so `seen` holds what goes on after the request for the other side. Both
    // ways of going on are covered: a fresh track publishes, a paused one resumes.
    vi.spyOn(TestLocalTrack.prototype, start).mockImplementation(async function (this: TestLocalTrack) {
      seen.push(this.deviceId);
    });
  }
  closeCamera();
  const shownThen = participant.enableVideoFacing('environment');
  await wait(500);
  // The busy camera becomes free after 500 ms, and the search has the next 500 ms to succeed. The
  // other errors last, so `OverconstrainedError` falls back to the chosen camera and
  // `NotAllowedError` to none.
  if (failure === 'NotReadableError') refusal = undefined;
  await wait(500);
  await shownThen;
  expect([seen, participant.isVideoDisabled]).toEqual([shown, !shown.length]);
});

test('a camera that a moderator turns off while its side is looked for stays off', async () => {
  const { participant, client } = stores;
  await participant.enableVideo();
  await participant.disableVideo();
  const getUserMedia = async () => {
    // The moderator acts while the browser is still searching. The search then fails in the way
    // that otherwise falls back to the chosen camera, and here that fallback must not happen.
    client.observer.emit('track-force-closed', { label: 'camera' });
    throw new DOMException('', 'OverconstrainedError');
  };
  vi.stubGlobal('navigator', { userAgent: '', mediaDevices: { getUserMedia } });
  expect(await participant.enableVideoFacing('environment')).toBe(false);
  expect(participant.isVideoDisabled).toBe(true);
});

test('a camera that is being published anew can be turned off', async () => {
  const { participant, client } = stores;
  await participant.enableVideo();
  client.delayMs = 100;
  void participant.republishCameraTrack();
  await wait(150);
  const result = participant.disableCameraWithLock();
  await wait(1000);
  expect([await result, participant.isVideoDisabled, client.live]).toEqual([true, true, []]);
});

test('a camera that goes off is dark before its effects end', async () => {
  const { participant, client } = stores;
  await participant.enableVideo();
  const seen: string[][] = [];
  // Notes who is live at the moment when the effects are ended. A single empty list means that the
  // picture was already gone, so the bare room is not shown for an instant.
  client.tracks[0]!.disableEffects = async () => void seen.push(client.live);
  await participant.disableVideo();
  expect(seen).toEqual([[]]);
});

test('a camera whose paused track takes no effects is captured anew, and never seen without them', async () => {
  const { participant, client, roomStore } = stores;
  vi.stubGlobal('navigator', { userAgent: 'Chrome/140.0.0.0' });
  const waitForKit = vi.fn();
  Object.assign(roomStore.effectsSDK, { waitForKit });
  await participant.userSettings.load();
  participant.userSettings.setEffects({ blur: 1 });
  const steps: string[] = [];
  vi.spyOn(TestLocalTrack.prototype, 'applyEffects').mockImplementation(async function (this: TestLocalTrack) {
    // A paused track refuses effects, so resuming it cannot work and a second capture is needed.
    // Each step also notes how many tracks are live, and 0 proves that the effects came before the
    // picture.
    if (this.isPaused) throw new Error('The track is paused');
    this.isEffectsProcessing = true;
    steps.push(`effects, ${client.live.length} seen`);
  });

  expect(await participant.enableVideo()).toBe(true);
  expect(await participant.disableVideo()).toBe(true);
  expect(await participant.enableVideo()).toBe(true);
  expect(steps).toEqual(['effects, 0 seen', 'effects, 0 seen']);
  // One running camera, although two were captured: the old paused track has been closed.
  expect([client.live, client.capturing]).toEqual([['camera'], ['camera']]);
  expect(waitForKit).toHaveBeenCalledTimes(2);
});

describe('with effects that can not be had', () => {
  const choose = async (effects: Record<string, unknown>, kit: { isLoaded: boolean; state: number }) => {
    vi.stubGlobal('navigator', { userAgent: 'Chrome/140.0.0.0' });
    // `wait` moves the fake clock itself, so the kit's second passes without the test having to
    // advance anything.
    Object.assign(stores.roomStore.effectsSDK, { ...kit, waitForKit: () => wait(1000) });
    await stores.participant.userSettings.load();
    stores.participant.userSettings.setEffects(effects);
  };
  // Even with a loaded kit the effects do not run here, because the fixture's `applyEffects` does
  // nothing and leaves `isEffectsProcessing` false.
  const loaded = { isLoaded: true, state: 1 };
  const missing = { isLoaded: false, state: 0 };
  const unsupported = { isLoaded: false, state: -1 };
  const join = () => stores.participant.enableVideo('joinAuto');
  const press = () => stores.participant.toggleCameraWithoutThrottle();

  test.each([
    ['joins while the line comes and goes', missing, () => Promise.all([join(), join()])],
    ['presses the button', loaded, async () => expect(await press()).toBe(true)],
  ])('who %s is not seen before they know it', async (_, kit, turnOn) => {
    const { client, deviceStore } = stores;
    await choose({ blur: 1 }, kit);
    deviceStore.setShouldEnableCameraAfterJoin(true);
    await turnOn();
    expect(showErrorNotice).toHaveBeenCalledOnce();
    expect([client.live, client.capturing, deviceStore.shouldEnableCameraAfterJoin]).toEqual([[], [], false]);
    // Effects that cannot be had are a matter for the notice: they count neither as a camera error
    // nor as something to log.
    expect([deviceStore.cameraError, vi.mocked(logger.error).mock.calls]).toEqual([null, []]);

    // The person has been told by now, so this press shows them without the blur.
    expect(await press()).toBe(true);
    expect([client.live, deviceStore.shouldEnableCameraAfterJoin]).toEqual([['camera'], true]);
  });

  test('who turned the camera off is not seen either when they turn it on again', async () => {
    const { client } = stores;
    await press();
    await press();
    await choose({ blur: 1 }, loaded);
    // The blur was chosen after the track was paused, and the failure now comes from the resume.
    // The press answers true although the camera is off and closed.
    client.tracks[0]!.resume = () => Promise.reject(new MediaClientError('effects_failed'));
    expect([await press(), client.live, client.capturing]).toEqual([true, [], []]);
    expect([await press(), client.live]).toEqual([true, ['camera']]);
  });

  test('who was hidden again meanwhile is warned anew', async () => {
    const { client } = stores;
    await choose({ blur: 1 }, loaded);
    await press();
    const applying = vi.spyOn(TestLocalTrack.prototype, 'applyEffects');
    applying.mockImplementation(async function (this: TestLocalTrack) {
      this.isEffectsProcessing = true;
      // Effects that have really run cancel the earlier warning. Without this event the last press
      // would show the room unblurred, as the first press has already used up its notice.
      client.observer.emit('effects-enabled');
    });
    await press();
    expect(client.live).toEqual(['camera']);
    await press();
    applying.mockRestore();
    client.tracks.at(-1)!.resume = () => Promise.reject(new MediaClientError('effects_failed'));
    expect([await press(), client.live]).toEqual([true, []]);
  });

  test('a browser without effects keeps the camera off once, and again after they ran in it', async () => {
    // Lives outside the stores, so it outlasts each new page as the browser's storage does.
    const stored = new Map<string, string>();
    const setItem = (key: string, value: string) => stored.set(key, value);
    const removeItem = (key: string) => stored.delete(key);
    vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null, setItem, removeItem });
    const joinInNewPage = async (kit: typeof loaded) => {
      stores.participant.dispose();
      stores = createParticipant();
      await choose({ blur: 1 }, kit);
      await join();
      return stores.client.live;
    };
    expect(await joinInNewPage(unsupported)).toEqual([]);
    expect([await press(), stores.client.live]).toEqual([true, ['camera']]);
    expect(await joinInNewPage(unsupported)).toEqual(['camera']);
    // A kit that failed to load keeps the camera off even though the warning for an unsupported
    // browser is remembered, and it does not erase that memory: the next unsupported join still
    // shows the camera.
    expect(await joinInNewPage(missing)).toEqual([]);
    expect(await joinInNewPage(unsupported)).toEqual(['camera']);
    stores.client.observer.emit('effects-enabled');
    expect(await joinInNewPage(unsupported)).toEqual([]);
  });

  // Sharpness hides nothing, so there is no reason to hold the picture back; one notice is enough.
  test.each([unsupported, missing])('who did not hide the room is told, and seen at once', async (kit) => {
    await choose({ sharpness: 1 }, kit);
    expect([await join(), stores.client.live]).toEqual([true, ['camera']]);
    expect(showErrorNotice).toHaveBeenCalledOnce();
  });
});

test('a camera that waits for its effects holds up no preview once the call is left', async () => {
  const { participant, client, roomStore } = stores;
  vi.stubGlobal('navigator', { userAgent: 'Chrome/140.0.0.0' });
  // Waits until the given check turns true, so nothing but leaving the call can end it. A lock
  // that is not released on `reset` would block the preview that follows.
  Object.assign(roomStore.effectsSDK, { waitForKit: (hasLeft: () => boolean) => when(hasLeft) });
  await participant.userSettings.load();
  participant.userSettings.setEffects({ blur: 1 });
  const result = participant.enableVideo();
  await wait(1000);
  expect([participant.isEnableVideoLock, client.capturing]).toEqual([true, ['camera']]);
  participant.reset();
  expect(await result).toBe(false);
  expect([participant.isEnableVideoLock, client.capturing]).toEqual([false, []]);
});

test('a preview that is closed while it opens does not stay open', async () => {
  const { participant, client } = stores;
  client.delayMs = 100;
  const results = [participant.createCameraPreviewTrack(), participant.deleteCameraPreviewTrack()];
  await wait(1000);
  await Promise.all(results);
  expect([participant.cameraPreviewTrack, client.capturing]).toEqual([undefined, []]);
});

describe('a phone that is still closing a camera', () => {
  const busy = () => new DOMException('Could not start video source', 'NotReadableError');
  beforeEach(() => {
    platform.isMobileDevice = true;
    // Runs after the outer `beforeEach`, so the closing begins at time zero of the fake clock in
    // each test here.
    closeCamera();
  });
  const preview = () => stores.participant.createCameraPreviewTrack();
  const join = () => stores.participant.enableVideo('joinAuto');

  test.each([
    ['shows the next one before the call', preview, () => {}, ['camera-preview']],
    ['shows the next one in the call', join, () => {}, ['camera']],
    ['opens none in a call that was left', join, () => stores.participant.reset(), []],
    ['opens none that was turned off', join, () => void stores.participant.disableVideo(), []],
  ])('%s', async (_, open, change, expected) => {
    const { client } = stores;
    // Only the first attempt meets the busy camera. The number of attempts follows from the
    // outcome: one label expected means 1 + 1 = 2 calls, none means that no second attempt was
    // made.
    const create = vi.spyOn(client, 'createCameraVideoTrack').mockRejectedValueOnce(busy());
    const opened = open();
    await wait(500);
    change();
    await wait(1000);
    await opened;
    expect([client.capturing, create.mock.calls.length]).toEqual([expected, expected.length + 1]);
  });

  test('opens none for a form that has closed, and the call that follows still begins with it', async () => {
    const { participant, deviceStore, client } = stores;
    deviceStore.setShouldEnableCameraAfterJoin(true);
    // Busy each time, so a second attempt would be counted. Closing the form ends the retry but
    // leaves the wish for the call untouched.
    const create = vi.spyOn(client, 'createCameraVideoTrack').mockRejectedValue(busy());
    const opened = preview();
    await wait(500);
    void participant.stopCameraPreview();
    await wait(500);
    expect([await opened, create.mock.calls.length, deviceStore.shouldEnableCameraAfterJoin]).toEqual([null, 1, true]);
  });

  test('turns it on again', async () => {
    const { participant, client } = stores;
    await participant.enableVideo();
    await participant.disableVideo();
    vi.spyOn(client.tracks[0]!, 'resume').mockRejectedValueOnce(busy());
    const result = participant.enableVideo();
    await wait(1000);
    expect([await result, client.live]).toEqual([true, ['camera']]);
  });

  test('waits no more once it has closed: another program holds the next one', async () => {
    await wait(1000);
    stores.client.captureError = busy();
    // The clock is not moved again, so a preview that still waited for a retry would never answer.
    // The same error is final once the closing is over.
    expect(await preview()).toBeNull();
  });
});

test('of quick clicks on the camera the first and the last are answered', async () => {
  const answers: string[] = [];
  const click = (name: string) => stores.participant.toggleCamera((isDone) => answers.push(`${name} ${isDone}`));
  for (const name of ['first', 'second', 'third']) click(name);
  // The first click acts at once, and the later ones are held until 500 ms have passed. Then the
  // third one alone runs and turns the camera off; the second gets no answer at all.
  await wait(499);
  expect([answers, stores.participant.isVideoDisabled]).toEqual([['first true'], false]);
  await wait(1);
  expect([answers, stores.participant.isVideoDisabled]).toEqual([['first true', 'third true'], true]);
});
