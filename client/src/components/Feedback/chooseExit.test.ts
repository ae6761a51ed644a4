import { expect, test } from 'vitest';
import { RoomRole } from '#shared/roles.ts';
import { chooseExit, type Leaver } from './chooseExit.ts';

const host: Leaver = {
  isVisitor: false,
  isUser: true,
  userId: 'olga',
  isIframe: false,
  isWhiteLabel: false,
  roomAlias: 'demo',
  target: '/space/s1',
  call: {
    spaceId: 's1',
    roomUrl: 'https://app.example/room/demo',
    roomOriginalRole: RoomRole.Owner,
    userId: 'olga',
  },
};
const callAs = (roomOriginalRole: RoomRole) => ({ ...host.call!, roomOriginalRole });

test.each<[string, Partial<Leaver>, string]>([
  ['a host goes to the space', {}, '/space/s1'],
  ['a host without a space to see', { target: null }, '/'],
  ['a moderator of the space', { call: callAs(RoomRole.Moderator) }, '/space/s1'],
  ['a signed-in guest', { call: callAs(RoomRole.Guest) }, '/'],
  ['a moderator for this call only', { call: callAs(RoomRole.CoModerator) }, '/'],
  ['a host who has changed accounts during the call', { userId: 'private' }, '/'],
  ['a host whose profile has not come', { userId: undefined }, '/space/s1'],
  ['somebody without an account', { isUser: false }, '/auth/signup'],
  ['a visitor for one call', { isVisitor: true, call: null }, 'https://vortaxel.example/call_end_v2'],
  ['a visitor in a frame', { isVisitor: true, isIframe: true }, '/thanks/demo'],
  ['a frame of another brand', { isIframe: true, isWhiteLabel: true }, '/thanks/demo?iswhitelabel=1'],
  ['whoever opened the page by its address', { call: null, target: null }, '/room/demo'],
])('%s', (_, change, exit) => expect(chooseExit({ ...host, ...change })).toBe(exit));
