import i18n, { type Module } from 'i18next';
import LanguageDetector from 'i18next-browser-languagedetector';
import Cookies from 'js-cookie';
import { createAtom } from 'mobx';
import en from './en.ts';
import ru from './ru.ts';
import { textFormat, type TextValues } from './textFormat.ts';
import type { CheckedKey, TextAt } from './textKeys.ts';

const tables = { en, ru };

export type Language = keyof typeof tables;

/** The languages that have a table, in the order in which menus list them. */
export const languages = Object.keys(tables) as Language[];

interface LookupOptions extends TextValues {
  /** Asks for the list or the object at the key as it is, its texts filled. */
  returnObjects?: boolean;
  /** The answer when no table has the key; without it the key itself is the answer. */
  defaultValue?: unknown;
  /** Prefers the text `<key>_<context>` where there is one. */
  context?: string;
  /** Leaves the placeholders in the text. */
  skipInterpolation?: boolean;
}

/**
 * The text of a key in the current language, with its placeholders filled: `t('join.step4.joinTitle', { name })`. Lists
 * and objects of texts: `t('join.deviceWizard.BottomBlockSafariError', { returnObjects: true })`.
 *
 * Whatever MobX watches (an observer component, a computed value) and calls this follows a switch of the language.
 */
export function t<Key extends string>(
  key: CheckedKey<Key>,
  options: LookupOptions & { returnObjects: true },
): TextAt<Key>;
export function t<Key extends string>(key: CheckedKey<Key>, options?: LookupOptions): string;
export function t(key: string, options: LookupOptions = {}): unknown {
  languageAtom.reportObserved();
  return i18n.t(key, options as Record<string, unknown>);
}

/** Switches the language on the person's own wish and remembers it for later visits. */
export function switchLanguage(language: Language) {
  Cookies.set(storageName, language, { expires: 365, sameSite: 'lax' });
  try {
    localStorage.setItem(storageName, language);
  } catch {
    // A browser that keeps nothing still switches for this visit.
  }
  return i18n.changeLanguage(language);
}

/** Every text of a language, as the desktop host takes it over for its native dialogs. */
export function getTextTable(language: string) {
  return tables[language as Language] ?? tables.en;
}

export default i18n;

const storageName = 'lang';
const languageAtom = createAtom('language');

i18n.on('languageChanged', () => languageAtom.reportChanged());

void i18n
  .use(LanguageDetector)
  .use(textFormat as Module)
  .init({
    resources: { en: { translation: en }, ru: { translation: ru } },
    fallbackLng: 'en',
    initAsync: false,
    // Keys may be finished texts, which may hold a colon.
    nsSeparator: false,
    interpolation: { escapeValue: false },
    detection: {
      order: ['querystring', 'cookie', 'localStorage', 'navigator'],
      lookupQuerystring: storageName,
      lookupCookie: storageName,
      lookupLocalStorage: storageName,
      // Only the language menu remembers: a link with `?lang=` holds for itself alone.
      caches: [],
      // Anybody can write a link, and i18next reads more than a language into `cimode` or a code with a point.
      convertDetectedLanguage: (code) => (/^[a-z]{2,3}(-[a-z\d]+)*$/i.test(code) ? code : 'en'),
    },
  });
