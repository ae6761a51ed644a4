/*
 * Shows the sign-up form, or uses up a subscription link for someone who is already signed in. The
 * link counts only on a Vortaxel domain and only when the trf parameter is there. The page holds
 * the title because the form below it changes the text, and it passes the way to the sign-in page
 * down as a footer on compact screens.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { redirectTo } from '#modules/Branding/appLinks.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { AppRoute } from '#shared/routes.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { VortaxelAuthPage } from '../AuthPage/AuthPage.tsx';
import styles from './SignUpPage.module.css';
import { VortaxelSignUpForm } from './VortaxelSignUpForm.tsx';

/** Makes an account. Whoever has one already came for the subscription that the link carries. */
const SignUpPage = observer(() => {
  const { t } = useTranslation();
  const { authStore, uiStore } = useStores();
  const [title, setTitle] = useState<string>(() => t('auth.pageTitle.signUp'));

  const subscriptionLink = isVortaxelDomain() && getQueryParam('trf');
  // Someone who signs up right here also becomes a user while the page is open. Without the
  // firstTimeSignIn check, the form would vanish in the middle of the run and the link, which
  // useSignUp activates itself, would be activated twice.
  if (authStore.isUser && !authStore.firstTimeSignIn && subscriptionLink) {
    return <SubscriptionActivation linkId={subscriptionLink} />;
  }
  return (
    <VortaxelAuthPage title={title} data-testid="sign-up-page">
      <VortaxelSignUpForm setTitle={setTitle} footer={uiStore.isCompact && <WayToSignIn />} />
    </VortaxelAuthPage>
  );
});

export default SignUpPage;

const SubscriptionActivation = ({ linkId }: { linkId: string }) => {
  useEffect(() => {
    // Whether it worked shows on the pages that follow.
    void pelQuintApiClient.root.activatePlanSubscription(linkId).then(() => redirectTo('/'));
  }, [linkId]);
  return null;
};

/**
 * The link keeps the current query, so a target such as ?to=/room/demo is still known after the
 * change to the sign-in page.
 */
const WayToSignIn = () => {
  const { t } = useTranslation();
  return (
    <FigmaTypography center className={styles.footer}>
      {t('auth.alreadyHaveAnAccount')}
      <Link data-testid="sign-in-link" to={withUtmParams(`${AppRoute.SignIn}${location.search}`)}>
        {t('auth.signIn')}
      </Link>
    </FigmaTypography>
  );
};
