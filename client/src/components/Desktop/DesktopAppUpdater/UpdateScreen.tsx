/*
 * Shows the progress of an update as the updater store reports it, and switches to advice once the
 * store holds an error. The heading and the bar follow progress, while the error adds an alert,
 * replaces the tip with WhatToTry and brings in WaysOut, with support, another try and a direct
 * download. The screen only reads the store, apart from the retry, which asks it to check again;
 * being an observer, it renders anew as the values change.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { DesktopAppUpdaterStore } from '#modules/DesktopApp/DesktopAppUpdaterStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { LinearProgress } from '#ui-kit/components/LinearProgress.tsx';
import { SupportButton } from '../../SupportButton/SupportButton.tsx';
import { DirectAppDownload } from './DirectAppDownload.tsx';
import styles from './UpdateScreen.module.css';

/** How the update gets on, and what else to try when it fails. */
const UpdateScreen = observer(({ updater }: { updater: DesktopAppUpdaterStore }) => {
  const { t } = useTranslation();
  const { LogoMax } = useTheme();
  // Undefined means that the check still runs. A progress of 0 already counts as downloading, so
  // the heading changes although the figure reads 0% in both cases.
  const { progress, error } = updater;
  const isFailed = Boolean(error);
  return (
    <main className={styles.screen}>
      <LogoMax alt="" />
      <FigmaTypography as="h1" size="h2" center className={styles.heading}>
        {t(progress === undefined ? 'desktop.checkingUpdates' : 'desktop.downloadingUpdates')}
      </FigmaTypography>
      <div className={styles.progress}>
        <FigmaTypography size="main-text-bold">{progress ?? 0}%</FigmaTypography>
        <LinearProgress value={progress} color={isFailed ? 'error' : 'success'} />
        {isFailed && (
          <FigmaTypography role="alert" size="label-text-medium" className={styles.error}>
            {t('desktop.checkError')}
          </FigmaTypography>
        )}
      </div>
      <div className={styles.tip}>{isFailed ? <WhatToTry /> : <p>{t('desktop.checkTip')}</p>}</div>
      {isFailed && <WaysOut updater={updater} />}
      <SupportButton isFloating style={{ right: 24, bottom: 24 }} />
    </main>
  );
});

/**
 * DesktopAppUpdater loads this module lazily, and a lazy component is taken from the default
 * export.
 */
export default UpdateScreen;

/**
 * Declared after the component that uses it, which works because the constant is read only on
 * rendering, when the module has run to its end.
 */
const WhatToTry = () => {
  const { t } = useTranslation();
  return (
    <>
      <p>{t('desktop.errorTip')}</p>
      <ul>
        {(['errorTip0', 'errorTip1', 'errorTip2', 'errorTip3'] as const).map((tip) => (
          <li key={tip}>{t(`desktop.${tip}`)}</li>
        ))}
      </ul>
    </>
  );
};

/**
 * Rendered only after a failure, so the host is not asked for its system, in DirectAppDownload,
 * while the update goes well.
 */
const WaysOut = ({ updater }: { updater: DesktopAppUpdaterStore }) => {
  const { t } = useTranslation();
  const { carrotQuest } = useStores().rootStore;
  // Does not clear the error itself; the screen changes only when the store does.
  const retry = () => {
    logger.info('DesktopAppUpdater: Update retry by user');
    updater.tryCheckUpdates();
  };
  return (
    <>
      <div className={styles.buttons}>
        <IconButton
          id="update-app-support"
          text={t('desktop.writeToSupport')}
          onClick={() => void carrotQuest.openChat()}
        />
        <IconButton id="update-app-retry" variant="primary" text={t('desktop.retry')} onClick={retry} />
      </div>
      <DirectAppDownload />
    </>
  );
};
