/*
 * Checks how links become routes, how they are found among launch arguments, and what is removed
 * from them before logging or following.
 */
import { expect, test } from 'vitest';
import { findStartLink, routeOfLink, linkForLog, withoutTokens } from './links.ts';

// In the application's own scheme the kind is the host and is lowercased; in web links it is the
// first part of the path, whose letters stay as they are. vortaxel:room/abc has no host and so
// leads nowhere.
test.each([
  ['vortaxel://room/abc', 'room/abc'],
  ['vortaxel://ROOM/abc?x=1', 'room/abc?x=1'],
  ['vortaxel://invite/s1/i2/r3', 'invite/s1/i2/r3'],
  ['vortaxel://auth/signin?code=1', 'auth/signin?code=1'],
  ['vortaxel://room', undefined],
  ['vortaxel://room/', undefined],
  ['vortaxel:room/abc', undefined],
  ['vortaxel://space/1', undefined],
  ['https://any-host/room/abc#top', 'room/abc'],
  ['https://any-host/Room/AbC', 'Room/AbC'],
  ['https://any-host/room', 'room'],
  ['https://any-host/space/1', undefined],
])('%s leads to %s', (link, route) => expect(routeOfLink(link)).toBe(route));

test('the link is found among the arguments of a launch, and logged without what it carries', () => {
  expect(findStartLink(['.', '--no-hide', 'Vortaxel://AUTH/signin?code=1'])).toBe('Vortaxel://AUTH/signin?code=1');
  expect(findStartLink(['.', '--no-hide'])).toBeUndefined();
  expect(linkForLog('vortaxel://auth/signin?code=1\n2')).toBe('vortaxel://auth/signin');
  expect(linkForLog('vortaxel://invite/space/S3CRET/room')).toBe('vortaxel://invite/space/…/room');
  expect(linkForLog('invite/space/S3CRET')).toBe('invite/space/…');
});

// Names are compared after decoding, so %61ccessToken is caught. Only a route that loses a token
// is written anew, which turns a%20b into a+b.
test.each([
  ['room/abc?accessToken=1', 'room/abc'],
  ['room/abc?x=a%20b&refreshToken=1&%61ccessToken=2', 'room/abc?x=a+b'],
  ['room/abc?x=a%20b', 'room/abc?x=a%20b'],
])('of %s is followed %s', (route, followed) => expect(withoutTokens(route)).toBe(followed));
