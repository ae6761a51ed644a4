import { observable, runInAction } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { WaitingSnackbarState } from '#modules/WaitingRoom/WaitingRoomManagement.ts';
import { showWaitingSnackbar } from '../../Toasts/WaitingSnackbars.tsx';
import { announceWaitingUsers } from './announceWaitingUsers.ts';

vi.mock('../../Toasts/WaitingSnackbars.tsx', () => ({
  showWaitingSnackbar: vi.fn(),
  dismissWaitingSnackbars: vi.fn(),
  WaitingToast: { User: 'user', Crowd: 'crowd' },
}));

afterEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(showWaitingSnackbar).mockClear();
});

/** A moderator in a call. `wait` says who waits, by one letter each. */
function moderate(roomTraits: object = {}, uiTraits: object = {}) {
  const shown: string[] = [];
  // Each of these pushes before its promise settles, so the list is complete as soon as `wait`
  // returns. Closing calls both hide functions; only one writes, so that one closing counts once.
  vi.stubGlobal('desktopWaitingRoomApi', {
    showJoinRequest: async (id: string) => shown.push(`box ${id}`),
    showCrowdJoinRequest: async () => shown.push('crowd box'),
    hideJoinRequest: async () => shown.push('closed'),
    hideCrowdJoinRequest: async () => {},
  });
  // The state has to move on as a notice appears, because announceWaitingUsers reads it to decide
  // whether the next change is news. Without this the crowd would be announced again at every
  // change.
  vi.mocked(showWaitingSnackbar).mockImplementation((_, user) => {
    shown.push(user ? `notice ${user.waitId}` : 'crowd notice');
    management.waitingSnackbarState = user ? WaitingSnackbarState.OneWaiting : WaitingSnackbarState.CrowdWaiting;
  });
  const management = observable({
    waitingUsers: [] as { waitId: string; name: string }[],
    waitingSnackbarState: WaitingSnackbarState.Initial as WaitingSnackbarState,
    // The reaction tracks these ids, so replacing the list with the same people in the same order
    // announces nothing.
    get waitingUsersIds(): string[] {
      return this.waitingUsers.map(({ waitId }) => waitId);
    },
    setWaitingSnackbarState: (state: WaitingSnackbarState) => void (management.waitingSnackbarState = state),
  });
  const room = { isRoomJoined: true, myPeer: { isModerator: true }, isWebinar: false, waitingRoomAudience: 'all' };
  const ui = observable({ isWaitingRoomsOpen: false, isDesktopAppSharingActive: false, ...uiTraits });
  announceWaitingUsers(observable({ ...room, ...roomTraits, waitingRoomManagement: management }) as never, ui as never);
  const wait = (...ids: string[]) =>
    runInAction(() => (management.waitingUsers = ids.map((waitId) => ({ waitId, name: waitId }))));
  return { shown, wait, management };
}

// In the first row `a` alone gives a notice and the state OneWaiting; `b` then makes a second
// person, which still gets through and gives the crowd notice.
test.each([
  ['one, then several', {}, {}, ['notice a', 'crowd notice']],
  ['in a webinar even one is a crowd', { isWebinar: true }, {}, ['crowd notice']],
  [
    'boxes stand in for notices while the screen is shared',
    {},
    { isDesktopAppSharingActive: true },
    ['box a', 'closed', 'crowd box'],
  ],
  ['whoever sees the requests needs no notice', {}, { isWaitingRoomsOpen: true }, []],
  ['who enters freely is not announced', { waitingRoomAudience: 'everybody' }, {}, []],
  ['others are not told', { myPeer: { isModerator: false } }, {}, []],
])('%s', (_, room, ui, expected) => {
  const { shown, wait } = moderate(room, ui);
  wait('a');
  wait('a', 'b');
  expect(shown).toEqual(expected);
});

test('a notice that was closed comes back with the next change, and a new person in the place of another has a box', () => {
  const { shown, wait, management } = moderate();
  wait('a', 'b');
  wait('a', 'b', 'c');
  // The state is not among the things the reaction tracks, so closing alone brings nothing back.
  // The next change of the list finds Initial and announces the crowd again.
  runInAction(() => (management.waitingSnackbarState = WaitingSnackbarState.Initial));
  wait('b', 'c');
  expect(shown).toEqual(['crowd notice', 'crowd notice']);

  const sharing = moderate({}, { isDesktopAppSharingActive: true });
  sharing.wait('a');
  sharing.wait('b');
  sharing.wait();
  // Boxes leave the state at Initial, so it is the remembered id that tells `b` from `a`: the box
  // of `a` closes before that of `b` opens, and the empty list closes the last one.
  expect(sharing.shown).toEqual(['box a', 'closed', 'box b', 'closed']);
});
