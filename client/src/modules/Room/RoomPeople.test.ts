import { runInAction } from 'mobx';
import { expect, test, vi } from 'vitest';
import type { RoomInfo } from '../Api/records.ts';
import { RoomRole } from '#shared/roles.ts';
import { RoomPeople } from './RoomPeople.ts';

class Room extends RoomPeople {
  readonly accessLinks = { reset: vi.fn() } as never;
  readonly grid = { slots: { demo: [{ slotId: 'board' }] } } as never;
  readonly demoBoard = {} as never;
}

const record = {
  id: 'room',
  alias: 'demo',
  appId: 'app',
  channelId: 'channel',
  spaceId: 'space',
  name: 'Demo',
  type: 'lesson',
  waitingRoomAudience: 'nobody',
  breakoutRooms: {},
  joinSettings: {},
  notificationSettings: {},
  reactionSettings: {},
  participantsCounterSettings: {},
  parentRoomId: 'main',
  isChatAllowed: true,
  roleInRoom: RoomRole.User,
} as unknown as RoomInfo;

function createRoom({ myRole, hands = [] }: { myRole?: RoomRole; hands?: (number | undefined)[] } = {}) {
  const room = new Room({ paymentStore: {} } as never);
  const users = hands.map((handRaisedAt) => ({ isHandRaised: true, isMe: false, appData: { handRaisedAt } }));
  const myPeer = { appData: { roleInRoom: myRole }, loginDate: new Date(2) };
  // `isJoinedCall` must be true, as `setRoom` ignores the role of the call's peer otherwise.
  runInAction(() => (room.roomCall = { isJoinedCall: true, peers: { users, myPeer } } as never));
  return room;
}

test('a record without one of its needed fields is no room, and a later change completes it', () => {
  const room = createRoom();
  // `parentRoomId` is stored all the same, but `isBreakoutRoom` reads it through `room`, which is
  // null until the missing field arrives.
  room.setRoom({ ...record, channelId: undefined as never });
  expect([room.room, room.isBreakoutRoom]).toEqual([null, false]);
  room.updateRoom({ channelId: record.channelId });
  expect(room.room).toMatchObject(record);
  expect(room.isBreakoutRoom).toBe(true);
});

test('the role that the call knows counts more, and only another room forgets the links', () => {
  const room = createRoom({ myRole: RoomRole.Moderator });
  const { reset } = room.accessLinks as { reset: ReturnType<typeof vi.fn> };
  room.setRoom(record);
  // Same id, space and alias, so the links stay. The first call reset them because no id was
  // known, the third does because the alias differs.
  room.setRoom({ ...record, name: 'Renamed' });
  expect([room.roleInRoom, room.name, reset.mock.calls.length]).toEqual([RoomRole.Moderator, 'Renamed', 1]);
  room.setRoom({ ...record, alias: 'other' });
  expect(reset).toHaveBeenCalledTimes(2);
});

test('hands come in the order in which they were raised, those without a time last', () => {
  const room = createRoom({ hands: [undefined, 3, 1, undefined] });
  const times = (people: typeof room.usersWithRaisedHand) => people.map(({ appData }) => appData.handRaisedAt);
  expect(times(room.usersWithRaisedHand)).toEqual([1, 3, undefined, undefined]);
  // My login time is 2: the hand raised at 1 was up before, and one without a time counts as 0, so
  // only 3 is left.
  expect(times(room.usersWithRaisedHandAfterMyJoin)).toEqual([3]);
});

test.each([
  [10, 8],
  [1, 0],
])('of %i counted in a webinar, two of them screens, %i are people', (counted, people) => {
  const room = createRoom();
  // 10 − 2 gives 8, while 1 − 2 would be negative and is held at 0.
  runInAction(() => {
    room.type = 'webinar';
    room.allParticipantsCount = counted;
    room.screensharingPeersCountSnapshot = 2;
  });
  expect(room.allParticipantsInRoom).toBe(people);
  // Without a plan one demonstration is the limit.
  expect(room.isDemoCountLimitExceed).toBe(true);
});
