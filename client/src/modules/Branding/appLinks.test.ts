// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { settings } from '../../settings.ts';
import { getBoardWrapperUrl, isValidAppSignInRedirect, redirectTo } from './appLinks.ts';

vi.mock(import('../../settings.ts'), async (load) => {
  const { settings: known } = await load();
  return { settings: { ...known, productSite: 'http://localhost:8400/site' } satisfies typeof settings };
});

test('redirecting follows paths, sites and our applications, and refuses anything that runs or reads', () => {
  const assign = vi.spyOn(location, 'assign').mockImplementation(() => undefined);
  visit('https://app.test/room/demo?utm_source=ads');

  redirectTo('/auth/signin');
  redirectTo('/room/other');
  redirectTo('https://elsewhere.example/thanks');
  redirectTo('vortaxel://auth/signin?code=1');
  redirectTo('http://localhost:8400/site/privacy');
  expect(assign.mock.calls.flat()).toEqual([
    'https://app.test/auth/signin?utm_source=ads',
    'https://app.test/room/other',
    'https://elsewhere.example/thanks',
    'vortaxel://auth/signin?code=1',
    'http://localhost:8400/site/privacy',
  ]);

  for (const address of [
    '',
    'javascript:alert(1)',
    'data:text/html,x',
    'file:///etc/passwd',
    'http://elsewhere.example/',
  ]) {
    expect(() => redirectTo(address)).toThrow(`Invalid url to redirect: ${address}`);
  }
  expect(assign).toHaveBeenCalledTimes(5);
});

/** As Chromium took addresses apart before version 130 when their scheme is an application's. */
class OlderUrl extends URL {
  override host = '';
  override pathname = this.href.slice(this.protocol.length).split(/[?#]/)[0]!;
}

test.each([
  ['vortaxel://auth/signin?code=1', true],
  ['VORTAXEL://AUTH/SignIn/', true],
  ['vortaxel://auth/signin#/', true],
  ['vortaxel://user:pass@auth/signin', false],
  ['vortaxel://auth/logout', false],
  ['vortaxel://elsewhere?/auth/signin', false],
  ['https://auth/signin', false],
  ['nonsense', false],
  ['', false],
])('%s takes a sign-in back to the application: %s', (address, expected) => {
  const isValid = isValidAppSignInRedirect(address);
  vi.stubGlobal('URL', OlderUrl);
  const isValidInOlderOnes = isValidAppSignInRedirect(address);
  vi.unstubAllGlobals();
  expect([isValid, isValidInOlderOnes]).toEqual([expected, expected]);
});

test('a board keeps its whole address inside the wrapper', () => {
  const board = 'https://board.example/?a=1&b=2#page';
  const wrapper = new URL(getBoardWrapperUrl(board));
  expect(wrapper.pathname).toBe('/iframewrapper');
  expect([...wrapper.searchParams]).toEqual([['accessLink', board]]);
});

function visit(address: string) {
  (window as unknown as { happyDOM: { setURL(url: string): void } }).happyDOM.setURL(address);
}
