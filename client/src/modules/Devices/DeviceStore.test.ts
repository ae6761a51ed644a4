// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { Emitter } from '#media-client/Emitter.ts';
import type { DetectedDevices, LocalTrack, LocalTrackEvents } from '#media-client/types.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { logger } from '../Telemetry/logger.ts';
import { DeviceStore, type DeviceUser } from './DeviceStore.ts';

/**
 * The mock factories below run before the imports of this module, so whatever they read has to be
 * hoisted with them. Tests add ids here to tell the store that a device was already open on this
 * page, which `isChoiceBack` asks for.
 */
const openedIds = vi.hoisted(() => new Set<string>());
vi.mock('#media-client/devices.ts', async (original) => ({
  ...(await original<object>()),
  wasOpened: (deviceId: string) => openedIds.has(deviceId),
}));
/**
 * One object that tests change in place. The mocks below read it through getters, so a flag set in
 * the middle of a test, even after the store was built, counts from the next read on.
 */
const platform = vi.hoisted(() => ({ isIOS: false, isAndroid: false, isMobileDevice: false }));
vi.mock('#shared/clientInfo.ts', async (original) => ({
  ...(await original<object>()),
  get isIOS() {
    return platform.isIOS;
  },
  get isAndroid() {
    return platform.isAndroid;
  },
}));
vi.mock('#shared/deviceDetector.ts', async (original) => ({
  ...(await original<object>()),
  get isMobileDevice() {
    return platform.isMobileDevice;
  },
}));

/** The devices of the computer; "kind id" and, for what belongs to one unit, its name. */
let plugged: MediaDeviceInfo[];
/**
 * "audioin headset bt" becomes kind "audioinput", id "headset", group "bt" and the whole text as
 * label. The same shorthand turns "audioout" into "audiooutput". A text that ends after the space
 * gives an entry without an id.
 */
const device = (text: string, label = text) => {
  const [kind, deviceId, groupId = ''] = text.split(' ');
  return { kind: `${kind}put`, deviceId, groupId, label } as unknown as MediaDeviceInfo;
};
const ofKind = (wanted: string) => plugged.filter(({ kind }) => kind === wanted);
/**
 * What the media client reports: cameras and microphones. Speakers reach the store through
 * `enumerateDevices` instead, so tests about them also go through a "devicechange" event or a
 * detection.
 */
const lists = () => ({ audio: ofKind('audioinput'), video: ofKind('videoinput') });
const permissions: Record<string, EventTarget & { state?: PermissionState }> = {};
/**
 * The state is written before the event goes out, so a listener that reads it back already finds
 * the new one.
 */
const setPermission = (name: string, state: PermissionState) =>
  Object.assign(permissions[name]!, { state }).dispatchEvent(new Event('change'));
/**
 * Reads `plugged` at the time of the call: a test first changes that list and then dispatches
 * "devicechange".
 */
const mediaDevices = Object.assign(new EventTarget(), {
  enumerateDevices: async () => plugged,
  getUserMedia: vi.fn<(wanted: { video: MediaTrackConstraints }) => Promise<MediaStream>>(),
});

/**
 * By default a capture that is live, published and not paused. `state` is spread last and replaces
 * whole properties, so a test that passes its own `mediaStreamTrack` loses the `readyState` given
 * here.
 */
const openCapture = (state: Partial<LocalTrack> = {}) => {
  const common = { mediaStreamTrack: { readyState: 'live' }, isPublished: true, isPaused: false };
  return { observer: new Emitter<LocalTrackEvents>(), ...common, ...state } as unknown as LocalTrack;
};

/**
 * `switchToOppositeFacingCamera` learns from the settings of the running track which way the phone
 * looks now; without a `facingMode` it gives up.
 */
const openCamera = (facingMode: string) =>
  openCapture({ mediaStreamTrack: { getSettings: () => ({ facingMode }) } as unknown as MediaStreamTrack });

function createUser() {
  // `detectDevices` builds its lists anew at each call, so it answers with what is plugged in at
  // that moment, and by default nothing is refused.
  const client = {
    id: 'anna',
    detectDevices: vi.fn(async (): Promise<DetectedDevices> => ({
      ...lists(),
      availability: { audio: { available: true }, video: { available: true } },
    })),
    createMicrophoneAudioTrack: vi.fn(async () => openCapture({ isPublished: false })),
    deleteTrack: vi.fn(async () => {}),
  };
  const levels = { watchAudioLevel: vi.fn(), stopWatchAudioLevel: vi.fn() };
  // Observable because the store waits with `when` for the two locks to open. `deep: false` keeps
  // the tracks as they are: a plain object such as the one from `openCapture` would otherwise be
  // cloned, and comparing it with the original would fail. `peer` is set, so the participant
  // counts as being in a call.
  const state = observable(
    {
      peer: {},
      cameraTrack: undefined as LocalTrack | undefined,
      cameraPreviewTrack: undefined as LocalTrack | undefined,
      microphoneTrack: undefined as LocalTrack | undefined,
      isAudioDisabled: true,
      isEnableAudioLock: false,
      isEnableVideoLock: false,
    },
    undefined,
    { deep: false },
  );
  // The operations do nothing but count, and replacing a track succeeds. A test in which the
  // former device goes on has to answer false itself, which makes the store return to it.
  return Object.assign(state, {
    client,
    rootStore: { audioLevelWatcherStore: levels },
    createCameraPreviewTrack: vi.fn(async () => {}),
    deleteCameraPreviewTrack: vi.fn(async () => {}),
    unPublishCameraTrack: vi.fn(async () => {}),
    deleteCameraTrack: vi.fn(async () => {}),
    replaceCameraTrack: vi.fn(async () => true),
    replaceMicrophoneTrack: vi.fn(async () => true),
    deleteMicrophoneTrack: vi.fn(async () => {}),
    tryToCreateMicrophoneAudioTrack: vi.fn(async () => {}),
  });
}

let user: ReturnType<typeof createUser>;
let store: DeviceStore;
/**
 * Builds a fresh user and store but leaves `localStorage` alone, so a second call within one test
 * stands for the next visit to the page.
 */
function open(...devices: string[]) {
  plugged = devices.map((text) => device(text));
  user = createUser();
  store = new DeviceStore(user as unknown as DeviceUser);
}
/**
 * The order is camera, microphone, speaker; the expectations below rely on it.
 */
const chosen = () => [store.currentVideoDeviceId, store.currentAudioDeviceId, store.currentAudioOutputDeviceId];
const idsOf = (devices: readonly { deviceId: string }[]) => devices.map(({ deviceId }) => deviceId).join();
/**
 * Waits for a timer, which comes after the promise callbacks already queued. Needed wherever the
 * store reacts to an event and leaves the test no promise to await.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

// Storage, opened ids, platform flags and permissions outlive a single store, so each test gets
// them reset. The permissions are new objects, which also drops listeners that stores of earlier
// tests put on them.
beforeEach(() => {
  localStorage.clear();
  openedIds.clear();
  Object.assign(platform, { isIOS: false, isAndroid: false, isMobileDevice: false });
  for (const name of ['camera', 'microphone'])
    permissions[name] = Object.assign(new EventTarget(), { state: 'granted' as const });
  // The argument is evaluated before the stub takes effect, so `userAgent` still comes from the
  // real navigator.
  vi.stubGlobal('navigator', {
    userAgent: navigator.userAgent,
    mediaDevices,
    permissions: { query: async ({ name }: { name: string }) => permissions[name] },
  });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
});
afterEach(() => {
  // Also takes away the `desktopApi` that one test puts in place; left there, `hasDevicesAccess`
  // would ask it in the tests that follow.
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('the devices of the last time are chosen again, else the first; the system default stands first', async () => {
  // "back" is listed and is taken again. "gone" is not, so the first microphone stands in, and
  // that is "default", because the store moves it ahead of "desk" before it chooses.
  setLocalStorageItem('camera', 'back');
  setLocalStorageItem('microphone', 'gone');
  open('videoin front', 'videoin back', 'audioin desk', 'audioin default', 'audioin headset');
  await store.detectDevices();
  expect(idsOf(store.availableAudioDevices)).toBe('default,desk,headset');
  expect(chosen()).toEqual(['back', 'default', '']);
  expect(store.availableAudioOutputDevices).toEqual([
    { deviceId: '', groupId: '', kind: 'audiooutput', label: 'Default' },
  ]);
  // On a computer `setCurrent` does not write to storage, so the absent microphone can be chosen
  // again once it returns.
  expect(getLocalStorageItem('microphone'), 'what stands in for a device is no choice').toBe('gone');

  // A detection that went well is not repeated unless it is forced, so the count stays at one here
  // and rises to two below.
  await store.detectDevices();
  expect(user.client.detectDevices).toHaveBeenCalledTimes(1);
  // Checked before the detection ends: a forced one must not clear the choices or the loaded flag
  // in the meantime, since the interface and running tracks depend on them.
  const detection = store.detectDevices({ forceDetection: true });
  expect([store.isDevicesLoaded, ...chosen()]).toEqual([true, 'back', 'default', '']);
  await detection;
  expect(user.client.detectDevices).toHaveBeenCalledTimes(2);
});

test('a press finds the device of the last time, also when only the other kind was detected', async () => {
  setLocalStorageItem('camera', 'back');
  open('videoin front', 'videoin back', 'audioin desk');
  // With one kind detected no camera is in use yet. `chooseIfNone` therefore gets past its early
  // return and looks up the stored "back" rather than taking "front", the first in the list.
  await store.detectDevices({ deviceKind: 'microphone' });
  expect(chosen()).toEqual([undefined, 'desk', '']);
  await store.chooseIfNone('camera', false);
  expect(chosen()).toEqual(['back', 'desk', '']);
});

// The columns are the failure's message, the resulting `detectDevicesError` and `deviceIsBusy`.
// Missing devices get a name of their own, a busy device sets the flag and leaves the error empty,
// and an unknown text is kept as it is.
test.each([
  ['NotAllowedError', 'NotAllowedError', false],
  ['NotFoundError', 'NoDevices', false],
  ['DeviceIsBusy', null, true],
  ['Track could not start', 'Track could not start', false],
])('a detection that fails with "%s" says why', async (message, error, isBusy) => {
  open();
  user.client.detectDevices.mockRejectedValue(new Error(message));
  await store.detectDevices();
  // `isDevicesLoaded` is true after a failure too: it says that the detection has ended, not that
  // it found something.
  expect([store.detectDevicesError, store.deviceIsBusy, store.isDevicesLoaded]).toEqual([error, isBusy, true]);

  // Drops the rejection. The second call is not forced and still runs, since a failed detection
  // does not count as done, and its success clears both the error and the busy flag.
  user.client.detectDevices
    .mockReset()
    .mockResolvedValue({ ...lists(), availability: { audio: {}, video: {} } } as never);
  await store.detectDevices();
  expect([store.detectDevicesError, store.deviceIsBusy]).toEqual([null, false]);
});

test('one refused device leaves the lists and says that something is forbidden', async () => {
  open('videoin front', 'audioin desk');
  // The answer still lists the camera although its use is refused. The refusal must surface as a
  // permission error without taking the microphone along.
  const availability = { audio: { available: true }, video: { available: false, reason: 'not_allowed' as const } };
  user.client.detectDevices.mockResolvedValue({ ...lists(), availability });
  await store.detectDevices();
  expect([store.hasDevicePermissionError, store.hasAvailableAudioDevice]).toEqual([true, true]);
});

test('what is plugged into a browser can be used; in the desktop application the system has a say', async () => {
  open('videoin front', 'audioin desk');
  await store.detectDevices();
  expect(await store.hasDevicesAccess()).toBe(true);
  // "front" is replaced by "usb", so the camera has to move. "desk" is still there, and a headset
  // that merely appears must not take over from it.
  plugged = [device('videoin usb'), device('audioin desk'), device('audioin headset')];
  await store.handleDeviceListUpdated(lists());
  expect([idsOf(store.availableVideoDevices), idsOf(store.availableAudioDevices)]).toEqual(['usb', 'desk,headset']);
  expect(chosen().slice(0, 2), 'the camera that is gone gives way').toEqual(['usb', 'desk']);

  // With a desktop host `hasDevicesAccess` asks that alone, though the browser permissions are
  // still granted here. The refused camera stays out of the list even while it is plugged in, and
  // one refusal is enough to make the answer false.
  vi.stubGlobal('desktopApi', { hasCameraAccess: async () => false, hasMicrophoneAccess: async () => true });
  plugged = [device('videoin front'), device('audioin desk')];
  await store.handleDeviceListUpdated(lists());
  expect([store.hasAvailableVideoDevice, idsOf(store.availableAudioDevices)]).toEqual([false, 'desk']);
  expect(await store.hasDevicesAccess()).toBe(false);
});

test('a camera that is unplugged before a call is off, and no other one goes on for it', async () => {
  open('videoin usb', 'videoin front');
  await store.detectDevices();
  user.cameraPreviewTrack = openCapture({ isPublished: false });
  // The preview must really disappear, as the bare mock would leave it in place. `takeCamera`
  // checks `cameraPreviewTrack`, and finding one it would open a new preview on "front".
  user.deleteCameraPreviewTrack.mockImplementation(async () => void (user.cameraPreviewTrack = undefined));
  store.setShouldEnableCameraAfterJoin(true);
  plugged = [device('videoin front')];
  await store.handleDeviceListUpdated(lists());
  expect([store.currentVideoDeviceId, user.cameraPreviewTrack]).toEqual(['front', undefined]);
  expect(user.createCameraPreviewTrack).not.toHaveBeenCalled();
  // The wish to join with the camera on has to go as well, otherwise "front" would go live on
  // joining although the person had picked "usb".
  expect(store.shouldEnableCameraAfterJoin).toBe(false);
});

// `replaceMicrophoneTrack` keeps a sending microphone live on the new device, while deleting
// leaves it off. The third row is the dangerous one: the track still sends but the person sees it
// as off, so `isAudioDisabled` decides and the new device must not become audible.
test.each([
  ['on', { isPaused: false, isAudioDisabled: false }, 'replaced'],
  ['off', { isPaused: true, isAudioDisabled: true }, 'deleted'],
  ['shown as off while its track still sends', { isPaused: false, isAudioDisabled: true }, 'deleted'],
])('another microphone is live only when the one before was: %s', async (_, { isPaused, isAudioDisabled }, fate) => {
  open('audioin desk', 'audioin headset');
  await store.detectDevices();
  Object.assign(user, { microphoneTrack: openCapture({ isPaused }), isAudioDisabled });
  plugged = [device('audioin headset')];
  await store.handleDeviceListUpdated(lists());
  await settle();
  expect(store.currentAudioDeviceId).toBe('headset');
  expect(user.replaceMicrophoneTrack.mock.calls).toEqual(fate === 'replaced' ? [['headset']] : []);
  expect(user.deleteMicrophoneTrack).toHaveBeenCalledTimes(fate === 'deleted' ? 1 : 0);
  // The counter behind this flag must come back to zero whichever way the move went, or the end of
  // later tracks would go unreported.
  expect(store.isSwitchingAudioDevice).toBe(false);
});

test('a microphone chosen while it is being turned on is the one that is heard', async () => {
  open('audioin desk', 'audioin headset');
  await store.detectDevices();
  // The lock is closed, so `moveMicrophone` stops at its `when`. The track present now is not yet
  // published and says nothing about whether the microphone will be on.
  Object.assign(user, { microphoneTrack: openCapture({ isPublished: false }), isEnableAudioLock: true });
  const choice = store.setCurrentAudioDevice('headset');
  await settle();
  // The track that is just being turned on has not been deleted, and the switch counts as running
  // from before the wait, not from the moment the lock opens.
  expect([user.deleteMicrophoneTrack.mock.calls, store.isSwitchingAudioDevice]).toEqual([[], true]);
  // One action shows the new track, the enabled state and the open lock together. The waiting
  // choice then reads the fresh track as sending and replaces it instead of deleting it.
  runInAction(() =>
    Object.assign(user, { microphoneTrack: openCapture(), isAudioDisabled: false, isEnableAudioLock: false }),
  );
  await choice;
  expect(user.replaceMicrophoneTrack).toHaveBeenCalledWith('headset');
  expect(store.isSwitchingAudioDevice).toBe(false);
});

// `first` is the microphone in use without the desk, `stored` the choice remembered then, and
// `back` what is chosen once the desk returns. On the phone `setCurrent` stores each device it
// takes, so "desk" and "headset" are overwritten by "lid" and "default" and there is nothing left
// to return to.
test.each([
  ['a computer', { isMobile: false, first: 'default', stored: 'headset', back: ['desk', 'headset'] }],
  // It would ask for them in the middle of a call.
  ['in Firefox', { isMobile: false, first: 'own', stored: 'headset', back: ['lid', 'own'] }],
  // There it would open the microphone each time.
  ['a phone', { isMobile: true, first: 'default', stored: 'default', back: ['lid', 'default'] }],
])('who leaves their devices at the desk finds them chosen when they are back: %s', async (_, expected) => {
  platform.isMobileDevice = expected.isMobile;
  for (const [kind, id] of Object.entries({ camera: 'desk', microphone: 'headset' })) setLocalStorageItem(kind, id);
  // The set keeps "own" from being listed twice where it is also the first microphone, as in the
  // Firefox row.
  const own = ['videoin lid', ...new Set([`audioin ${expected.first}`, 'audioin own'])];
  open(...own);
  await store.detectDevices();
  expect([...chosen().slice(0, 2), getLocalStorageItem('microphone')]).toEqual([
    'lid',
    expected.first,
    expected.stored,
  ]);

  // Updates the lists the way the media client does, with `own` always present, and answers the
  // camera and microphone in use afterwards.
  const plug = async (...units: string[]) => {
    plugged = [...own, ...units].map((text) => device(text));
    await store.handleDeviceListUpdated(lists());
    await settle();
    return chosen().slice(0, 2);
  };
  expect(await plug('videoin desk', 'audioin headset')).toEqual(expected.back);

  // Once the headset was open on this page, Firefox can return to it without a question:
  // `wasOpened` makes `isChoiceBack` true although no system default is listed. The phone stays on
  // "default", which has become its stored choice.
  openedIds.add('headset');
  expect(await plug()).toEqual(['lid', expected.first]);
  const [, microphone] = await plug('audioin headset');
  expect(microphone, 'what was in use on this page').toBe(expected.isMobile ? 'default' : 'headset');

  // A choice made by hand goes through `choose`, which stores it on a computer and a phone alike,
  // unlike a device that merely stands in.
  await store.setCurrentAudioDevice('own');
  expect(getLocalStorageItem('microphone'), 'what the person chooses').toBe('own');
});

describe("what the person chose in the browser's own question is used", () => {
  const chromium = ['headset', 'default', 'desk'];
  const firefox = ['desk', 'headset'];
  type Question = { listed: string[]; opened: string; isMobile?: boolean };
  // After the name come the listed microphones with the one the detection opened, then the stored
  // choice before and after. In the first row "headset" stands ahead of "default", which gives the
  // answer away. In the fifth, "desk" was opened but is also the first in the list, so the stored
  // "headset" is kept.
  test.each<[string, Question, string | null, string | null]>([
    ['the list tells it', { listed: chromium, opened: 'default' }, null, 'headset'],
    ['the list tells of an old one', { listed: chromium, opened: 'default' }, 'default', 'default'],
    ['the proposal was taken', { listed: ['default', 'desk'], opened: 'default' }, null, null],
    ['the opened device tells it', { listed: firefox, opened: 'headset' }, 'desk', 'headset'],
    ['it may be just the proposal', { listed: firefox, opened: 'desk' }, 'headset', 'headset'],
    ['a phone asks without a list', { listed: firefox, opened: 'headset', isMobile: true }, 'desk', 'desk'],
  ])('%s', async (_, { listed, opened, isMobile = false }, before, after) => {
    platform.isMobileDevice = isMobile;
    if (before) setLocalStorageItem('microphone', before);
    open(...listed.map((id) => `audioin ${id}`));
    const availability = { audio: { available: true, openedId: opened }, video: { available: false } };
    user.client.detectDevices.mockResolvedValue({ ...lists(), availability });
    await store.detectDevices();
    expect([getLocalStorageItem('microphone'), store.currentAudioDeviceId]).toEqual([after, after ?? 'default']);
  });
});

test('a microphone that another program holds is not shown as the one that is heard', async () => {
  setLocalStorageItem('microphone', 'desk');
  open('audioin desk', 'audioin piano');
  await store.detectDevices();
  Object.assign(user, { microphoneTrack: openCapture(), isAudioDisabled: false });
  // False means that the former microphone goes on. `takeMicrophone` then puts "desk" back as the
  // current one, and `choose` restores the remembered id, so neither the interface nor the next
  // visit names "piano". The stored text is JSON, hence the inner quotes.
  user.replaceMicrophoneTrack.mockResolvedValue(false);
  await store.setCurrentAudioDevice('piano');
  expect([store.currentAudioDeviceId, localStorage.getItem('microphone')]).toEqual(['desk', '"desk"']);
});

test.each([
  ['default', ['audioin default', 'audioin desk']],
  // Windows has one for calls besides.
  ['communications', ['audioin communications', 'audioin default', 'audioin desk']],
])('the microphone and its level follow the system when it takes another one: %s', async (id, listed) => {
  // The id stays the same when the system turns to another unit; the changed label is what tells.
  // A track opened under that id still belongs to the former unit, so it has to be replaced by one
  // with the very same id.
  setLocalStorageItem('microphone', id);
  open(...listed);
  await store.detectDevices();
  Object.assign(user, { microphoneTrack: openCapture(), isAudioDisabled: false });
  await store.watchMicAudioLevel();
  // The same list once more: with an unchanged label the running track must be left alone.
  await store.handleDeviceListUpdated(lists());
  expect(user.replaceMicrophoneTrack).not.toHaveBeenCalled();

  plugged = [device(`audioin ${id}`, 'Headset'), ...plugged.slice(1)];
  await store.handleDeviceListUpdated(lists());
  expect(user.replaceMicrophoneTrack.mock.calls).toEqual([[id]]);
  // One capture when the meter started and one after the change: the meter has to move with the
  // call, or it would show the level of the former unit.
  expect(user.client.createMicrophoneAudioTrack).toHaveBeenCalledTimes(2);

  plugged = [device(`audioin ${id}`, 'Desk'), ...plugged.slice(1)];
  // The person closes the meter while the track is being replaced. Opening it again afterwards
  // would leave a capture running that nobody closes.
  user.replaceMicrophoneTrack.mockImplementation(() => store.unWatchMicAudioLevel().then(() => true));
  await store.handleDeviceListUpdated(lists());
  expect(store.micAudioTrack, 'a meter that was closed meanwhile').toBeUndefined();
});

test('another camera takes over what the one before showed', async () => {
  open('videoin front', 'videoin back');
  await store.detectDevices();
  // "front" is already in use and there is no error, so `takeCamera` returns at once and a working
  // picture is not interrupted.
  await store.setCurrentVideoDevice('front');
  expect(user.replaceCameraTrack).not.toHaveBeenCalled();

  Object.assign(user, { cameraTrack: openCapture(), cameraPreviewTrack: openCapture() });
  // An error makes choosing the same camera a new attempt: the error is cleared, the sending track
  // replaced and the open preview made anew.
  store.setCameraError('Could not start video source');
  await store.setCurrentVideoDevice('front');
  expect([store.cameraError, user.replaceCameraTrack.mock.calls]).toEqual([null, [['front']]]);
  expect(user.createCameraPreviewTrack).toHaveBeenCalledTimes(1);

  // A paused track is unpublished when the device changes, so the new camera does not go on by
  // itself. The next step wraps around, from place 1 of 2 back to place 0, and the count of
  // replaced tracks remains at the one from before.
  Object.assign(user, { cameraTrack: openCapture({ isPaused: true }) });
  await store.switchToNextVideoDevice();
  expect([store.currentVideoDeviceId, user.unPublishCameraTrack.mock.calls.length]).toEqual(['back', 1]);
  await store.switchToNextVideoDevice();
  expect([store.currentVideoDeviceId, user.replaceCameraTrack.mock.calls.length]).toEqual(['front', 1]);
});

test('a phone turns to the camera on its other side', async () => {
  open('videoin front', 'videoin wide', 'videoin back');
  platform.isMobileDevice = true;
  await store.detectDevices();
  // The capture made to look for the other camera. Its settings name the device that was found,
  // and it has to be stopped, or that camera would remain open.
  const found = { getSettings: () => ({ deviceId: 'back' }), stop: vi.fn() };
  mediaDevices.getUserMedia.mockResolvedValue({
    getVideoTracks: () => [found],
    getTracks: () => [found],
  } as unknown as MediaStream);

  // In the first round the search opens a capture and finds "back", while "front" is noted as
  // "user" in `cameraFacingModeCache`. The second and third round are answered from what is known
  // by then, so there is one call in the end.
  for (const [facingMode, next] of [
    ['user', 'back'],
    ['environment', 'front'],
    ['user', 'back'],
  ]) {
    user.cameraTrack = openCamera(facingMode!);
    await store.switchToNextVideoDevice();
    expect(store.currentVideoDeviceId).toBe(next);
  }
  expect(mediaDevices.getUserMedia).toHaveBeenCalledTimes(1);
  expect(found.stop).toHaveBeenCalledTimes(1);
});

test('a phone that opens one camera at a time turns to the other side, not to the next camera on the same one', async () => {
  open('videoin front', 'videoin portrait', 'videoin back');
  // With each attempt to open a second camera failing, the capabilities are what is left to tell
  // the side. The next in the list after "front" would be "portrait", which looks the same way.
  for (const camera of plugged) {
    const facingMode = [camera.deviceId === 'back' ? 'environment' : 'user'];
    Object.assign(camera, { getCapabilities: () => ({ facingMode }) });
  }
  platform.isMobileDevice = true;
  await store.detectDevices();
  mediaDevices.getUserMedia.mockRejectedValue(new DOMException('Could not start video source', 'NotReadableError'));
  user.cameraTrack = openCamera('user');
  await store.switchToNextVideoDevice();
  expect(store.currentVideoDeviceId).toBe('back');
});

test.each([
  ['that opens several at a time', undefined],
  ['that opens one at a time', new DOMException('Could not start video source', 'NotReadableError')],
])('an Android phone %s shows what is behind it with its main camera, not with the wide one', async (_, failure) => {
  open('videoin front', 'videoin wide', 'videoin main');
  // Names in the order of the devices above: "wide" carries number 2 and "main" number 0. Both
  // face back and "wide" is listed first, so neither the side nor the order is enough to pick the
  // right one.
  const names = ['camera2 1, facing front', 'camera2 2, facing back', 'camera2 0, facing back'];
  for (const [place, label] of names.entries()) {
    const facingMode = [label.endsWith('back') ? 'environment' : 'user'];
    Object.assign(plugged[place]!, { label, getCapabilities: () => ({ facingMode }) });
  }
  Object.assign(platform, { isAndroid: true, isMobileDevice: true });
  await store.detectDevices();
  // Without the exact id of "main" this browser hands out "wide", so accepting whatever a request
  // by facing mode returns would fail the test. With `failure` no capture is to be had, and the
  // choice must come from labels and capabilities.
  mediaDevices.getUserMedia.mockImplementation(async ({ video }) => {
    if (failure) throw failure;
    // The browser takes the first of those that fit equally.
    const found = { getSettings: () => ({ deviceId: video.deviceId === 'main' ? 'main' : 'wide' }), stop() {} };
    return { getVideoTracks: () => [found], getTracks: () => [found] } as unknown as MediaStream;
  });
  user.cameraTrack = openCamera('user');
  await store.switchToNextVideoDevice();
  expect(store.currentVideoDeviceId).toBe('main');
});

test.each([
  // There the media client's list, which follows, ends the choice.
  ['isAndroid', 'headset'],
  ['isIOS', 'default'],
] as const)('a headset takes over on a phone while it is connected: %s', async (name, afterwards) => {
  const phone = ['audioin default', 'audioout default', 'audioin own'];
  open(...phone);
  platform[name] = true;
  await store.detectDevices();
  expect(store.currentAudioDeviceId).toBe('default');
  // The headset's microphone and its speaker are two entries with different ids; the shared group
  // "bt" marks them as one unit.
  plugged = [...phone, 'audioin headset bt', 'audioout ear bt'].map((text) => device(text));
  mediaDevices.dispatchEvent(new Event('devicechange'));
  await settle();
  expect([store.currentAudioDeviceId, idsOf(store.availableAudioOutputDevices)]).toEqual(['headset', 'default,ear']);

  plugged = phone.map((text) => device(text));
  mediaDevices.dispatchEvent(new Event('devicechange'));
  await settle();
  expect(store.currentAudioDeviceId).toBe(afterwards);
  await store.handleDeviceListUpdated(lists());
  await settle();
  expect(store.currentAudioDeviceId).toBe('default');
});

test('an Android phone goes on with its loudspeaker when headphones are pulled out', async () => {
  const phone = ['audioin default', 'audioin speakerphone'];
  open(...phone, 'audioin wired');
  platform.isAndroid = true;
  await store.detectDevices();
  // The label contains "Headset", yet this is the phone's own earpiece, which appears when the
  // headphones go. Going by that word alone would move the call to it.
  plugged = [...phone.map((text) => device(text)), device('audioin ear', 'Headset earpiece')];
  mediaDevices.dispatchEvent(new Event('devicechange'));
  await settle();
  expect(store.currentAudioDeviceId).toBe('default');
});

test.each([
  ['a computer', 'headset', 'default'],
  ['a phone, which has no choice', undefined, undefined],
])('sounds find another speaker only while the chosen one is unplugged: %s', async (_, chosenId, standIn) => {
  const speakers = ['audioout desk', 'audioout default', 'audioout headset'];
  platform.isMobileDevice = !chosenId;
  open('audioin desk', ...speakers);
  await store.detectDevices();
  // On a phone this returns without doing anything, so the chosen id stays undefined and the
  // sounds are left to the system throughout.
  store.setCurrentAudioOutputDevice('headset');
  const replug = async (...devices: string[]) => {
    plugged = devices.map((text) => device(text));
    mediaDevices.dispatchEvent(new Event('devicechange'));
    await settle();
  };
  await replug('audioin desk', ...speakers.slice(0, 2));
  expect(store.usedAudioOutputDeviceId).toBe(standIn);
  await store.detectDevices({ forceDetection: true });
  await replug('audioin desk', ...speakers);
  expect(store.usedAudioOutputDeviceId).toBe(chosenId);
});

test("where the browser lists no default speaker, sounds stay on the system's own until another one is chosen", async () => {
  const units = ['audioin desk', 'audioout laptop', 'audioout ear'];
  // Each visit has a new store and the same storage. The first one stores nothing, because the
  // system's own speaker was not chosen by anybody; the last one stores it, because the person
  // went back to it on purpose.
  const visit = async () => {
    open(...units);
    await store.detectDevices();
    return [
      idsOf(store.availableAudioOutputDevices),
      store.usedAudioOutputDeviceId,
      getLocalStorageItem('audiooutput'),
    ];
  };
  expect(await visit()).toEqual([',laptop,ear', '', null]);
  store.setCurrentAudioOutputDevice('ear');
  expect(await visit()).toEqual([',laptop,ear', 'ear', 'ear']);
  store.setCurrentAudioOutputDevice('');
  expect(await visit()).toEqual([',laptop,ear', '', '']);
});

test('devices that are allowed late are those of the last time', async () => {
  // The keys are in the order of `chosen`, so the values can be compared with it directly.
  const lastUsed = { camera: 'back', microphone: 'headset', audiooutput: 'ear' };
  for (const [kind, id] of Object.entries(lastUsed)) setLocalStorageItem(kind, id);
  open();
  await store.detectDevices();
  const found = [
    'videoin front',
    'videoin back',
    'audioin default',
    'audioin headset',
    'audioout desk',
    'audioout ear',
  ];
  plugged = found.map((text) => device(text));
  // No detection is asked for here: the permission event alone has to refresh the lists and bring
  // back all three stored devices instead of the first ones.
  setPermission('microphone', 'granted');
  await vi.waitFor(() => expect(chosen()).toEqual(Object.values(lastUsed)));
});

test('a permission that is taken away ends the device, and one that is given makes it usable', async () => {
  open('videoin front', 'audioin desk');
  // The store asks for the permissions asynchronously; an event sent before the answer would find
  // nobody listening.
  await settle();
  store.setShouldEnableMicrophoneAfterJoin(true);
  setPermission('microphone', 'denied');
  // Checked right after the event without waiting: the microphone has to end at once. The camera
  // keeps its state, as its own permission has not changed.
  expect(user.deleteMicrophoneTrack).toHaveBeenCalledTimes(1);
  expect(store).toMatchObject({
    microphoneError: 'Microphone permission denied by user',
    detectDevicesError: 'NotAllowedError',
    shouldEnableMicrophoneAfterJoin: false,
    cameraError: null,
  });
  setPermission('microphone', 'granted');
  expect([store.hasDeviceError, store.hasDetectDevicesError]).toEqual([false, false]);
  await vi.waitFor(() => expect(chosen().slice(0, 2)).toEqual(['front', 'desk']));
  // Listing the devices is enough after a permission was given; a detection by the client could
  // open them or ask the person again.
  expect(user.client.detectDevices).not.toHaveBeenCalled();
});

test('where the browser wants to ask again, what is known stays until a press', async () => {
  const devices = ['videoin front', 'audioin desk', 'audioout default', 'audioout ear'];
  open(...devices);
  await store.detectDevices();
  store.setCurrentAudioOutputDevice('ear');
  const known = chosen();
  // One entry per kind, without id or label, is what a browser lists while it hides the devices.
  // Taking these over would wipe out the choices in the middle of a call.
  plugged = ['videoin', 'audioin', 'audioout'].map((kind) => device(`${kind} `, ''));
  setPermission('microphone', 'prompt');
  mediaDevices.dispatchEvent(new Event('devicechange'));
  await settle();
  expect([chosen(), store.usedAudioOutputDeviceId, store.hasAvailableAudioDevice]).toEqual([known, 'ear', true]);

  // The media client reports what it sees.
  await store.handleDeviceListUpdated({ audio: [], video: [] });
  // Stands for the person's consent: once the detection has run, the browser shows the real
  // devices again.
  user.client.detectDevices.mockImplementation(async () => {
    plugged = devices.map((text) => device(text));
    return { ...lists(), availability: { audio: { available: true }, video: { available: true } } };
  });
  // `mustDetect` is false, but with the list emptied and a refresh finding nothing usable,
  // `chooseIfNone` still falls back to a detection, and the chosen speaker survives it.
  await store.chooseIfNone('microphone', false);
  expect([store.currentAudioDeviceId, store.usedAudioOutputDeviceId]).toEqual(['desk', 'ear']);
});

test('the level meter leaves no microphone open', async () => {
  open('audioin desk');
  await store.detectDevices();
  const { createMicrophoneAudioTrack: capture, deleteTrack } = user.client;
  await store.watchMicAudioLevel();
  await store.watchMicAudioLevel();
  // The second start closes the first capture before the count is taken: two opened, one deleted.
  // Stopping the meter then deletes the second.
  expect([capture.mock.calls.length, deleteTrack.mock.calls.length]).toEqual([2, 1]);
  await store.unWatchMicAudioLevel();
  expect(deleteTrack).toHaveBeenCalledTimes(2);

  // The meter is stopped while its capture is still being opened. The track that arrives too late
  // has to be deleted without being listened to, hence three deleted but still two calls of
  // `watchAudioLevel`.
  capture.mockImplementationOnce(async () => {
    await store.unWatchMicAudioLevel();
    return openCapture({ isPublished: false });
  });
  await store.watchMicAudioLevel();
  expect([capture.mock.calls.length, deleteTrack.mock.calls.length]).toEqual([3, 3]);
  expect(user.rootStore.audioLevelWatcherStore.watchAudioLevel).toHaveBeenCalledTimes(2);

  capture.mockRejectedValueOnce(new Error('Permission denied'));
  await store.watchMicAudioLevel();
  expect(store.microphoneError).toBe('Permission denied');
});

test('on an iPhone the meter hands its capture to the call and goes on listening to it', async () => {
  open('audioin desk');
  platform.isIOS = true;
  await store.detectDevices();
  const { watchAudioLevel, stopWatchAudioLevel } = user.rootStore.audioLevelWatcherStore;
  await store.watchMicAudioLevel();
  const own = store.micAudioTrack!;
  // Moves the live capture out of the meter's hands, so that closing the meter cannot end what the
  // call is about to take over.
  store.preserveMicAudioTrackForPromotion();
  expect([store.micAudioTrack, store.iosMicTrackForPromotion]).toEqual([undefined, own]);

  await store.unWatchMicAudioLevel();
  expect(stopWatchAudioLevel).toHaveBeenLastCalledWith(own.mediaStreamTrack);
  // The meter listens to the kept capture again instead of opening a second one. The counts at the
  // end show it: one capture made, none deleted.
  await store.watchMicAudioLevel();
  expect(watchAudioLevel).toHaveBeenLastCalledWith(own.mediaStreamTrack, expect.any(Function));

  const clean = { readyState: 'live' } as MediaStreamTrack;
  const change = (track: MediaStreamTrack) =>
    (own.observer as Emitter<LocalTrackEvents>).emit('track-changed', { track });
  // The capture can exchange its underlying track while the meter runs. The meter must let go of
  // the old one and listen to the new one, or the level would come from a track no longer in use.
  change(clean);
  expect(stopWatchAudioLevel).toHaveBeenLastCalledWith(own.mediaStreamTrack);
  expect(watchAudioLevel).toHaveBeenLastCalledWith(clean, expect.any(Function));
  await store.unWatchMicAudioLevel();
  // After the meter has stopped, a further exchange must not start it again, so the last track it
  // listened to is still `clean`.
  change(own.mediaStreamTrack);
  expect(watchAudioLevel).toHaveBeenLastCalledWith(clean, expect.any(Function));
  expect(
    [user.client.createMicrophoneAudioTrack, user.client.deleteTrack].map(({ mock }) => mock.calls.length),
  ).toEqual([1, 0]);
});
