/*
 * Reduces the people in a room and its general permission to one value that a menu can put into
 * words.
 */
import type { Peer } from '#modules/Peers/Peer.ts';

/** Everybody, only those who moderate, or how many others. */
export function getDemoAccess(people: readonly Person[], isAllowedInRoom: boolean): 'for-all' | 'admins-only' | number {
  const allowed = people.filter((person) => person.hasScreenSharingPermission);
  const moderators = people.filter((person) => person.isModerator);
  const allowedOthers = allowed.filter((person) => !person.isModerator).length;
  // True when exactly the moderators may share. The room's permission then matters only if nobody
  // else is present, which also covers an empty list.
  if (allowedOthers === 0 && allowed.length === moderators.length) {
    return moderators.length === people.length && isAllowedInRoom ? 'for-all' : 'admins-only';
  }
  return allowed.length === people.length ? 'for-all' : allowedOthers;
}

type Person = Pick<Peer, 'isModerator' | 'hasScreenSharingPermission'>;
