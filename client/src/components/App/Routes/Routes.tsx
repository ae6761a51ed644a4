import { Suspense, useEffect } from 'react';
import { matchPath, Navigate, useLocation, useRoutes } from 'react-router';
import { useStores } from '#modules/Root/StoresContext.ts';
import { LAST_SPACE_REDIRECT_KEY } from '#shared/constants.ts';
import { withoutSignsAfterLink } from '#shared/address.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { AppRoute } from '#shared/routes.ts';
import { setSessionStorageItem } from '#shared/storage.ts';
import { settings } from '../../../settings.ts';
import { DelayedFallbackMessage } from '../../Common/DelayedFallbackMessage/DelayedFallbackMessage.tsx';
import { MobileAppPageWrapper } from '../../MobileAppPage/MobileAppPageWrapper.tsx';
import { NotFound } from '../NotFound/NotFound.tsx';
import { MobileAppPage, type PageRow, pages } from './pages.tsx';
import { RoutePattern } from './RoutePattern.ts';
import { useSupportChatTracking } from './useSupportChatTracking.ts';

/** Shows the page that the address names. */
export const Routes = () => {
  const { marketing } = useStores().rootStore.metrics;
  const place = useLocation();
  const { pathname } = place;

  // The path alone: queries hold tokens.
  useEffect(() => marketing.trackPageView(place.pathname), [marketing, place]);
  useEffect(() => {
    if (pathname !== AppRoute.Root && pathname !== AppRoute.SignIn)
      setSessionStorageItem(LAST_SPACE_REDIRECT_KEY, true);
  }, [pathname]);
  useSupportChatTracking();

  const link = withoutSignsAfterLink(place);
  if (link.pathname !== pathname || link.search !== place.search) {
    return <Navigate replace to={{ ...place, ...link }} state={place.state} />;
  }

  return (
    <Suspense
      fallback={
        <div style={{ position: 'fixed', inset: 0 }}>
          <DelayedFallbackMessage />
        </div>
      }
    >
      <Page pathname={pathname} />
    </Suspense>
  );
};

/** The first row that fits wins. The router itself would prefer the most specific one, so it gets that row alone. */
const Page = ({ pathname }: { pathname: string }) => {
  if (location.hostname === settings.mobileAppsHost && isVortaxelDomain()) {
    return (
      <MobileAppPageWrapper>
        <MobileAppPage />
      </MobileAppPageWrapper>
    );
  }

  const row = pages.find(({ path, isPrefix = false }) => matchPath({ path, end: !isPrefix }, pathname));
  if (!row) return <NotFound />;
  return (
    <RoutePattern value={row.path}>
      <PageOfRow {...row} />
    </RoutePattern>
  );
};

/** The router reads the address decoded and knows no page where that has a line break. */
const PageOfRow = ({ path, isPrefix, element }: PageRow) =>
  useRoutes([
    { path: isPrefix ? `${path}/*` : path, element },
    { path: '*', element: <NotFound /> },
  ]) ?? <NotFound />;
