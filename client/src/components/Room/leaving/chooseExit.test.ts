// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RoomRole, SpaceRole } from '#shared/roles.ts';
import { RoomLeavingState } from '#shared/rooms.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';
import { getCallLimitStamp, isCallLimitStampActive } from './callLimitStamp.ts';
import { chooseExit } from './chooseExit.ts';
import { buildEndCallUrl } from './endCallPage.ts';

/**
 * Taken from the function's own parameter, so the made-up stores follow its signature.
 */
type Stores = Parameters<typeof chooseExit>[0];

/**
 * A fixed moment, against which the stamps and the start of the call are reckoned.
 */
const NOW = Date.parse('2026-03-01T12:00:00Z');

beforeEach(() => {
  // Only Date is faked; timers keep running as usual.
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
  vi.spyOn(featureFlags, 'isOn').mockReturnValue(true);
  // Stamps lie in local storage under the room's alias, and nearly all cases use the same one. A
  // stamp left by one case would break the next that expects none.
  localStorage.clear();
  sessionStorage.clear();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const { Left, LeftDueCallKickedOut, LeftDueCallTimeLimit } = RoomLeavingState;
/**
 * The path carries the alias and the query the room id, both as leave sets them by default.
 */
const feedbackOfGuest =
  '/end-call/demo?utm_source=edu&utm_medium=participant&utm_content=exitconference&user_source=conference&room_id=room';
/**
 * Spread into a person, this gives the rights in the room as well as in the space, since leave
 * derives them from separate roles.
 */
const owner = { roleInRoom: RoomRole.Owner, userId: 'olga', roleInSpace: SpaceRole.Owner };
const redirectUrl = 'https://thanks.example/';

/**
 * Each row holds a title, what differs from a plain guest, and the expected exit. The exit is
 * matched in part, so a field that a row leaves out is not checked: the guest in a frame of ours,
 * for one, says nothing about isReplaced.
 */
const exits: [string, Person, object][] = [
  ['a guest', {}, { address: feedbackOfGuest, isReplaced: false, state: { endCallDialog: 'feedback' } }],
  ['a guest of a room with an address', { redirectUrl }, { address: '/space/', isReplaced: true, newTab: redirectUrl }],
  [
    'such a guest in a frame of a brand',
    { redirectUrl, frame: 'branded' },
    { address: '/thanks/demo?iswhitelabel=1', isReplaced: true, newTab: redirectUrl },
  ],
  ['such a guest in a frame of ours', { redirectUrl, frame: 'ours' }, { address: '/thanks/demo', newTab: redirectUrl }],
  ['a guest with an account there', { redirectUrl, frame: 'ours', userId: 'boris' }, { address: '/space/' }],
  ['a guest of a room with a script', { redirectUrl: 'javascript:alert(1)' }, { address: feedbackOfGuest }],
  ['a moderator of such a room', { ...owner, redirectUrl }, { address: '/end-call/demo?&to=/space/space' }],
  [
    'an owner on the free plan when the time is over',
    { ...owner, plan: 'free', reason: LeftDueCallTimeLimit },
    { address: '/end-call/demo', isReplaced: true, state: { endCallDialog: 'callTimeLimit', roomAlias: 'demo' } },
  ],
  ['a guest at that time', { plan: 'free', reason: LeftDueCallTimeLimit }, { address: feedbackOfGuest }],
  [
    'an owner after a first call',
    { ...owner, hasAnyCall: false },
    {
      address: '/end-call/demo',
      isReplaced: true,
      state: { endCallDialog: 'feedback', postCallSummary: { peakPeers: 2, callDuration: 300, hasValidCall: true } },
    },
  ],
  ['somebody in a frame of a brand', { frame: 'branded' }, { address: `${feedbackOfGuest}&isWhiteLabel=1` }],
  [
    'a participant of a breakout room',
    { alias: 'side' },
    { address: feedbackOfGuest.replace('demo', 'side'), state: { roomId: 'room' } },
  ],
  [
    'somebody who is put out of one',
    { parentRoomId: 'main', reason: LeftDueCallKickedOut },
    { isReplaced: true, state: { parentRoomId: 'main' } },
  ],
];
test.each(exits)('the way of %s', (_, person, exit) => {
  expect(chooseExit(leave(person))).toMatchObject(exit);
  // The stamp depends on the reason alone, not on the role: the guest at the time limit leaves one
  // too, with an empty userId. Every other row must leave none.
  const isStamped = person.reason === LeftDueCallTimeLimit;
  expect(getCallLimitStamp('demo')).toEqual(
    isStamped ? { spaceId: 'space', roomAlias: 'demo', userId: person.userId ?? '', endedAt: NOW } : null,
  );
});

test.each([
  ['idle', false],
  ['uploading', true],
  ['failed', false],
])('after a first call whose recording is %s, it can be shared: %s', (recording, hadRecording) => {
  // With hasAnyCall false the owner gets a summary after the call, the part of the state that
  // tells of the recording.
  const exit = chooseExit(leave({ ...owner, hasAnyCall: false, recording }));
  expect(exit).toMatchObject({ state: { postCallSummary: { hadRecording } } });
});

// White label alone adds nothing here, as the page is not in a frame; the row with a branded frame
// shows the parameter that appears otherwise.
test('an address without anything to tell has no question mark', () => {
  expect(buildEndCallUrl({ utm: '', roomAlias: 'demo', isIframe: false, isWhiteLabel: true })).toBe('/end-call/demo');
});

// The limit itself is outside: 299 000 ms are less than the wait of 300 000, but 300 000 are not.
// The last two rows fail before any time is compared, one by its alias and one because endedAt is
// text.
test.each([
  ['just before five minutes are over', { endedAt: NOW - 299_000 }, true],
  ['after five minutes', { endedAt: NOW - 300_000 }, false],
  ['of another room', { endedAt: NOW, roomAlias: 'other' }, false],
  ['that is spoilt', { endedAt: String(NOW) as unknown as number }, false],
])('a stamp %s', (_, change, isActive) => {
  // The change comes last, so it overrides the alias or adds the time.
  const stamp = { spaceId: 'space', roomAlias: 'demo', userId: '', ...change };
  expect(isCallLimitStampActive(stamp, 'demo')).toBe(isActive);
});

/**
 * Every field may be left out; an empty person is a guest without an account who has left the room
 * "demo" in the ordinary way.
 */
interface Person {
  alias?: string;
  parentRoomId?: string;
  reason?: RoomLeavingState;
  roleInRoom?: RoomRole;
  roleInSpace?: SpaceRole;
  userId?: string;
  redirectUrl?: string;
  /** The brand's free plan, or a paid one. */
  plan?: 'free';
  /**
   * True unless given, so a case has to say false to be a first call.
   */
  hasAnyCall?: boolean;
  recording?: string;
  /**
   * Either value puts the page in a frame, and only "branded" makes it white label as well.
   * Without one there is no frame.
   */
  frame?: 'ours' | 'branded';
}

/** The stores as they stand when the person has left. */
function leave(person: Person): Stores {
  // Defaults apply to what is undefined, so a row names only what makes it special.
  const { alias = 'demo', reason = Left, roleInRoom = RoomRole.Guest, frame } = person;
  // Follows from the role in the room only; owning the space is set separately by roleInSpace.
  const isAdmin = roleInRoom === RoomRole.Owner;
  // Holds just a few fields of each store, hence the cast through unknown. The numbers agree with
  // each other: a call of 300 seconds that was joined 300 000 ms before NOW.
  return {
    authStore: { isUser: Boolean(person.userId) },
    userStore: { id: person.userId, planAlias: undefined, meta: { hasAnyCall: person.hasAnyCall ?? true } },
    spaceStore: { isSpaceOwner: person.roleInSpace === SpaceRole.Owner, space: { accountId: 'account' } },
    paymentStore: { currentPlan: { alias: person.plan ? 'vortaxel_free' : 'business' } },
    recordStore: { cloudRoomRecorder: { status: person.recording ?? 'idle' } },
    participantStore: {
      roomPermissions: { canUseSpaceRoomsList: isAdmin },
      clientUniqueId: 'browser',
      // Gives the same role as roomStore.roleInRoom, so it doesn't matter which of the two is
      // asked.
      getRoomRole: () => roleInRoom,
    },
    roomStore: {
      id: 'room',
      type: 'lesson',
      roomAlias: alias,
      parentRoomId: person.parentRoomId ?? null,
      spaceId: 'space',
      redirectUrl: person.redirectUrl ?? null,
      roleInRoom,
      isIframe: frame !== undefined,
      isWhiteLabel: frame === 'branded',
      peakParticipantsInRoom: 2,
      roomCall: { duration: 300, joinedAt: NOW - 300_000 },
      calls: { callId: 'call' },
      accessLinks: { originalRole: null },
    },
    uiStore: { isRoomLeft: true, roomLeavingState: reason },
  } as unknown as Stores;
}
