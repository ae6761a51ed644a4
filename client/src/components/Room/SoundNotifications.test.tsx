// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { playSound } from '#modules/PeersMedia/sounds.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { WaitingRoomManagement, WaitingSnackbarState } from '#modules/WaitingRoom/WaitingRoomManagement.ts';
import { SoundNotifications } from './SoundNotifications.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
// Everything else in the module stays real; only playSound is replaced, so that nothing sounds and
// its calls can be counted.
vi.mock('#modules/PeersMedia/sounds.ts', async (load) => ({ ...(await load<object>()), playSound: vi.fn() }));

let root: Root;
// One clock for all: what sounds rest from goes on.
beforeAll(() => void vi.useFakeTimers());
// The throttles live in the module and outlast a test. Ten seconds are more than their rest of
// five, so the next test's first knock sounds at once.
afterEach(() => {
  act(() => root.unmount());
  vi.advanceTimersByTime(10_000);
  vi.restoreAllMocks();
  vi.mocked(playSound).mockClear();
});

/** A moderator who can't see the notices, because of another window or the panel for sharing. */
function lookAway(reason: 'window' | 'panel', joinRequest = true) {
  // Just one of the two conditions for seeing a notice fails, depending on the reason.
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(reason !== 'window');
  const uiStore = observable({ isDesktopAppSharingActive: reason === 'panel' });
  const management = new WaitingRoomManagement({} as never);
  // Not observable on purpose of the test's steps: changing it sets off nothing by itself, and it
  // is read when the waiting list changes.
  const roomCall = { isJoinedCall: true };
  // Without isRoomJoined the counts of peers and raised hands stay at 0, so only the waiting room
  // can make a sound.
  const roomStore = {
    roomCall,
    waitingRoomManagement: management,
    notificationSettings: { joinRequest },
    calls: {},
    broadcast: {},
    demoBoard: {},
    embeddedContent: {},
    grid: { slots: { demo: [] } },
  };
  const stores = { roomStore, uiStore, participantStore: { deviceStore: {} } };
  root = createRoot(document.createElement('div'));
  act(() =>
    root.render(
      <StoresContext value={stores as never}>
        <SoundNotifications />
      </StoresContext>,
    ),
  );
  return {
    wait: (...ids: string[]) => management.setWaitingUsers(ids.map((waitId) => ({ waitId, name: waitId }))),
    roomCall,
    notice: (kind: keyof typeof WaitingSnackbarState) => management.setWaitingSnackbarState(WaitingSnackbarState[kind]),
    comeBack() {
      hasFocus.mockReturnValue(true);
      runInAction(() => (uiStore.isDesktopAppSharingActive = false));
    },
    // The count runs from the start of the test, not from the last call.
    knocksAfter(milliseconds: number) {
      vi.advanceTimersByTime(milliseconds);
      return vi.mocked(playSound).mock.calls.length;
    },
  };
}

test.each(['window', 'panel'] as const)('who asks behind a %s is heard, and not again with a notice', (reason) => {
  const { wait, roomCall, notice, comeBack, knocksAfter } = lookAway(reason);
  wait('a');
  // The list has already been heard, and the notice counts as late, so it adds no knock.
  notice('OneWaiting');
  expect(knocksAfter(500)).toBe(1);
  // Both come within the rest after the first knock and share one knock at its end: 2 in all.
  wait('a', 'b');
  wait('a', 'b', 'c');
  expect(knocksAfter(10_000)).toBe(2);
  // Whoever goes while the call is joined is forgotten, so "a" is new on coming back: 3.
  wait('b', 'c');
  wait('b', 'c', 'a');
  expect(knocksAfter(10_000)).toBe(3);

  // An empty list outside the call is passed over. The known ids stay, and the same three are no
  // news afterwards.
  roomCall.isJoinedCall = false;
  wait();
  roomCall.isJoinedCall = true;
  wait('b', 'c', 'a');
  expect(knocksAfter(10_000)).toBe(3);
  roomCall.isJoinedCall = false;
  wait();
  // The list is compared even before the call is joined again, so the one newcomer makes it 4.
  wait('b', 'c', 'a', 'who came meanwhile');
  roomCall.isJoinedCall = true;
  expect(knocksAfter(10_000)).toBe(4);

  // Looking again doesn't clear the late mark; only the next change of the list does. This notice
  // therefore stays silent.
  comeBack();
  notice('CrowdWaiting');
  expect(knocksAfter(10_000)).toBe(4);
  notice('Initial');
  // Now the notice can be seen, so the list leaves the sound to it: still 4 here, and 5 once the
  // notice comes.
  wait('a', 'b', 'c', 'd', 'e');
  expect(knocksAfter(10_000)).toBe(4);
  notice('CrowdWaiting');
  expect(knocksAfter(10_000)).toBe(5);
});

test('a crowd is heard every five seconds and once at its end, until somebody looks or has let them in', () => {
  const { wait, comeBack, knocksAfter } = lookAway('window');
  const crowd: string[] = [];
  // Thirty people come, at seconds 0 to 58. Knocks fall at 0, 5, 10 and so on up to 60, which
  // makes 13.
  for (let second = 0; second < 60; second += 2) {
    crowd.push(`${second}`);
    wait(...crowd);
    vi.advanceTimersByTime(2000);
  }
  expect(knocksAfter(20_000)).toBe(13);

  // "a" is heard at once, while the knock for "b" has to wait. By then the list is empty, so it is
  // dropped: 14.
  wait('a');
  wait('a', 'b');
  wait();
  expect(knocksAfter(20_000)).toBe(14);
  wait('a');
  wait('a', 'b');
  // The same again, but this time the waiting knock is dropped because the window has the focus:
  // 15.
  comeBack();
  expect(knocksAfter(20_000)).toBe(15);
});

test('where the sound is switched off nobody is heard', () => {
  const { wait, knocksAfter } = lookAway('window', false);
  wait('a');
  expect(knocksAfter(10_000)).toBe(0);
});
