/*
 * Checks which links become the address of a board frame: https on a board host passes, while the
 * other rows give undefined.
 */
import { expect, test } from 'vitest';
import { getBoardAddress } from './getBoardAddress.ts';

// Text before `@` is user info, so that row's host is `evil.example`.
test.each([
  [
    'https://miro.com/app/live-embed/abc/?boardAccessToken=x',
    'https://miro.com/app/live-embed/abc/?boardAccessToken=x',
  ],
  ['https://eu.miro.com/b', 'https://eu.miro.com/b'],
  ['javascript:alert(document.domain)', undefined],
  ['http://miro.com/b', undefined],
  ['https://miro.com.evil.example/b', undefined],
  ['https://notmiro.com/b', undefined],
  ['https://miro.com@evil.example/', undefined],
  ['//miro.com/b', undefined],
  [null, undefined],
])('a board frame asked for %s shows %s', (accessLink, shown) => expect(getBoardAddress(accessLink)).toBe(shown));
