/*
 * Runs one permission rule against askers told apart by frame origin and page origin. The rule
 * knows a single client origin and leaves screen capture to a callback, which here wants the
 * client's own top frame.
 */
import { expect, test } from 'vitest';
import { permissionRule } from './permissions.ts';

const client = 'app://client.example';
const board = 'https://board.example';
const { isGranted } = permissionRule([client], ({ isTopFrame, origin }) => isTopFrame && origin === client);

test.each([
  ['the client', [client, client], ['media', 'clipboard-read', 'display-capture'], ['geolocation', 'notifications']],
  ['a board or a player in it', [board, client], ['clipboard-read', 'fullscreen'], ['media', 'display-capture']],
  ['a site elsewhere', [board, board], ['fullscreen'], ['media', 'clipboard-read', 'geolocation', 'loopback-network']],
  ['a site in the web view', ['', ''], ['fullscreen'], ['media', 'clipboard-read', 'display-capture', 'notifications']],
])('%s', (_, [origin = '', pageOrigin = ''], granted, refused) => {
  // Equal origins stand for a top frame here, so only the board case, with the client as its page,
  // asks from inside a frame.
  const ask = (permission: string) =>
    isGranted({ permission, origin, pageOrigin, isTopFrame: origin === pageOrigin, window: undefined });
  expect([granted.map(ask), refused.map(ask)]).toEqual([granted.map(() => true), refused.map(() => false)]);
});

test.each([
  ['mailto:a@b.example', true],
  ['other-program://run', false],
])('a page that leads to %s: %s', (outsideAddress, expected) => {
  // The address alone decides here; the page's origin is not looked at.
  const page = { origin: board, pageOrigin: board, isTopFrame: true, window: undefined };
  expect(isGranted({ permission: 'openExternal', outsideAddress, ...page })).toBe(expected);
});
