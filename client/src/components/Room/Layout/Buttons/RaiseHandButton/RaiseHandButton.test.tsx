// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MyPeer } from '#modules/Peers/MyPeer.ts';
import { createTestClient, TestMediaPeer } from '#modules/Peers/testMediaPeer.fixture.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { RoomType } from '#shared/rooms.ts';
import { RaiseHandButton } from './RaiseHandButton.tsx';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
// Tells React that updates here are wrapped in act, which it would otherwise warn about.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Longer than the button's rest of 700 ms, so a rest counted from the click alone would be over
 * before the hand goes up.
 */
const answerMs = 2000;

// Counted from the first press, the answer comes at 2000. The second press at 2699 is 699 ms after
// it and is ignored. The third at 4700 is 2700 ms after it, so it counts, and the hand is down at
// 6700.
test('a hand that goes up late stays up for whoever presses again just then, and goes down at the next press', async () => {
  const sdkPeer = new TestMediaPeer('me', {}, { isMe: true });
  // The record comes back through the peer's observer after the delay, as over a slow line.
  const client = createTestClient([sdkPeer], async (record) => {
    await new Promise((resolve) => setTimeout(resolve, answerMs));
    sdkPeer.observer.emit('app-data-updated', record);
  });
  const myPeer = new MyPeer({ client, sdkPeer, roomType: RoomType.Lesson });
  const place = document.body.appendChild(document.createElement('div'));
  const root = createRoot(place);
  await act(async () =>
    root.render(
      <StoresContext value={{ roomStore: { myPeer } } as never}>
        <RaiseHandButton />
      </StoresContext>,
    ),
  );
  const pressAndWait = async (milliseconds: number) => {
    act(() => place.querySelector('button')!.click());
    await act(() => vi.advanceTimersByTimeAsync(milliseconds));
    return myPeer.isHandRaised;
  };
  expect(await pressAndWait(answerMs + 699)).toBe(true);
  expect(await pressAndWait(answerMs + 1)).toBe(true);
  expect(await pressAndWait(answerMs)).toBe(false);
  act(() => root.unmount());
  myPeer.reset();
});
