// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  getRedirectTarget,
  getSignInUrl,
  isValidUrl,
  parseWebAddress,
  resolveRedirect,
  setUrlParams,
  withoutSignsAfterLink,
} from './address.ts';
import { withUtmParams } from './campaign.ts';
import { urlQueryService } from './urlQueryService.ts';

beforeEach(() => visit('/room/demo'));
afterEach(() => vi.restoreAllMocks());

// An own address comes back as a path, a product address whole. '/.//other.example/x' has the path
// '//other.example/x', which alone would name another host, so its leading slashes shrink to one.
// Browsers read a backslash as a slash and drop line breaks inside a scheme, hence those rows.
// '/room/../%61uth/logout' becomes '/%61uth/logout' when parsed and '/auth/logout' when decoded,
// so it is refused.
test.each([
  ['/room/demo?x=1#top', '/room/demo?x=1#top'],
  ['https://app.test/space/1', '/space/1'],
  ['https://help.vortaxel.example/a', 'https://help.vortaxel.example/a'],
  ['http://vortaxel.example/', 'http://vortaxel.example/'],
  ['/.//other.example/x', '/other.example/x'],
  ['https://app.test//other.example/x', '/other.example/x'],
  ['/auth/browser-success?redirect_uri=x', '/auth/browser-success?redirect_uri=x'],
  ['/auth/signup/step2', '/auth/signup/step2'],

  ['', null],
  ['javascript:alert(1)', null],
  [' java\nscript:alert(1)', null],
  ['data:text/html,x', null],
  ['https://other.example/', null],
  ['//other.example/room', null],
  ['/\\other.example', null],
  ['https://vortaxel.example@other.example/', null],
  ['https://notvortaxel.example/', null],
  ['ftp://vortaxel.example/', null],
  ['/auth/signin', null],
  ['/AUTH/logout', null],
  ['/room/../%61uth/logout', null],
  ['https://vortaxel.example/auth/signin', null],
])('a return address %j leads to %j', (target, expected) => {
  expect(resolveRedirect(target)).toBe(expected);
});

// The path is cut at the first sign that no id can hold, provided at least one id character
// precedes it. That is why '/room/%D0%B4…' stays whole while '/room/demo%3E,' loses its end. In
// the query only the value of `accessLink` is cut, up to the next '&', so 'x=1.' keeps its dot.
// Chat addresses are left alone.
test.each([
  ['/room/demo.', '/room/demo'],
  ['/room/demo./', '/room/demo'],
  ['/room/demo)?utm_source=mail', '/room/demo?utm_source=mail'],
  ['/room/demo%3E,', '/room/demo'],
  ['/room/demo&utm_source=a.b', '/room/demo'],
  ['/room/demo?accessLink=5e-ed.&x=1.', '/room/demo?accessLink=5e-ed&x=1.'],
  ['/room/demo?accessLink=5e-ed?utm_source=mail', '/room/demo?accessLink=5e-ed'],
  ['/play/42.', '/play/42'],
  ['/invite/5/7/demo;', '/invite/5/7/demo'],

  ['/room/demo/', '/room/demo/'],
  ['/room/demo/records?recordId=1', '/room/demo/records?recordId=1'],
  ['/room/%D0%B4%D0%BE%D0%BC', '/room/%D0%B4%D0%BE%D0%BC'],
  ['/chat/demo/Anna?x=.', '/chat/demo/Anna?x=.'],
  ['/chat/demo/Anna%20B.', '/chat/demo/Anna%20B.'],
])('the link %j opens %j', (link, opened) => {
  const { pathname, search } = withoutSignsAfterLink(new URL(link, location.origin));
  expect(pathname + search).toBe(opened);
});

test('a page opened under a private scheme returns to itself and to the product, not elsewhere', () => {
  vi.stubGlobal('location', new URL('app://app.test/auth/signin'));
  expect(resolveRedirect('/room/a')).toBe('/room/a');
  expect(resolveRedirect('app://other.test/')).toBeNull();
  expect(resolveRedirect('https://vortaxel.example/')).toBe('https://vortaxel.example/');
  // `restoreAllMocks` in the hook does not bring back stubbed globals, so the test does it itself.
  vi.unstubAllGlobals();
});

test('the `to` parameter counts only when it is safe', () => {
  visit('/auth/signin?to=%2Froom%2Fdemo');
  expect(getRedirectTarget()).toBe('/room/demo');
  visit('/auth/signin?to=javascript:alert(1)');
  expect(getRedirectTarget()).toBe('/');
  expect(getRedirectTarget('/plans')).toBe('/plans');
});

test('signing in leads back here without the access link and whatever signs somebody in', () => {
  visit('/room/demo?accessLink=abc&accessToken=a&theme=dark&refreshToken=r&code=c');
  expect(getSignInUrl()).toBe(`/auth/signin?to=${encodeURIComponent('/room/demo?theme=dark')}`);
  visit('/room/demo?accessLink=abc');
  expect(getSignInUrl()).toBe('/auth/signin?to=%2Froom%2Fdemo');
  // Deleting a parameter writes the whole query anew and would turn '%20' into '+'. With nothing
  // to remove, the query must stay as it was, letter for letter.
  visit('/change-email/apply?confirm=a%20b');
  expect(getSignInUrl()).toBe(`/auth/signin?to=${encodeURIComponent('/change-email/apply?confirm=a%20b')}`);
});

test('parameters replace those of the same name', () => {
  expect(setUrlParams('https://a.test/?x=1&y=2', { x: '3' })).toBe('https://a.test/?x=3&y=2');
  expect(setUrlParams('no address', { x: '3' })).toBe('no address');
});

test('removing the last parameter leaves path and fragment, and the router state', () => {
  visit('/room/demo?accessLink=abc#chat');
  // Gives the history entry a state, so that a removal that replaced the entry without handing its
  // state on would fail below.
  history.replaceState({ idx: 2 }, '');
  urlQueryService.removeAccessLinkFromUrl();
  expect(location.href).toBe('https://app.test/room/demo#chat');
  expect(history.state).toEqual({ idx: 2 });
});

test('the campaign travels to sign-up pages of this site only', () => {
  visit('/?utm_source=ads&meta_plan=pro');
  expect(withUtmParams('/auth/signup?x=1#form')).toBe('/auth/signup?x=1&utm_source=ads&meta_plan=pro');
  // With false as the second argument the link's own 'x=1' is dropped; with true as the third,
  // further down, another site gets the campaign too.
  expect(withUtmParams('/auth/signup?x=1', false)).toBe('/auth/signup?utm_source=ads&meta_plan=pro');
  expect(withUtmParams('/room/abc?x=1')).toBe('/room/abc?x=1');
  expect(withUtmParams('https://other.example/signup')).toBe('https://other.example/signup');
  expect(withUtmParams('https://other.example/signup', true, true)).toContain('utm_source=ads');
  expect(withUtmParams('no address')).toBe('');
});

function visit(path: string) {
  // Changes the address in happy-dom without loading a page. The window's type doesn't know
  // `happyDOM`, hence the cast. The path must begin with a slash, since it is joined straight to
  // the host.
  (window as unknown as { happyDOM: { setURL(url: string): void } }).happyDOM.setURL(`https://app.test${path}`);
}

test.each([
  ['shop.example/a b', 'https://shop.example/a%20b', true],
  ['HTTP://shop.example', 'http://shop.example/', true],
  ['shop.example:8080', 'https://shop.example:8080/', true],
  ['example', 'https://example/', false],
  ['javascript:alert(1)', undefined, false],
  ['data:text/html,<p>', undefined, false],
])('as a link "%s" leads to %s', (text, address, isValid) => {
  // The parser answers null for a bad address, and `?.` turns that into the undefined of the
  // table.
  expect(parseWebAddress(text)?.href).toBe(address);
  expect(isValidUrl(text, { protocolRequired: false })).toBe(isValid);
});
