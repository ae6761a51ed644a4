// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { decodeAccessToken } from './accessToken.ts';
import { CLIENT_BRAND_KEY, getClientBrand, isWhiteLabel } from './deployment.ts';
import { setSessionStorageItem } from './storage.ts';

beforeEach(() => {
  sessionStorage.clear();
  visit('/');
});

test('the brand comes from the address, then from the tab, then from the product', () => {
  expect(getClientBrand()).toBe('vortaxel');
  setSessionStorageItem(CLIENT_BRAND_KEY, 'skarnovetic');
  expect(getClientBrand()).toBe('skarnovetic');
  visit('/?client=trovemund&IsWhiteLabel=1');
  expect(getClientBrand()).toBe('trovemund');
  expect(isWhiteLabel()).toBe(true);
});

test('a token tells its claims only while it is valid', () => {
  const now = Math.floor(Date.now() / 1000);
  expect(decodeAccessToken(token({ sub: 'u1', aud: ['user'], exp: now + 60, gId: 'g' }))).toMatchObject({
    ownerId: 'u1',
    aud: 'user',
    gId: 'g',
    expiredAt: now + 60,
  });
  for (const broken of [token({ sub: 'u1', exp: now }), token({ sub: 'u1' }), 'nonsense', '']) {
    expect(decodeAccessToken(broken)).toEqual({});
  }
});

function token(claims: object) {
  return `h.${btoa(JSON.stringify(claims))}.s`;
}

function visit(path: string) {
  (window as unknown as { happyDOM: { setURL(url: string): void } }).happyDOM.setURL(`https://app.test${path}`);
}
