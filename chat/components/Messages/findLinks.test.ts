/*
 * Checks which addresses are found in a text, and that cutting it up loses nothing. The cases
 * cover punctuation and brackets at the end, other scripts, mail addresses and schemes that must
 * stay plain text.
 */
import { expect, test } from 'vitest';
import { findLinks } from './findLinks.ts';

test.each([
  ['no link here, 3.5 of 4.0', []],
  ['See https://example.com/a?b=1#c.', ['https://example.com/a?b=1#c']],
  ['(at www.example.com/wiki/Sun_(star))', ['https://www.example.com/wiki/Sun_(star)']],
  ['http://a.example, HTTPS://b.example!', ['http://a.example', 'HTTPS://b.example']],
  ['ask anna@example.com', ['mailto:anna@example.com']],
  ['https://пример.рф/путь', ['https://пример.рф/путь']],
  ['javascript:alert(1) data:text/html,x file:///etc', []],
  ['<a href="https://example.com">', ['https://example.com']],
])('%s', (text, addresses) => {
  const pieces = findLinks(text);
  expect(pieces.flatMap((piece) => (typeof piece === 'string' ? [] : [piece.address]))).toEqual(addresses);
  // Joined again, the pieces must give the text letter by letter, including the tails cut off from
  // links.
  expect(pieces.map((piece) => (typeof piece === 'string' ? piece : piece.text)).join('')).toBe(text);
});

// Long runs of dots and brackets are where a pattern that backtracks, or recounting brackets at
// every step, would grow with the square of the length.
test('A long text without a link takes no time', () => {
  const startedAt = performance.now();
  findLinks('a.'.repeat(50_000));
  findLinks('('.repeat(50_000));
  findLinks(`https://a.example/${')'.repeat(5_000)}`);
  expect(performance.now() - startedAt).toBeLessThan(500);
});
