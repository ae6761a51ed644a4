import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { matchPath, useLocation } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { type DesktopAppUpdaterStore, getDesktopAppUpdaterStore } from '#modules/DesktopApp/DesktopAppUpdaterStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { LinearProgress } from '#ui-kit/components/LinearProgress.tsx';
import { ToastNotice } from '#ui-kit/components/Snackbar/ToastNotice.tsx';
import { SupportButton } from '../../SupportButton/SupportButton.tsx';
import styles from './DesktopAppUpdater.module.css';
import { DirectAppDownload } from './DirectAppDownload.tsx';

/** Shows the client, or how its update gets on while the service no longer answers this version of the application. */
export const DesktopAppUpdater = observer(({ children }: { children: ReactNode }) => {
  const updater = getDesktopAppUpdaterStore();
  // The window that asks for the check hears of the update; the chat's own window must not take that over.
  const isChatWindow = matchPath(AppRoute.ChatPopup, useLocation().pathname) !== null;
  useEffect(() => {
    if (!isChatWindow) updater.init();
  }, [updater, isChatWindow]);

  // A browser has no updater whose progress there would be to see.
  const isUpdating = updater.isReady && updater.shouldShowUpdateProgress && Boolean(globalThis.desktopApi);
  return isUpdating && !isChatWindow ? <UpdateScreen updater={updater} /> : children;
});

const UpdateScreen = observer(({ updater }: { updater: DesktopAppUpdaterStore }) => {
  const { t } = useTranslation();
  const { LogoMax } = useTheme();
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
      <ToastNotice />
    </main>
  );
});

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

const WaysOut = ({ updater }: { updater: DesktopAppUpdaterStore }) => {
  const { t } = useTranslation();
  const { carrotQuest } = useStores().rootStore;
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
