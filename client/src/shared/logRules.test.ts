/*
 * Checks that secrets vanish from addresses and texts before they are logged, while what helps to
 * find an error stays. Each address is tried alone and inside a sentence, since two different
 * functions clean them.
 */
import { expect, test } from 'vitest';
import { addressForLog, textForLog } from './logRules.ts';

// Only the secret segment is replaced, so "/activate" after it survives. "record" counts only as
// the first part of a path, not as a room's name.
test.each([
  ['https://a.example/record/demo/S3CRET?x=1', 'https://a.example/record/demo/…'],
  ['/invite/space/S3CRET/room', '/invite/space/…/room'],
  ['spaces/1/invites/S3CRET/activate', 'spaces/1/invites/…/activate'],
  ['spaces/1/rooms/2/access-link/S3CRET', 'spaces/1/rooms/2/access-link/…'],
  ['/subscription-activation-links/S3CRET', '/subscription-activation-links/…'],
  ['users/me/update-chat-user/S3CRET', 'users/me/update-chat-user/…'],
  ['https://v.example/film.mp4?signature=S3CRET#t=1', 'https://v.example/film.mp4'],
  // A room may have such a name.
  ['https://a.example/room/record/statistics/pulse', 'https://a.example/room/record/statistics/pulse'],
])('the address %s is logged as %s, also within a text', (address, expected) => {
  expect(addressForLog(address)).toBe(expected);
  expect(textForLog(`No answer from ${address} yet`)).toBe(`No answer from ${expected} yet`);
});

// A stack frame keeps its line and column, and ordinary question marks and number signs are left
// alone.
test.each([
  ['at run (https://a.example/app.js?v=S3CRET:10:5)', 'at run (https://a.example/app.js:10:5)'],
  ['at https://a.example/record/demo/S3CRET:10:5', 'at https://a.example/record/demo/…:10:5'],
  ['{"url":"/rooms?accessLink=S3CRET","status":401}', '{"url":"/rooms","status":401}'],
  ['?token=S3CRET', ''],
  ['Is it on? Yes, #1 of 2/3', 'Is it on? Yes, #1 of 2/3'],
])('the text %s is logged as %s', (text, expected) => expect(textForLog(text)).toBe(expected));
