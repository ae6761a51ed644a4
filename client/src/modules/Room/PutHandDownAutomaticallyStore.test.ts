/*
 * Drives the store with events posted on the real bus, while the toasts module is mocked and time
 * is faked. Each case plays a list of named steps, then moves the clock to just before and just
 * after the end of the countdown. The options the store passed to the toast are kept in `asked`,
 * through which the mock and the steps call its callbacks back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '../Bus/eventBus.ts';
import type { MyPeer } from '../Peers/MyPeer.ts';
import { CallEvent } from '#shared/busEvents.ts';
import { PutHandDownAutomaticallyStore } from './PutHandDownAutomaticallyStore.ts';

vi.mock('#ui-kit/toasts.tsx', () => ({
  showSuccessToast: vi.fn((_text, options) => {
    asked = options;
    if (!isAnotherToastShown) options.onOpen();
  }),
  // `asked` stays set after closing, so the `keep` case can still see that the question was put.
  dismissToast: () => asked?.onClose(),
  hasToast: () => asked !== undefined,
}));
let isAnotherToastShown = false;
let asked: { onClose(): void; buttonProps: { onClick(): void } } | undefined;

beforeEach(() => {
  // Left over from an earlier case, it would make `hasToast` true and the store would not ask.
  asked = undefined;
  isAnotherToastShown = false;
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

const becomeSpeaker = (id: string) => eventBus.post(CallEvent.ActiveSpeakerChanged, { peer: { id } });
const speak = () => eventBus.post(CallEvent.MyPeerAudioVolumeChanged, { volume: 3 });

test.each([
  ['after speaking it goes down by itself', ['me', 'sound'], true, false],
  ['unless the person keeps it up', ['me', 'sound', 'keep'], true, true],
  ['nobody’s goes down unasked, while the question waits for its turn', ['busy', 'me', 'sound'], true, true],
  ['a cough two seconds ago is no speech', ['sound', 'me', 'silence'], false, true],
  ['another who takes over leaves it up', ['me', 'other', 'sound'], false, true],
])('%s', (_, events, isAsked, isUpAtLast) => {
  const myPeer = {
    peerId: 'me',
    isHandRaised: true,
    toggleRaiseHand: () => (myPeer.isHandRaised = !myPeer.isHandRaised),
  };
  const store = new PutHandDownAutomaticallyStore({ myPeer: myPeer as unknown as MyPeer });
  const happen: Record<string, () => unknown> = {
    busy: () => (isAnotherToastShown = true),
    me: () => becomeSpeaker('me'),
    // Cancels the pending check of `me`, so no question follows.
    other: () => becomeSpeaker('other'),
    silence: () => vi.advanceTimersByTime(100),
    keep: () => {
      vi.advanceTimersByTime(2000);
      asked?.buttonProps.onClick();
    },
    sound: () => {
      speak();
      vi.advanceTimersByTime(1);
    },
  };
  for (const event of events) happen[event]!();
  vi.advanceTimersByTime(2000);
  expect(asked !== undefined).toBe(isAsked);
  // The question opens at 2000 ms, so the hand is due at 12000: still up at 11901, down at 12101.
  vi.advanceTimersByTime(9900);
  expect(myPeer.isHandRaised).toBe(true);
  vi.advanceTimersByTime(200);
  expect(myPeer.isHandRaised).toBe(isUpAtLast);
  store.dispose();
});
