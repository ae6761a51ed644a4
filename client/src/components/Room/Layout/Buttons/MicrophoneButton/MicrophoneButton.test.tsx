// @vitest-environment happy-dom
import { runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { createParticipant } from '#modules/Participant/testStores.fixture.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { AppState } from '#shared/busEvents.ts';
import { MicrophoneButton } from './MicrophoneButton.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// React looks for this flag and warns about updates in act when it is missing.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
// Nobody presses a key in the moment in which the page opens.
beforeEach(() => void vi.useFakeTimers().advanceTimersByTime(1000));
afterEach(() => void vi.useRealTimers());

/**
 * Moves the fake clock inside act, so that timers, promises and the renders they cause are done
 * before the next step.
 */
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const key = (type: 'keydown' | 'keyup') =>
  act(
    async () => void document.body.dispatchEvent(new KeyboardEvent(type, { code: 'Space', key: ' ', bubbles: true })),
  );

// The length of the press makes the difference. Both 1500 and 300 milliseconds turn the microphone
// on at first, but only the 300 count as a tap whose effect lasts into the next room.
test.each([
  ['talked with the space bar held is silent in the next room, though they let it go on the way there', 1500, true, []],
  ['holds the space bar the whole way to the next room is silent there', 1500, false, []],
  ['turned the microphone on with a tap is heard in the next room', 300, true, ['microphone']],
])('who %s', async (_, heldMs, isLetGo, heard) => {
  const { participant, deviceStore, client, roomStore, uiStore, myPeer } = createParticipant();
  Object.assign(myPeer, { isMe: true });
  // Device detection and level metering are replaced, so the test needs no real microphone.
  vi.spyOn(deviceStore, 'detectDevices').mockResolvedValue(false);
  vi.spyOn(deviceStore, 'watchMicAudioLevel').mockResolvedValue();
  // The hotkeys manager is shared by the whole module, so it is told directly that a room has been
  // joined.
  hotkeysManager.handleAppStateChange({ payload: AppState.RoomJoined } as never);
  const root = createRoot(document.createElement('div'));
  await act(async () =>
    root.render(
      <StoresContext value={{ participantStore: participant, roomStore, uiStore } as never}>
        <MicrophoneButton />
      </StoresContext>,
    ),
  );
  const setPeer = (peer: typeof roomStore.myPeer) => runInAction(() => (roomStore.myPeer = peer));

  await key('keydown');
  await wait(heldMs);
  expect(client.live).toEqual(['microphone']);
  // Leaves the first room: the participant is reset, the live tracks stop and the own peer goes
  // away. The key is still down at this point in all three cases.
  act(() => {
    participant.reset();
    for (const { mediaStreamTrack } of client.tracks) mediaStreamTrack.stop();
    setPeer(null);
  });
  // In the first and the third case the key comes up between the rooms, while there is no own
  // peer. In the second it stays down through the check.
  if (isLetGo) await key('keyup');
  // The new id is set before the peer returns, so whatever reacts to the peer already sees the
  // next room.
  runInAction(() => (roomStore.id = 'next'));
  act(() => setPeer(myPeer));
  client.observer.emit('channel-state-synced');
  // Gives a delayed start of the microphone time to happen, since a check made at once could miss
  // it.
  await wait(1000);
  expect(client.live).toEqual(heard);
  // Releases the key that the second case still holds, so that the shared manager does not carry
  // it into the next test.
  await key('keyup');
  act(() => root.unmount());
  participant.dispose();
});
