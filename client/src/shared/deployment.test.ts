// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { decodeAccessToken } from './accessToken.ts';
import { CLIENT_BRAND_KEY, getClientBrand, isWhiteLabel } from './deployment.ts';
import { setSessionStorageItem } from './storage.ts';

// The brand is read from both the tab's storage and the address, so a leftover in either would
// change the next case.
beforeEach(() => {
  sessionStorage.clear();
  visit('/');
});

test('the brand comes from the address, then from the tab, then from the product', () => {
  expect(getClientBrand()).toBe('vortaxel');
  setSessionStorageItem(CLIENT_BRAND_KEY, 'skarnovetic');
  expect(getClientBrand()).toBe('skarnovetic');
  // The tab still holds skarnovetic here, which shows that the address wins.
  visit('/?client=trovemund&IsWhiteLabel=1');
  expect(getClientBrand()).toBe('trovemund');
  expect(isWhiteLabel()).toBe(true);
});

test('a token tells its claims, whatever the clock of this computer says', () => {
  // These times lie far in the past, yet the claims are returned; `aud` comes back as the text
  // from its list.
  expect(decodeAccessToken(token({ sub: 'u1', aud: ['user'], iat: 1000, exp: 1060, gId: 'g' }))).toMatchObject({
    ownerId: 'u1',
    aud: 'user',
    gId: 'g',
    expiredAt: 1060,
  });
  // An expiry equal to the issue time, missing times and unreadable text each give an empty
  // object.
  for (const broken of [token({ sub: 'u1', iat: 1000, exp: 1000 }), token({ sub: 'u1' }), 'nonsense', '']) {
    expect(decodeAccessToken(broken)).toEqual({});
  }
});

function token(claims: object) {
  return `h.${btoa(JSON.stringify(claims))}.s`;
}

function visit(path: string) {
  (window as unknown as { happyDOM: { setURL(url: string): void } }).happyDOM.setURL(`https://app.test${path}`);
}
