import { createInstance } from 'i18next';
import type { TextTable } from './bridge/types.ts';

const i18n = createInstance();

/** The texts of the host's own boxes. Until the page has sent its table, only the host's few texts are there. */
export const text = (key: string, values?: Record<string, unknown>): string => i18n.t(key, values);

export const currentLanguage = () => i18n.language;

export async function initializeI18n(language: string) {
  await i18n.init({
    lng: language,
    fallbackLng: 'en',
    resources: getResources(),
    interpolation: { escapeValue: false },
  });
}

/** Takes over the page's table of a language beside the host's own texts, and speaks that language from now on. */
export async function switchLanguage(language: string, texts: TextTable) {
  i18n.addResourceBundle(language, 'translation', texts, true, true);
  await i18n.changeLanguage(language);
}

export const getResources = () => ({
  en: {
    translation: {
      autoUpdater: {
        updateDialogTitle: 'Application update',
        updateDialogMessage: 'New version availabe',
        updateDialogDetails: 'New version of the application is downloaded and ready to install.',
        updateLater: 'Later',
        updateNow: 'Update',
      },
      errors: {
        wrongBinaryTitle: 'Incorrect app version',
        wrongBinaryText: 'This is an incorrect app version. You should download app for Apple M series processor',
      },
    },
  },
  ru: {
    translation: {
      autoUpdater: {
        updateDialogTitle: 'Обновление приложения',
        updateDialogMessage: 'Доступна новая версия',
        updateDialogDetails: 'Новая версия приложения загружена и доступна для установки.',
        updateLater: 'Позже',
        updateNow: 'Обновить',
      },
      errors: {
        wrongBinaryTitle: 'Неправильная версия приложения',
        wrongBinaryText:
          'Эта версия приложения не подходит для вашего компьютера. Скачайте версию приложения для Apple процессоров серии М',
      },
    },
  },
});
