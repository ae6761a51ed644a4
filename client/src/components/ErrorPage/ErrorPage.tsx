/*
 * Swaps the whole application for an error card while the UI store holds a page error, and
 * otherwise renders its children. The component observes the store, so setting or clearing the
 * error switches between the two by itself. The storage steps wrap the card: in Safari without
 * storage access they show first, and the message stays hidden.
 */
import House from 'lucide-react/icons/house';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { useLocation } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isRecordPage } from '#shared/address.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ErrorPageLayout } from './ErrorPageLayout.tsx';
import { RequestStorageAccess } from './RequestStorageAccess.tsx';

/** Takes the place of the application while the UI store holds an error of the whole page. */
export const ErrorPage = observer(({ children }: { children: ReactNode }) => {
  const { t } = useTranslation();
  const { uiStore, roomStore } = useStores();
  const { pathname } = useLocation();
  // The error was that of the address before.
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- whoever goes back leaves it behind
  useEffect(() => () => uiStore.hideErrorPage(), [pathname, uiStore]);
  // Stands below the hooks, since React needs the same ones in each render, with or without an
  // error.
  if (!uiStore.hasPageError) return children;

  const { error, hint } = uiStore.errorPageData;
  // A record page gets no buttons, the home link included; in an iframe only the reload button is
  // left.
  return (
    <RequestStorageAccess>
      <ErrorPageLayout
        title={error}
        hint={hint}
        areButtonsShown={!isRecordPage()}
        secondaryButton={
          !roomStore.isIframe && (
            <IconButton
              as="a"
              id="go-home-err-page-btn"
              href={withUtmParams('/')}
              title={t('common.openHomePage')}
              icon={<Icon of={House} />}
              text={t('common.openHomePage')}
              style={{ flexGrow: 1 }}
            />
          )
        }
      />
    </RequestStorageAccess>
  );
});
