/*
 * Holds back the application until an asynchronous browser check has answered, then renders either
 * the children or a full page that names alternatives. The answer sits in one state that is null
 * while pending and a boolean from then on. The page chooses its texts by the age of Safari and
 * its body by the device: links to the mobile application where there is one to offer, otherwise
 * the brand's recommended browsers.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { BrowserSupport, checkBrowserSupport, MIN_SAFARI_VERSION } from '#shared/browserSupport.ts';
import { isSafariOlderThan } from '#shared/clientInfo.ts';
import { getOpenInAppUrl } from '#modules/Branding/appLinks.ts';
import { getMobileStoreLink } from '#shared/deployment.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { FigmaTypography, FigmaTypographyBR } from '#ui-kit/components/FigmaTypography.tsx';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { KnowledgeBaseButton } from '../../PageLayout/Header/HeaderButtons.tsx';
import { isWhiteLabelIframe, NotWhiteLabelIFrame } from '../../Common/Visibility/Visibility.tsx';
import styles from './UnsupportedBrowser.module.css';

/** Shows its children where they work; elsewhere what to use instead. */
export const UnsupportedBrowser = ({ children }: { children: ReactNode }) => {
  // Null means that the check still runs. It must stay apart from false, or the page for
  // unsupported browsers would show before the answer is known.
  const [isSupported, setSupported] = useState<boolean | null>(null);

  useEffect(() => {
    void checkBrowserSupport().then(({ result, ...details }) => {
      const answer = result === BrowserSupport.Supported;
      // Only an unfavourable result is logged, with whatever else the check returned beside it.
      if (!answer) logger.info('Unsupported browser detected', { checkResult: result, ...details });
      setSupported(answer);
    });
  }, []);

  // The children are not mounted before a favourable answer, so none of their effects run in a
  // browser that may lack what they need.
  if (isSupported === null) return <FullPageLoader />;
  return isSupported ? children : <UnsupportedBrowserPage />;
};

const UnsupportedBrowserPage = () => {
  const { t } = useTranslation();
  const { Logo } = useTheme();
  // Becomes the end of three translation keys: "unsupportedBrowser.title" turns into
  // "unsupportedBrowser.titleOutdated" for an old Safari. Title, hint and head title therefore
  // each need both variants.
  const suffix = isSafariOlderThan(MIN_SAFARI_VERSION) ? 'Outdated' : '';
  // All three conditions must hold. A desktop, a deployment without a store link and a white-label
  // iframe each get the list of browsers instead.
  const hasApp = deviceDetector.isMobileDevice && Boolean(getMobileStoreLink()) && !isWhiteLabelIframe();
  return (
    <main className={styles.page}>
      <title>{t(`unsupportedBrowser.headTitle${suffix}`)}</title>
      <NotWhiteLabelIFrame>
        <header className={styles.header}>
          <Logo alt="" />
          {getBrandConfig().knowledgeBase && <KnowledgeBaseButton data-stats="unsupported_browser_page_kb" />}
        </header>
      </NotWhiteLabelIFrame>
      <section className={styles.card}>
        <FigmaTypography as="h1" size="h1" center className={styles.title}>
          {t(`unsupportedBrowser.title${suffix}`)}
        </FigmaTypography>
        <FigmaTypographyBR center text={t(`unsupportedBrowser.hint${suffix}`)} />
        {hasApp ? <MobileApp /> : <BrowserList />}
      </section>
    </main>
  );
};

/**
 * The name is the React key too, so no two recommended browsers of a brand may share one.
 */
const BrowserList = () => {
  const { t } = useTranslation();
  return (
    <div className={styles.browsers}>
      {getBrandConfig().recommendedBrowsers.map(({ name, icon, downloadLink }) => (
        <a key={name} href={downloadLink} target="_blank" rel="noreferrer" className={styles.browser}>
          <img src={icon} alt="" width={80} height={80} />
          <FigmaTypography size="h2">{name}</FigmaTypography>
          <span className={styles.link}>{t('unsupportedBrowser.button')}</span>
        </a>
      ))}
    </div>
  );
};

/**
 * Rendered only when hasApp holds, which has already checked that there is a store link for the
 * button.
 */
const MobileApp = () => {
  const { t } = useTranslation();
  const { Icon } = useTheme();
  return (
    <div className={styles.app}>
      <span className={styles.icon}>
        <Icon alt="" />
      </span>
      <FigmaTypography size="h2">{t<string>(getBrandConfig().name)}</FigmaTypography>
      <IconButton
        as="a"
        id="download-app"
        size="large"
        variant="primary"
        href={getMobileStoreLink()}
        text={t('common.downloadApp')}
      />
      <a className={styles.link} href={getOpenInAppUrl()}>
        {t('unsupportedBrowser.openApp')}
      </a>
    </div>
  );
};
