// @vitest-environment happy-dom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { BreakoutMoves } from '#modules/Breakout/BreakoutMoves.ts';
import { StoresContext } from '#modules/Root/StoresContext.ts';
import { BreakoutMoveReason, BreakoutReturnReason, RejoinReason } from '#shared/rooms.ts';
import { CommonSnackbar } from '#ui-kit/components/Snackbar/CommonSnackbar.tsx';
import { useBreakoutSession } from './useBreakoutSession.ts';

// No service answers here.
vi.hoisted(() => void (globalThis.fetch = () => new Promise(() => undefined)));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

/**
 * One mutable object for all tests. The moves get it through a function, so what Object.assign
 * changes here is seen at their next look.
 */
const place = { roomId: 'group', parentRoomId: 'main' as string | undefined, breakoutRooms: {} };
const storage = { getParentRoomId: () => 'main' };
const moves = new BreakoutMoves(
  storage as never,
  () => place as never,
  () => true,
);
// Vitest lifts this mock above the imports, when the moves do not exist yet. They are read inside
// getInstance, which runs only once a component asks for the store.
vi.mock('#modules/Breakout/breakoutRoomsHolder.ts', () => ({
  breakoutRoomsStore: { getInstance: () => ({ moves }), dispose() {} },
}));

/** Answers how the person is moved to another room. */
async function openRoom(participantStore = {}, uiStore = {}) {
  const roomCall = { reJoinReason: RejoinReason.Move, resetReJoinReason() {} };
  const roomStore = observable({ isRoomReJoined: false, roomCall });
  const Room = () => {
    useBreakoutSession();
    return <CommonSnackbar />;
  };
  const root = createRoot(document.body);
  // Unmounts even after a failed test, since every test renders into the same document body.
  onTestFinished(() => act(() => root.unmount()));
  await act(async () =>
    root.render(
      <StoresContext value={{ roomStore, uiStore, participantStore, paymentStore: {} } as never}>
        <Room />
      </StoresContext>,
    ),
  );
  // The title, the parent room and the reason are set before the flag rises, because the hook may
  // read them as soon as it sees the room rejoined.
  return (htmlTitle: string, parentRoomId: string | undefined, reason: typeof moves.moveReason) => {
    Object.assign(uiStore, { htmlTitle });
    Object.assign(place, { parentRoomId });
    runInAction(() => (moves.moveReason = reason));
    // The flag falls before it rises. Without that it would stay true from the second move on, and
    // nothing would be observed. Each step has its own act, so that effects run in between.
    for (const isRoomReJoined of [false, true])
      act(() => runInAction(() => Object.assign(roomStore, { isRoomReJoined })));
  };
}

test.each([
  ['a computer finds the panel with the groups', false, 1],
  ['a phone finds the call', true, 0],
])('a moderator who comes back from a group on %s', async (_, isMobile, expected) => {
  const uiStore = { setSidePanelContent: vi.fn(), setBreakoutRoomsOpen: vi.fn() };
  const move = await openRoom({ isMobile }, uiStore);
  // The panel is for a moderator of a session that is still running, so both are set up and just
  // the device differs between the two cases.
  Object.assign(place, { isModeratorRoomRole: true, breakoutRooms: { session: { status: 'started' } } });
  move('Demo', undefined, BreakoutReturnReason.UserAction);
  // The role is put back before the expectation, so a failure cannot hand it on to the next test.
  Object.assign(place, { isModeratorRoomRole: false });
  expect(uiStore.setSidePanelContent).toHaveBeenCalledTimes(expected);
});

test('whoever was moved several times behind another tab, where no notice fades, reads of the last move alone', async () => {
  // Installed before the room is rendered, so timers started by the notices are fake as well and
  // move only when the test advances them.
  vi.useFakeTimers();
  const move = await openRoom();
  const shown = () => document.querySelector<HTMLElement>('.Toastify__toast');
  /** As a page that is seen again does with what was closed. */
  const fade = () => {
    // No animation runs in this environment, so its end is announced by hand. The second that
    // follows lets pending timers finish, and the answer is the text of whatever notice is there
    // then.
    act(() => void shown()!.dispatchEvent(new Event('animationend')));
    act(() => void vi.advanceTimersByTime(1000));
    return shown()?.textContent;
  };

  // Makes four moves: to Group 1, back to Demo, to Group 2 and back again. No closing animation
  // ends in between, as behind a hidden tab.
  for (const group of ['Group 1', 'Group 2']) {
    move(group, 'main', BreakoutMoveReason.SessionStart);
    move('Demo', undefined, BreakoutReturnReason.SessionOver);
  }
  // A single fade must lead straight to the last message. Had the notices queued up, the text of
  // an earlier move would come first.
  expect(fade()).toBe('Session is over, you have been returned to Demo');
  // Closing the last notice must leave nothing behind it, so no older move is still waiting to be
  // shown.
  act(() => shown()!.click());
  expect(fade()).toBeUndefined();
});
