// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import {
  getStoredAccessLinkIdByAlias,
  getStoredAccessLinkIdByRoomId,
  removeStoredAccessLinkId,
  storeAccessLinkId,
} from './accessLinkStorage.ts';

// One sessionStorage serves the whole file, so an entry left behind here would upset the checks of
// its length below.
beforeEach(() => sessionStorage.clear());

test('a link is found again by the names of its room until it is removed', () => {
  storeAccessLinkId({ roomId: 'room', roomAlias: 'daily', accessLinkId: 'link' });
  expect(getStoredAccessLinkIdByRoomId('room')).toBe('link');
  expect(getStoredAccessLinkIdByAlias('daily')).toBe('link');

  // The id and the alias are two separate entries, so removal by alias leaves the one under the
  // id.
  removeStoredAccessLinkId({ roomAlias: 'daily' });
  expect(getStoredAccessLinkIdByAlias('daily')).toBeNull();
  expect(getStoredAccessLinkIdByRoomId('room')).toBe('link');
});

test('nothing is stored without a link, and what names no link is thrown away', () => {
  storeAccessLinkId({ roomId: 'room', accessLinkId: '' });
  expect(sessionStorage).toHaveLength(0);

  // The stored object is there but its link is empty, so the read itself removes the entry before
  // it gives null.
  sessionStorage.setItem('zk_roomAccessLinkRole:room', '{"accessLinkId":""}');
  expect(getStoredAccessLinkIdByRoomId('room')).toBeNull();
  expect(sessionStorage).toHaveLength(0);
});
