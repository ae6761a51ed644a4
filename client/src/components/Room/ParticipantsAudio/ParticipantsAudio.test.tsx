// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { audioElementPool } from '#modules/MediaElements/AudioElementPool.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { ParticipantsAudio } from './ParticipantsAudio.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/**
 * The name of the error matters: AudioTrack hands a refused play() to the cover only for
 * NotAllowedError. A refused setSinkId() is merely logged, whatever its name.
 */
const refuse = async () => {
  throw new DOMException('Not now', 'NotAllowedError');
};
let root: Root;
let voices: HTMLAudioElement[];
const playing = () => voices.map(({ paused }) => !paused);
const findCover = () => document.querySelector('button');

beforeEach(() => {
  voices = [];
  // Each acquisition gives a new element, kept in the order of the tracks, so the tests can look
  // at the voices without searching the page.
  vi.spyOn(audioElementPool, 'acquireMedia').mockImplementation(() => {
    const voice = new Audio();
    voices.push(voice);
    return voice;
  });
});
afterEach(() => {
  // Unmounting takes AudioTrack's listeners off the document, so the presses of a later test don't
  // start these voices.
  act(() => root.unmount());
  vi.restoreAllMocks();
  document.body.replaceChildren();
});

/**
 * The stores hold just what the components read here. Without a device store the speaker id falls
 * back to an empty string. The async act lets the promises of play() and setSinkId() settle before
 * a test looks at the result.
 */
async function hearTwo(deviceStore = {}) {
  const roomAudioTracks = ['anna', 'boris'].map((id) => ({ track: { id }, peerStore: { name: id } }));
  const stores = { roomStore: { roomAudioTracks }, participantStore: { deviceStore } };
  root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () =>
    root.render(
      <StoresContext value={stores as never}>
        <ParticipantsAudio />
      </StoresContext>,
    ),
  );
}

test('voices play uncovered where the browser lets no page choose a speaker', async () => {
  vi.spyOn(HTMLMediaElement.prototype, 'setSinkId').mockImplementation(refuse);
  await hearTwo();
  expect([playing(), findCover()]).toEqual([[true, true], null]);
});

test('voices that come while the devices have to be allowed anew move to the chosen speaker afterwards', async () => {
  const setSinkId = vi.spyOn(HTMLMediaElement.prototype, 'setSinkId').mockImplementation(refuse);
  // It has to be observable, since AudioTrack follows the list of devices with a MobX reaction.
  const deviceStore = observable({ usedAudioOutputDeviceId: 'ear', availableAudioOutputDevicesLocal: ['ear'] });
  await hearTwo(deviceStore);
  // Forgets the refused calls made at the start, so that only those caused by the new list are
  // counted below.
  setSinkId.mockReset().mockResolvedValue();
  // The content is the same, but a new array is a change to the reaction, which compares by
  // identity. Each of the two voices then asks for "ear" once.
  runInAction(() => (deviceStore.availableAudioOutputDevicesLocal = ['ear']));
  expect(setSinkId.mock.calls).toEqual([['ear'], ['ear']]);
});

test('where sound itself is held back, one click starts every voice', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(refuse);
  await hearTwo();
  expect(playing()).toEqual([false, false]);
  play.mockRestore();
  await act(async () => findCover()!.click());
  expect([playing(), findCover()]).toEqual([[true, true], null]);
});

test('voices that a telephone call has stopped are heard again at a press, or when the page is seen again', async () => {
  await hearTwo();
  const interrupt = () => voices.forEach((voice) => voice.pause());
  const press = (type: string) => act(async () => void document.dispatchEvent(new Event(type)));
  interrupt();
  // The press does reach play(), but the refusal sends both voices to the cover instead of
  // starting them.
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(refuse);
  await press('touchend');
  expect([playing(), findCover() !== null]).toEqual([[false, false], true]);
  play.mockRestore();
  // This click goes to the document and not to the cover, so it is AudioTrack's own listener that
  // starts the paused voices.
  await press('click');
  expect(playing()).toEqual([true, true]);

  interrupt();
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  const turnTo = (state: DocumentVisibilityState) => {
    // The state is set before the event because the listener reads it at once, and plays only when
    // it is "visible".
    visibility.mockReturnValue(state);
    return act(async () => void document.dispatchEvent(new Event('visibilitychange')));
  };
  await turnTo('hidden');
  expect(playing()).toEqual([false, false]);
  await turnTo('visible');
  expect(playing()).toEqual([true, true]);
});
