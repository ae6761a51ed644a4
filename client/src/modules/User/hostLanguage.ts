import { getTextTable } from '../../locales/i18n.ts';

/** The desktop application speaks its own boxes in the page's language, from the page's table. */
export function tellHostTheLanguage(language: string) {
  globalThis.desktopApi?.setUserLanguage(language, getTextTable(language));
}
