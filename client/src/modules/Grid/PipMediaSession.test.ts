/*
 * Checks, with a stubbed navigator for each vendor, whether the browser hears about the microphone
 * at all.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { PipMediaSession } from './PipMediaSession.ts';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['Google Inc.', [[false]]],
  // There it would silence the microphone for good.
  ['Apple Computer, Inc.', []],
])('a browser by %s is told that the microphone is off: %j', (vendor, told) => {
  const setMicrophoneActive = vi.fn();
  vi.stubGlobal('navigator', { vendor, mediaSession: { setMicrophoneActive, setActionHandler() {} } });
  const devices = { isAudioDisabled: true, isVideoDisabled: true, toggleMicrophone: vi.fn(), toggleCamera: vi.fn() };
  // The disabled microphone is reported as active = false, which gives the single call [false];
  // setCameraActive is absent and therefore skipped.
  new PipMediaSession(devices).showDevices();
  expect(setMicrophoneActive.mock.calls).toEqual(told);
});
