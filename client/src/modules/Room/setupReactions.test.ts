/*
 * Runs the real reactions against a small fake room and changes its observables as a call would.
 * One test takes away the right to share a screen while its source is being chosen, and looks at
 * the screen before and after the choice. The other lets a shared screen appear.
 */
import { observable, runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import { setupReactions } from './setupReactions.ts';

/** Somebody in a call who shares their screen, and is just choosing another one. */
function createRoom() {
  const screen = observable({
    isBusy: true,
    isDisabled: false,
    async disable() {
      this.isDisabled = true;
    },
  });
  const participantStore = { screenTrackSharing: screen, pdfTrackSharing: {} };
  const rootStore = { authStore: { accessTokenDecoded: {} }, participantStore, spaceStore: {} };
  const gotoFirstPage = vi.fn();
  const myPeer = observable({ hasScreenSharingPermission: true, hasCameraPermission: true, appData: {} });
  // Shallow, so a replaced field is noticed but a change inside a plain value is not. That is why
  // a test assigns a new list of tracks and does not push to the old one.
  const room = observable(
    {
      rootStore,
      myPeer: myPeer as typeof myPeer | null,
      roomScreenVideoTracks: [] as object[],
      grid: { slots: { pagination: { gotoFirstPage } } },
      activeSpeakers: { setAudioTracks() {} },
      broadcast: {},
    },
    {},
    { deep: false },
  );
  return { room, screen, myPeer, gotoFirstPage, disposers: setupReactions(room as never) };
}
type Room = ReturnType<typeof createRoom>;

// The function changes the room in the same step in which the choice ends; the last value tells
// whether the screen must be off afterwards.
test.each<[string, (room: Room) => void, boolean]>([
  ['ends with the right to share it', () => {}, true],
  ['goes on when the right is back by then', ({ myPeer }) => (myPeer.hasScreenSharingPermission = true), false],
  ['waits for the way back into a lost call', ({ room }) => (room.myPeer = null), false],
])('a screen that is being exchanged %s', async (_, meanwhile, isEnded) => {
  const created = createRoom();
  const { screen, myPeer, disposers } = created;
  runInAction(() => (myPeer.hasScreenSharingPermission = false));
  expect(screen.isDisabled).toBe(false);
  // In one action, so the wait for isBusy sees both changes together.
  runInAction(() => {
    meanwhile(created);
    screen.isBusy = false;
  });
  // Lets the promises that follow the wait settle before the check.
  await new Promise((resolve) => setTimeout(resolve));
  expect(screen.isDisabled).toBe(isEnded);
  for (const dispose of disposers) dispose();
});

test('a screen that is shared comes into view, whichever page of tiles is open', () => {
  const { room, disposers, gotoFirstPage } = createRoom();
  runInAction(() => (room.roomScreenVideoTracks = [{}]));
  expect(gotoFirstPage).toHaveBeenCalledOnce();
  for (const dispose of disposers) dispose();
});
