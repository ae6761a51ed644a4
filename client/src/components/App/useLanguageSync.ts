import { useEffect } from 'react';
import i18n from '#locales/i18n.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getCurrentLanguage } from '#shared/language.ts';

/** Whatever speaks to the person follows the language of the texts: the stores, the desktop host, the document. */
export function useLanguageSync() {
  const { userStore } = useStores();
  useEffect(() => {
    const follow = () => {
      const language = getCurrentLanguage();
      document.documentElement.lang = language;
      document.querySelector('meta[http-equiv="Content-Language"]')?.setAttribute('content', language);
      userStore.setCurrentLanguage();
    };
    follow();
    i18n.on('languageChanged', follow);
    return () => i18n.off('languageChanged', follow);
  }, [userStore]);
}
