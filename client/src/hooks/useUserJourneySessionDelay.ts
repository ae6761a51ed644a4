import { useEffect } from 'react';
import { matchPath, useLocation } from 'react-router';
import { useStores } from '#modules/Root/StoresContext.ts';
import { JOURNEY_DELAY_KEY } from '#shared/constants.ts';
import { AppRoute } from '#shared/routes.ts';
import { removeSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { parseUrl } from '#shared/urlQueryService.ts';
import { useFeatureFlag } from './useFeatureFlag.ts';

/** Puts the way to the first call off for this tab when a person came for somebody else's call. For observers. */
export function useUserJourneySessionDelay() {
  const { authStore, userStore } = useStores();
  const hasJourney = useFeatureFlag('vqFirstVisitNewPath');
  const { pathname, search } = useLocation();
  const { isUser, isTokenFetched } = authStore;
  const isNewcomer = userStore.meta?.hasAnyCall === false;
  const isPutOff = hasJourney && isUser && cameForOthersCall(pathname, search, isNewcomer);

  useEffect(() => {
    if (isPutOff) setSessionStorageItem(JOURNEY_DELAY_KEY, true);
    else if (isTokenFetched && !isUser) removeSessionStorageItem(JOURNEY_DELAY_KEY);
  }, [isPutOff, isTokenFetched, isUser]);
}

/** By an invitation before any call of their own, or through a sign-in on the way into a room. */
export function cameForOthersCall(pathname: string, search: string, isNewcomer: boolean): boolean {
  const target = parseUrl(new URLSearchParams(search).get('to') ?? '', location.origin)?.pathname ?? '';
  const isInvited = [pathname, target].some((path) => matchPath(AppRoute.Invite, path));
  const isSigningIn = signingPages.some((page) => matchPath(page, pathname));
  return (isInvited && isNewcomer) || (isSigningIn && matchPath(AppRoute.Room, target) !== null);
}

const signingPages = [AppRoute.SignIn, AppRoute.SignUp, AppRoute.SignUpStep2];
