/*
 * Hands a finished sign-in over to the application once the page has mounted, and shows one of two
 * views by the result. handSignInOver does the work and resolves to null or to a HandOverFailure,
 * and that answer is the page's only state. The failure's text key and error are spread into
 * Failure, which translates them and offers a way back to the sign-in page.
 */
import { useEffect, useState } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { VortaxelAuthPage } from '../AuthPage/AuthPage.tsx';
import styles from './BrowserAuthSuccessPage.module.css';
import { type HandOverFailure, handSignInOver } from './handSignInOver.ts';

/** The end of a sign-in that the desktop application asked this browser for. */
export default function BrowserAuthSuccessPage() {
  const { authStore } = useStores();
  const [failure, setFailure] = useState<HandOverFailure | null>(null);
  // The `void` keeps the promise from being returned to React, which expects nothing or a cleanup
  // function from an effect. handSignInOver turns its own exceptions into a failure, so there is
  // no catch here.
  useEffect(() => void handSignInOver(authStore).then(setFailure), [authStore]);
  // Null stands both for "still running" and for "handed over". The success view is therefore on
  // screen while the code is still being requested, and gives way only when a failure comes back.
  return failure ? <Failure {...failure} /> : <Success />;
}

const Success = () => {
  const { t } = useTranslation();
  return (
    <VortaxelAuthPage title={t('auth.pageTitle.signIn')} noActions data-testid="browser-auth-success-page">
      <div className={styles.column}>
        <Loader enabled size={48} />
        <FigmaTypography size="h3">{t('auth.browserAuth.authorizationSuccess')}</FigmaTypography>
        <FigmaTypography>{t('auth.browserAuth.applicationOpening')}</FigmaTypography>
        <FigmaTypography size="label-text-medium" color="var(--zk-secondaryBase)">
          {t('auth.browserAuth.closeThisTab')}
        </FigmaTypography>
      </div>
    </VortaxelAuthPage>
  );
};

const Failure = ({ textKey, error }: HandOverFailure) => {
  const { t } = useTranslation();
  return (
    <VortaxelAuthPage title={t('auth.pageTitle.browserAuthError')} noActions data-testid="browser-auth-success-page">
      <div className={styles.column}>
        <FigmaTypography size="h3" color="var(--zk-errorBase)">
          {t('auth.pageTitle.browserAuthError')}
        </FigmaTypography>
        <FigmaTypography color="var(--zk-secondaryBase)">{t(textKey, { error })}</FigmaTypography>
        <Link to={AppRoute.SignIn} className={styles.link}>
          {t('auth.browserAuth.backToSignIn')}
        </Link>
      </div>
    </VortaxelAuthPage>
  );
};
