/*
 * Checks how campaign and referrer data are gathered from the address, the cookies and the page
 * before, and how links out of a call are marked. Each case that reads them sets up a page by
 * stubbing `location` and `document`, then calls the real functions. This works because they read
 * these globals when called, not on import.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { buildParticipantUtmQuery, getMetaParams, getUtm } from './campaign.ts';
import { RoomType } from './rooms.ts';

afterEach(() => vi.unstubAllGlobals());

test('the campaign comes from the address, else from the cookie of the landing pages', () => {
  // A list gives its first text, an empty text is dropped, and a name outside UtmParam is ignored.
  open('', { 'zk-utms': '{"utm_source":["mail","x"],"utm_term":"","other":"y"}' });
  expect(getUtm()).toEqual({ utm_source: 'mail' });

  // Reading the query turns `a%2520b` into `a%20b`, and the second decoding into `a b`. The medium
  // becomes a lone `%`, which fails to decode and is dropped. One value from the address is enough
  // to leave the cookie unused.
  open('?utm_source=a%2520b&utm_medium=%25', { 'zk-utms': '{"utm_source":"mail"}' });
  expect(getUtm()).toEqual({ utm_source: 'a b' });

  for (const cookie of ['', 'null', '[', '7']) {
    open('', { 'zk-utms': cookie });
    expect(getUtm()).toEqual({});
  }
});

test('meta parameters keep or lose their prefix, and the landing page knows the referrer best', () => {
  // `meta_` has nothing after its prefix and is skipped. Unstripped, `meta_referrer` doesn't fill
  // `referrer`, so the page before does.
  open('?meta_campaign=x&meta_=y&meta_referrer=z', {}, 'https://search.example/');
  expect(getMetaParams()).toEqual({ campaign: 'x', referrer: 'z' });
  expect(getMetaParams(false)).toEqual({
    meta_campaign: 'x',
    meta_referrer: 'z',
    referrer: 'https://search.example/',
  });

  open('?meta_referrer=z', { 'zk-landing': '{"referrer":"ad"}' });
  expect(getMetaParams()).toEqual({ referrer: 'ad' });
});

test.each([
  ['https://search.example/?q=calls', 'https://search.example/?q=calls'],
  ['https://app.example/change-password/apply?confirm=token', 'https://app.example/change-password/apply'],
])('the page before, %s, is told as %s', (referrer, told) => {
  open('', {}, referrer);
  expect(getMetaParams()).toEqual({ referrer: told });
});

test('cookies that may not be read count as empty', () => {
  const document = {
    get cookie(): string {
      throw new DOMException('blocked', 'SecurityError');
    },
  };
  vi.stubGlobal('document', document);
  expect(getUtm()).toEqual({});
});

test('a link from a call says from which kind of room it comes', () => {
  expect(buildParticipantUtmQuery({ roomId: 'r1', roomType: RoomType.Lesson, content: 'logo-' })).toBe(
    'utm_source=edu&utm_medium=participant&utm_content=logo-conference&user_source=conference&room_id=r1',
  );
  expect(buildParticipantUtmQuery({ roomType: RoomType.Webinar, content: 'logo', addSuffix: false })).toBe(
    'utm_source=edu&utm_medium=participant&utm_content=logo&user_source=webinar',
  );
});

function open(search: string, cookies: Record<string, string> = {}, referrer = '') {
  vi.stubGlobal('location', { search, origin: 'https://app.example' });
  // Encoded because JSON may hold characters that separate cookies; js-cookie decodes the value
  // again.
  const cookie = Object.entries(cookies)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('; ');
  vi.stubGlobal('document', { cookie, referrer });
}
