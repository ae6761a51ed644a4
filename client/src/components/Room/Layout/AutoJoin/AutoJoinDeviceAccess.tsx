/*
 * Shows a looping film and a short text about the browser's question for the devices. The film is
 * picked by browser and language from questionHints, and the text comes from the translations.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import styles from './AutoJoinDeviceAccess.module.css';
import { questionHints } from './questionHints.ts';

/** Explains the browser's question about camera and microphone while it stands. */
export const AutoJoinDeviceAccess = observer(() => {
  const { t } = useTranslation();
  const { currentPlan } = useStores().paymentStore;
  // The plan is read inside the observer, so its arrival replaces the loader with the card.
  if (!currentPlan) return <FullPageLoader />;

  // There are films for two languages only. Every language but Russian gets the English one, while
  // the texts still follow t.
  const language = getCurrentLanguage() === 'ru' ? 'ru' : 'en';
  // Browsers other than Safari get the Chrome films. The first address is also the key of the
  // video: a video element doesn't load again when its source children change, so another film
  // needs a new element.
  const sources = questionHints[isSafari() ? 'safari' : 'chrome'][language];
  return (
    <div className={styles.page}>
      <div className={styles.cover} />
      <div className={`${styles.holder} ${deviceDetector.isSmartphone ? styles.phone : ''}`}>
        <section className={styles.card} aria-labelledby="device-access-title">
          <video key={sources[0]} className={styles.picture} autoPlay loop muted playsInline>
            {sources.map((source) => (
              <source key={source} src={source} />
            ))}
          </video>
          <div className={styles.text}>
            <FigmaTypography as="h1" size="h2" id="device-access-title">
              {t('join.deviceWizard.BottomBlockHint.title')}
            </FigmaTypography>
            <FigmaTypography as="p" className={styles.hint}>
              {t('join.deviceWizard.BottomBlockHint.hint')}
            </FigmaTypography>
          </div>
        </section>
      </div>
    </div>
  );
});
