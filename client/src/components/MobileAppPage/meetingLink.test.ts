/*
 * Checks which addresses are offered as a meeting link and which give null, for a host below the
 * base domain and for the domain itself.
 */
import { expect, test } from 'vitest';
import { getBaseDomain, getMeetingLink } from './meetingLink.ts';

// The lookalikes matter most: the domain as the tail of another name, as its beginning, or as the
// user name before `@`.
test.each([
  ['https://vortaxel.example/room/demo', true],
  ['https://meet.vortaxel.example/room/demo?x=1', true],
  ['http://meet.vortaxel.example/room/demo', false],
  ['https://notvortaxel.example/room/demo', false],
  ['https://vortaxel.example.evil.example/', false],
  ['https://vortaxel.example@evil.example/', false],
  ['javascript:alert(1)', false],
  ['/room/demo', false],
  [null, false],
])('whether %s opens in the browser: %s', (address, isOffered) => {
  expect(getMeetingLink(address, getBaseDomain('app.vortaxel.example'))).toBe(isOffered ? address : null);
});

test('on the domain itself its neighbours are strangers', () => {
  // With a label taken off, `example` would be left, and `evil.example` would pass.
  expect(getMeetingLink('https://evil.example/', getBaseDomain('vortaxel.example'))).toBeNull();
});
