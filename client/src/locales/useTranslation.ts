import { useSyncExternalStore } from 'react';
import i18n, { t } from './i18n.ts';

/** `t` for components: they draw again when the language changes, and `t` is a new function then. */
export function useTranslation() {
  return useSyncExternalStore(subscribe, () => translation);
}

let translation = { t };

i18n.on('languageChanged', () => {
  translation = { t: t.bind(null) as typeof t };
});

function subscribe(onChange: () => void) {
  i18n.on('languageChanged', onChange);
  return () => i18n.off('languageChanged', onChange);
}
