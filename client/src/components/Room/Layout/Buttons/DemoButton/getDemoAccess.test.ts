/*
 * Checks how a list of people and the room-wide permission turn into one of the two names or a
 * count.
 */
import { expect, test } from 'vitest';
import { getDemoAccess } from './getDemoAccess.ts';

const person = (isModerator: boolean, hasScreenSharingPermission: boolean) => ({
  isModerator,
  hasScreenSharingPermission,
});
/**
 * The moderator holds the permission too, which is why the last case below gives 1 and not 2: of
 * the two people allowed, only the presenter is not a moderator.
 */
const [moderator, guest, presenter] = [person(true, true), person(false, false), person(false, true)];

test.each([
  ['only moderators are here, and others may too', [moderator], true, 'for-all'],
  ['only moderators are here, and others may not', [moderator], false, 'admins-only'],
  ['guests may not', [moderator, guest], true, 'admins-only'],
  ['everybody may', [moderator, presenter], true, 'for-all'],
  ['one of two guests may', [moderator, guest, presenter], true, 1],
])('%s', (_, people, isAllowedInRoom, expected) => {
  expect(getDemoAccess(people, isAllowedInRoom)).toBe(expected);
});
