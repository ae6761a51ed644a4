import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import type { AuthStore } from '#modules/Auth/AuthStore.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { buildMobileAppAuthorizeLink } from './mobileAppLinks.ts';

/** Sends a phone on to the page of the mobile application. Who is to stay in the browser gets the children. */
export const MobileAppPageRedirect = observer(({ children }: { children: ReactNode }) => {
  const { authStore, participantStore, paymentStore, roomStore, uiStore } = useStores();
  const { isInitialRoomInfoFetched, isWhiteLabel, roomAlias } = roomStore;
  const isKnown = isInitialRoomInfoFetched && Boolean(roomAlias);
  const mayStay =
    // Elsewhere no page offers the application.
    !isVortaxelDomain() ||
    paymentStore.currentPlan?.features.disableMobileAppRedirect ||
    participantStore.isNoApp ||
    isWhiteLabel ||
    uiStore.isLeavingRoom ||
    isIframe() ||
    getQueryParam('fromAppPage') === '1';

  // Whoever has stayed is in the room: no later change may take them out of it.
  const [isStaying, setStaying] = useState(false);
  if (isKnown && mayStay && !isStaying) setStaying(true);

  useEffect(() => {
    if (!isKnown || isStaying || !roomAlias) return undefined;
    let isWanted = true;
    const stay = () => {
      if (isWanted) setStaying(true);
    };
    const goOn = (link: string) => {
      if (isWanted) location.assign(link);
    };
    findLink(roomAlias, authStore, goOn).catch(stay);
    return () => void (isWanted = false);
  }, [isKnown, isStaying, roomAlias, authStore]);

  return isStaying ? children : <FullPageLoader size={48} />;
});

/** Rejects when this person can't go on in the application. */
async function findLink(roomAlias: string, authStore: AuthStore, goOn: (link: string) => void) {
  if (!getBrandConfig().hasMobileApp) {
    const message = 'MobileAppLauncher: Unknown brand';
    logger.error(message, { case: 'authorize' });
    throw new Error(message);
  }
  await buildMobileAppAuthorizeLink(roomAlias, authStore, logger, goOn);
}
