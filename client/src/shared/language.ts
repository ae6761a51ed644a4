/*
 * Picks texts that depend on the current language: the form of a counted word and the unit of a
 * size. Both read the i18n state at each call, so a result kept by a caller goes stale when the
 * language changes.
 */
import i18n, { type Language, languages, t } from '#locales/i18n.ts';
import { clamp } from './records.ts';

/** The language of the texts on the screen. */
export function getCurrentLanguage(): Language {
  const [code] = (i18n.language ?? '').split('-');
  return languages.find((language) => language === code) ?? 'en';
}

/** The form of a word of the `wordsEnding` texts that goes with the count. */
export function getWordEnding(word: string, count: number | null | undefined): string {
  // A word with two forms uses the second for "many" as well; an unknown word gives empty texts.
  const [one = '', few = '', many = few] = t(`wordsEnding.${word}`, {
    returnObjects: true,
    defaultValue: ['', '', ''],
  }) as string[];

  if (!count) return many;
  if (getCurrentLanguage() !== 'ru') return count === 1 ? one : few;

  // 11 to 19 take "many" whatever their last digit.
  const isTeen = count % 100 > 10 && count % 100 < 20;
  if (isTeen) return many;
  if (count % 10 === 1) return one;
  return [2, 3, 4].includes(count % 10) ? few : many;
}

/** "1.5 KB" */
export function formatSizeInBytes(bytes: number | null | undefined, decimals = 2): string {
  if (typeof bytes !== 'number' || !Number.isFinite(bytes)) return t('common.unknownSize');

  const units = t('sizeInBytes', { returnObjects: true, defaultValue: englishUnits }) as string[];
  if (bytes === 0) return `0 ${units[0]}`;

  // The lower bound keeps fractions of a byte, whose logarithm is negative, in the first unit.
  const exponent = clamp(Math.floor(Math.log(bytes) / Math.log(1024)), 0, units.length - 1);
  const value = Number((bytes / 1024 ** exponent).toFixed(decimals));
  return `${value} ${exponent === 0 ? getWordEnding('byte', value) : units[exponent]}`;
}

const englishUnits = ['Bytes', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB'];
