/*
 * Checks word forms and file sizes against one table per language. Both tests set the language
 * themselves, because the bodies of all describe blocks run before the first test does. The
 * English row uses a regional code to show that the part before the hyphen decides.
 */
import { afterAll, describe, expect, test } from 'vitest';
import i18n from '#locales/i18n.ts';
import { formatSizeInBytes, getCurrentLanguage, getWordEnding } from './language.ts';

afterAll(() => i18n.changeLanguage('en'));

describe.each([
  {
    language: 'en-GB',
    spoken: 'en',
    days: { 0: 'days', 1: 'day', 2: 'days', 5: 'days', 11: 'days', 21: 'days', 101: 'days', 111: 'days' },
    fiveUse: 'using demonstration',
    sizes: [
      [0, '0 Bytes'],
      [1, '1 Byte'],
      [2, '2 Bytes'],
      [1023, '1023 Bytes'],
      [1024, '1 KB'],
      [1536, '1.5 KB'],
      [1_048_576, '1 MB'],
      [1_234_567, '1.18 MB'],
      [undefined, 'Unknown size'],
    ],
  },
  {
    language: 'ru',
    spoken: 'ru',
    days: { 0: 'дней', 1: 'день', 2: 'дня', 5: 'дней', 11: 'дней', 21: 'день', 101: 'день', 111: 'дней' },
    fiveUse: 'используют демонстрацию',
    sizes: [
      [1, '1 Байт'],
      [2, '2 Байта'],
      [5, '5 Байт'],
      [21, '21 Байт'],
      [1023, '1023 Байта'],
      [1536, '1.5 КБ'],
      [undefined, 'Неизвестный размер'],
    ],
  },
] as const)('in $language', ({ language, spoken, days, fiveUse, sizes }) => {
  test('words agree with their number', async () => {
    await i18n.changeLanguage(language);
    expect(getCurrentLanguage()).toBe(spoken);
    const counts = Object.keys(days).map(Number);
    // In Russian 111 is a teen by its last two digits (11), while 101 ends in a plain 1 and takes
    // the singular.
    expect(Object.fromEntries(counts.map((count) => [count, getWordEnding('day', count)]))).toEqual(days);
    expect(getWordEnding('usingDemos', 5)).toBe(fiveUse);
  });

  test('sizes are read at a glance', async () => {
    await i18n.changeLanguage(language);
    // Each size stays beside its text, so a mismatch shows which one failed.
    expect(sizes.map(([size]) => [size, formatSizeInBytes(size)])).toEqual(sizes);
  });
});
