/*
 * Checks how people and requests are sorted into groups and how the right to demonstrate is summed
 * up. The rooms are plain objects with just a few fields, cast to the type that the function under
 * test takes. The groups are drawn as short texts or tuples, so that one comparison covers their
 * order, counters and contents.
 */
import { expect, test } from 'vitest';
import { summarizeDemoPermissions } from './GroupControls/demoPermissions.ts';
import { getParticipantsGroups, type ParticipantsGroupType } from './participantsGroups.ts';
import { getRequestGroups, type RequestGroupType } from './Requests/requestGroups.ts';

/**
 * Both types are derived from the signatures, so a change there reaches these casts by itself.
 */
type GroupPeople = Parameters<typeof getParticipantsGroups>[0];
type Waiting = Parameters<typeof getRequestGroups>[0];

const person = (peerId: string, role = '') => ({
  peerId,
  isModerator: role === 'moderator',
  isSpeaker: role === 'speaker',
});

test('people stand in the group of their role, with a raised hand in two, and viewers of a webinar in none', () => {
  const usersPeers = [person('anna'), person('boris', 'speaker'), person('olga', 'moderator'), person('viktor')];
  const draw = (isWebinar: boolean, collapsed: ParticipantsGroupType[] = []) => {
    const room = { usersPeers, usersWithRaisedHand: [usersPeers[3]], isWebinar } as unknown as GroupPeople;
    return getParticipantsGroups(room, new Set(collapsed)).map(
      ({ type, peersCounter, peers }) => `${type} ${peersCounter}: ${peers.map(({ peerId }) => peerId).join()}`,
    );
  };
  // Viktor alone has a hand up. In a meeting he is also among the participants; in a webinar that
  // group is empty and drops out, which leaves these three.
  const others = ['raised-hands 1: viktor', 'moderators 1: olga', 'speakers 1: boris'];
  expect(draw(false)).toEqual([...others, 'participants 2: anna,viktor']);
  expect(draw(true)).toEqual(others);
  // Folding takes the people away but not the counter, hence nothing after the colon.
  expect(draw(false, ['participants']).at(-1)).toBe('participants 2: ');
});

test('requests are drawn up to 300 of a kind, and of people who have left too', () => {
  const waitingUsers = Array.from({ length: 305 }, (_, index) => ({ waitId: `w${index}`, name: 'Anna' }));
  // The id "gone" has no entry in peers, so its request must fall back to the "Unknown
  // participant" expected below. The empty queue for remote control must yield no group.
  const room = {
    peers: new Map([['boris', { name: 'Boris' }]]),
    remoteDrawing: { waitingForRemoteDrawing: [{ drawerId: 'boris' }, { drawerId: 'gone' }] },
    remoteControl: { waitingForRemoteControl: [] },
    waitingRoomManagement: { waitingUsers },
  } as unknown as Waiting;
  const draw = (collapsed: RequestGroupType[] = []) =>
    getRequestGroups(room, new Set(collapsed)).map(({ type, counter, requests }) => [type, counter, requests.length]);
  expect(draw()).toEqual([
    ['remote-drawing', 2, 2],
    ['waiting-room', 305, 300],
  ]);
  expect(draw(['waiting-room'])[1]).toEqual(['waiting-room', 305, 0]);
  expect(getRequestGroups(room, new Set())[0]!.requests.map(({ name }) => name)).toEqual([
    'Boris',
    'Unknown participant',
  ]);
});

test.each([
  // M moderates, a small letter does not; in brackets who may demonstrate.
  ['only moderators may', '(M)(M)ab', {}, 'admins-only'],
  ['one more was allowed', '(M)(M)(a)b', {}, 1],
  ['one instead of a moderator', '(M)M(a)b', {}, 1],
  ['everybody may', '(M)(M)(a)(b)', {}, 'for-all'],
  ['moderators among themselves, in an open room', '(M)(M)', {}, 'for-all'],
  ['moderators among themselves, in a closed room', '(M)(M)', { isAllowedInRoom: false }, 'admins-only'],
  ['a webinar', '(M)(a)', { isWebinar: true }, 'admins-only'],
])('demonstrations: %s', (_, people, room, expected) => {
  // The opening bracket belongs to the match but not to the captured letter: "(M)(a)b" gives "(M",
  // "(a" and "b", that is a moderator and a guest who may demonstrate and one who may not. Closing
  // brackets match nothing and are skipped.
  const usersPeers = [...people.matchAll(/\(?([Ma-z])/g)].map(([whole, who]) => ({
    isModerator: who === 'M',
    hasScreenSharingPermission: whole.startsWith('('),
  }));
  // The room of the case is spread last, so it overrides the two defaults before it.
  expect(summarizeDemoPermissions({ isWebinar: false, isAllowedInRoom: true, usersPeers, ...room })).toBe(expected);
});
