/**
 * Names each language in that language itself, so people recognise theirs whatever the current one
 * is.
 */
export default {
  ru: 'Русский',
  en: 'English',
};
