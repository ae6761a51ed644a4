import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Navigate } from 'react-router';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getSignInUrl } from '#shared/address.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';

interface UserOnlyProps {
  children: ReactNode;
  /** Off, a guest sees nothing instead. */
  shouldRedirectToAuth?: boolean;
}

/** Lets signed-in people through and sends everybody else to sign in, with the way back. */
export const UserOnly = observer(({ children, shouldRedirectToAuth = true }: UserOnlyProps) => {
  const { authStore } = useStores();
  if (!authStore.isTokenFetched) return <FullPageLoader />;
  if (authStore.isUser) return children;
  if (!shouldRedirectToAuth) return null;
  return <Navigate replace to={withUtmParams(getSignInUrl())} />;
});
