import { afterEach, expect, test, vi } from 'vitest';
import { buildMobileAppAuthorizeLink } from './mobileAppLinks.ts';

const logger = { info: vi.fn(), error: vi.fn() };
afterEach(() => vi.unstubAllGlobals());

async function build(isUser: boolean, authorize: () => Promise<object>) {
  const address = new URL('https://app.example/room/demo?accessToken=A&refreshToken=R&code=old&fromAppPage=2&lang=ru');
  vi.stubGlobal('location', address);
  const setLink = vi.fn<(link: string) => void>();
  await buildMobileAppAuthorizeLink('demo', { isUser, authorize: authorize as never }, logger, setLink);
  const link = new URL(setLink.mock.calls[0]![0]);
  return { link, back: new URL(link.searchParams.get('to')!) };
}

test('a user gets one code for the application and another one for the way back, and no token leaves the page', async () => {
  const codes = ['first', 'second'];
  const { link, back } = await build(true, async () => ({ data: { code: codes.shift() } }));
  expect(link.pathname).toBe('/room/demo');
  expect([...link.searchParams.keys()]).toEqual(['fromAppPage', 'lang', 'code', 'to']);
  expect(link.searchParams.get('code')).toBe('first');
  expect(back.search).toBe('?lang=ru&code=second&fromAppPage=1');
});

test('a guest needs no code; a user without one gets no link', async () => {
  const { back } = await build(false, async () => ({}));
  expect(back.search).toBe('?lang=ru&fromAppPage=1');
  await expect(build(true, async () => ({ error: 'refused' }))).rejects.toThrow('Failed to authorize');
});
