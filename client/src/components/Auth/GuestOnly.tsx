import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { Navigate } from 'react-router';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getAddressWithoutTokens, getRedirectTarget, isAbsoluteHttpUrl } from '#shared/address.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';

/** For the pages where people sign in and up. Whoever comes signed in goes on to where the address says. */
export const GuestOnly = observer(({ children }: { children: ReactNode }) => {
  const { authStore } = useStores();
  // Who signs in on the page itself stays: the page knows where to go then.
  const [cameSignedIn, setCameSignedIn] = useState<boolean | null>(null);
  if (cameSignedIn === null && authStore.isTokenFetched) setCameSignedIn(authStore.isUser);

  if (cameSignedIn === null) return <FullPageLoader />;
  return cameSignedIn ? <WayOn getTarget={getTarget} /> : children;
});

/** Leaves for a page that may be on another of our sites, without a history entry that would send "Back" forward. */
export const WayOn = ({ getTarget }: { getTarget(): string }) => {
  const [target] = useState(getTarget);
  const isOtherSite = isAbsoluteHttpUrl(target);
  useEffect(() => {
    if (isOtherSite) location.replace(target);
  }, [isOtherSite, target]);
  return isOtherSite ? <FullPageLoader /> : <Navigate replace to={withUtmParams(target)} />;
};

/** The `to` of the address, if it may be followed, with all other parameters but those that sign in. */
function getTarget(): string {
  const target = new URL(getRedirectTarget(), location.href);
  for (const [name, value] of getAddressWithoutTokens('to').searchParams) target.searchParams.set(name, value);
  return target.origin === location.origin ? `${target.pathname}${target.search}${target.hash}` : target.href;
}
