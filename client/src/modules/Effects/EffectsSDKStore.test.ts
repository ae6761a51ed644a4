/*
 * Drives EffectsSDKStore with a fake participant store whose media client is a real Emitter, so
 * that a test can start the kit through init or report failures as events. Script loading, notices
 * and telemetry are replaced, and their calls are what the tests count. The variables below are
 * filled anew before each test, and a test may change them before it opens a store.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Emitter } from '#media-client/Emitter.ts';
import type { MediaClientEvents } from '#media-client/types.ts';
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import { showErrorNotice } from '#ui-kit/toasts.tsx';
import { settings } from '../../settings.ts';
import { tryLoadScript } from '../Chunks/loadScript.ts';
import { featureFlags } from '../Telemetry/featureFlags.ts';
import { logger } from '../Telemetry/logger.ts';
import { TelemetryCollector } from '../Telemetry/TelemetryCollector.ts';
import { EffectsSDKStore } from './EffectsSDKStore.ts';

vi.mock('../Chunks/loadScript.ts', () => ({ tryLoadScript: vi.fn() }));
vi.mock('#ui-kit/toasts.tsx', () => ({ showErrorNotice: vi.fn() }));
const load = vi.mocked(tryLoadScript);

const effects = { blur: { power: 0.5 } };
let observer: Emitter<MediaClientEvents>;
let initEffectsSDK: () => Promise<boolean>;
let userSettings: { effects: object; isDenoiserEnabled?: boolean; setDenoiserEnabled(isOn: boolean): void };
const cameraTrack = { applyEffects: vi.fn(async () => {}) };
/**
 * The kit's start is looked up when it is called, so a test can replace it. The fake has no
 * isNoiseSuppressionAvailable, so the store's reaction never reads isDenosierEnabled; unobserved,
 * it is computed on each read and sees changes in plain settings.
 */
const open = () =>
  new EffectsSDKStore({
    client: { observer, initEffectsSDK: () => initEffectsSDK() },
    userSettings,
    cameraTrack,
  } as unknown as ParticipantStore);

beforeEach(() => {
  // The clock is faked too, and the store measures the time between failures by it.
  vi.useFakeTimers();
  observer = new Emitter();
  // With this global present the store takes the kit as loaded and asks for no script.
  vi.stubGlobal('tsvb', {});
  initEffectsSDK = async () => true;
  userSettings = { effects, setDenoiserEnabled: (isOn) => (userSettings.isDenoiserEnabled = isOn) };
  vi.spyOn(featureFlags, 'waitForInit').mockResolvedValue(undefined);
  for (const level of ['debug', 'error'] as const) vi.spyOn(logger, level).mockImplementation(() => {});
  vi.spyOn(TelemetryCollector, 'pushEvent').mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  // This mock is made once for the whole file, so its calls would add up from test to test.
  cameraTrack.applyEffects.mockClear();
  vi.mocked(showErrorNotice).mockClear();
});

// A kit that breaks leaves the state at 0 and sets only the error, while a missing one gives -1
// without an error. The rejection is made inside a function, so it arises only when the store is
// there to catch it.
test.each([
  ['the kit starts', async () => true, { isLoaded: true, state: 1, error: null }, 1],
  ['there is no kit', async () => false, { isLoaded: false, state: -1, error: null }, 0],
  [
    'the kit breaks',
    () => Promise.reject(new Error('No GPU')),
    { isLoaded: false, state: 0, error: 'errors.effectsSdkNotLoaded' },
    0,
  ],
])('the last effects are shown once %s', async (_, start, expected, applied) => {
  initEffectsSDK = start;
  const store = open();
  await store.init();
  expect(store).toMatchObject({ ...expected, isBusy: false });
  expect(cameraTrack.applyEffects.mock.calls).toEqual(applied ? [[effects]] : []);
});

test.each([
  ['the maker has the same file', 'sha384-known', true, { isLoaded: true, error: null }],
  ['nobody has it', 'sha384-known', false, { isLoaded: false, error: 'errors.effectsSdkNotLoaded' }],
  ['nobody can say what the maker has', '', true, { isLoaded: false, error: 'errors.effectsSdkNotLoaded' }],
])('the script is not here, and %s', async (_, hash, isThere, expected) => {
  // Takes away the global from the setup, or the loader would never be asked.
  Reflect.deleteProperty(globalThis, 'tsvb');
  Object.assign(settings, { effectsKitHash: hash });
  load.mockImplementation(async (url) => {
    // The installation's own copy has an address that starts with a slash. It fails here, which
    // sends the store on to the maker's.
    const isLoaded = !url.startsWith('/') && isThere;
    if (isLoaded) vi.stubGlobal('tsvb', {});
    return isLoaded;
  });
  const store = open();
  await store.init();
  expect(store).toMatchObject({ ...expected, isBusy: false });
  expect(load.mock.lastCall?.[3]?.integrity).toBe(hash);
});

// The flag only changes the default, which gives way to a stored choice: the second init reads
// false again, yet true stays. A failure of the denoiser, however, is written to the settings as a
// choice.
test('noise suppression is as the person left it, else as the flag says, which is not kept', async () => {
  vi.spyOn(featureFlags, 'getFlagValue').mockReturnValue(false);
  const store = open();
  expect(store.isDenosierEnabled).toBe(true);
  await store.init();
  expect([store.isDenosierEnabled, userSettings.isDenoiserEnabled]).toEqual([false, undefined]);
  store.setDenoiserState(true);
  await store.init();
  expect([store.isDenosierEnabled, userSettings.isDenoiserEnabled]).toEqual([true, true]);

  observer.emit('denoiser-failed', { cause: 'No worklet' });
  expect([store.isDenosierEnabled, userSettings.isDenoiserEnabled]).toEqual([false, false]);
});

// The window runs from the last reported failure, not from the repeat at 14,999 ms, which only
// reaches the debug log. At 15,000 ms the difference is no longer below the limit, so the failure
// is reported again.
test('a failure that repeats is reported once in 15 seconds', () => {
  open();
  const fail = () => observer.emit('effects-failed', { operation: 'apply', error: new Error('Lost context') });
  fail();
  vi.advanceTimersByTime(14_999);
  fail();
  expect(
    [logger.error, logger.debug, TelemetryCollector.pushEvent].map((call) => vi.mocked(call).mock.calls.length),
  ).toEqual([1, 1, 1]);
  vi.advanceTimersByTime(1);
  fail();
  expect(logger.error).toHaveBeenCalledTimes(2);
  expect(showErrorNotice).not.toHaveBeenCalled();
  // The cause alone brings up the notice here; the failures above carry the operation "apply" and
  // no such cause.
  observer.emit('effects-failed', { cause: 'Session initialization failed' });
  expect(showErrorNotice).toHaveBeenCalledTimes(1);
});
