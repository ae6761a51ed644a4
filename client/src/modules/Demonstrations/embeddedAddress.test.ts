/*
 * Checks the address helpers for embedded pages with tables of input and expected result: which
 * typed text may be shown, how a missing scheme is added, which received addresses are accepted
 * and how Rutube links become player links.
 */
import { expect, test, vi } from 'vitest';
import { logger } from '../Telemetry/logger.ts';
import { ensureUrlScheme, getWebAddress, isEmbeddableAddress, toVideoEmbedUrl } from './embeddedAddress.ts';

vi.spyOn(logger, 'error').mockImplementation(() => {});

// Bare hosts pass if they have a dot or a port. In the room path, %6F is an encoded "o", so both
// spellings must be refused.
test.each([
  [' example.com/page ', true],
  ['HTTP://example.com', true],
  ['localhost:8080', true],
  ['   ', false],
  ['intranet', false],
  ['ftp://example.com', false],
  ['javascript:alert(1)', false],
  ['example.com/room/abc', false],
  ['example.com/r%6Fom/abc', false],
  ['example.com/100%/room/', true],
])('that "%s" can be shown: %s', (text, isShown) => expect(isEmbeddableAddress(text)).toBe(isShown));

test('an address gets a scheme when it has none', () => {
  expect([' example.com ', ' HTTP://example.com '].map(ensureUrlScheme)).toEqual([
    'https://example.com',
    'HTTP://example.com',
  ]);
});

test.each([
  ['https://example.com/a', 'https://example.com/a'],
  ['javascript:alert(1)', undefined],
  ['file:///etc/passwd', undefined],
  ['/relative', undefined],
])('of %s, sent by somebody else, %s is shown', (sent, shown) => expect(getWebAddress(sent)).toBe(shown));

const player = 'https://rutube.ru/play/embed/';
// Of the query just p and t are carried over, in that order, and an empty p is dropped. Addresses
// that are no Rutube video come back unchanged, as does text that is no address.
test.each([
  ['https://www.rutube.ru/video/a-1_b/?t=5&p=key&r=a', `${player}a-1_b?p=key&t=5`],
  ['https://RUTUBE.ru/Video/Private/abc?p=', `${player}abc`],
  ['https://rutube.ru/shorts/abc/', `${player}abc`],
  ['https://rutube.ru/video/private/', `${player}private`],
  ['https://rutube.ru/play/embed/abc/?x=1', 'https://rutube.ru/play/embed/abc/?x=1'],
  ['https://rutube.ru/channel/1', 'https://rutube.ru/channel/1'],
  ['https://notrutube.ru/video/abc', 'https://notrutube.ru/video/abc'],
  ['no address', 'no address'],
])('%s is shown as %s', (typed, shown) => expect(toVideoEmbedUrl(typed)).toBe(shown));
