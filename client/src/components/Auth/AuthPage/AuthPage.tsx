/*
 * Lays out the account pages: header, tab title, a titled frame and, where it fits, links between
 * signing up and signing in. Two exported variants differ only in the frame's title and share one
 * observer component. That component shows a loader until the stores know who is there, and
 * renders the children meanwhile.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Link, matchPath, useLocation } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { ButtonSelect } from '#ui-kit/components/ButtonSelect.tsx';
import { Frame } from '#ui-kit/components/Frame.tsx';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { CustomHeader } from '../../PageLayout/Header/CustomHeader.tsx';
import { PageLayout } from '../../PageLayout/PageLayout.tsx';
import { PageTitle } from '../../PageLayout/PageTitle/PageTitle.tsx';
import styles from './AuthPage.module.css';

interface AuthPageProps {
  /**
   * Goes to PageTitle in both variants; whether the frame repeats it depends on the variant.
   */
  title: string;
  'data-testid'?: string;
  /** Without the switch between signing up and signing in. */
  noActions?: boolean;
  children: ReactNode;
}

/** The frame of the pages on which people sign in and up; its title stands in it. */
export const VortaxelAuthPage = (props: AuthPageProps) => <FramedPage {...props} frameTitle={props.title} />;

/** The frame of the pages after that; its title names only the browser's tab. */
export const AuthPage = (props: AuthPageProps) => {
  const { t } = useTranslation();
  return <FramedPage {...props} frameTitle={t('auth.welcome')} />;
};

/**
 * Keeps the frame's title apart from the page's, since one variant shows a general welcome there.
 */
interface FramedPageProps extends AuthPageProps {
  frameTitle: string;
}

const FramedPage = observer(({ title, frameTitle, noActions = false, children, ...props }: FramedPageProps) => {
  const { authStore, userStore, uiStore } = useStores();
  const { pathname } = useLocation();
  // The switch is left out on request, in compact windows and on the second step of signing up.
  const isSwitchShown = !noActions && !uiStore.isCompact && !matchPath(AppRoute.SignUpStep2, pathname);
  // Somebody authenticated who is not a user passes at once; a user waits until the account's data
  // has been fetched as well. The children stay mounted beside the loader, so what they hold is
  // not lost when it goes.
  const isWaiting = !authStore.isAuthenticated || (authStore.isUser && !userStore.isUserInfoFetched);

  return (
    <PageLayout withBackground customHeader={<CustomHeader />} data-testid={props['data-testid']}>
      <PageTitle title={title} />
      <Frame title={frameTitle} beforeSeparator={isSwitchShown && <SignSwitch pathname={pathname} />}>
        {isWaiting && <FullPageLoader />}
        {children}
      </Frame>
    </PageLayout>
  );
});

const SignSwitch = ({ pathname }: { pathname: string }) => {
  const { t } = useTranslation();
  // The router does not know of parameters that were taken out of the address.
  const { search } = location;
  // The current query is appended to both paths below, so parameters still in the address survive
  // a change between the two pages.
  const pages = [
    { id: 'button-select-signup', path: AppRoute.SignUp, text: t('common.registration') },
    { id: 'button-select-signin', path: AppRoute.SignIn, text: t('auth.signIn') },
  ];
  return (
    <ButtonSelect variant="space-equal" className={styles.switch}>
      {pages.map(({ id, path, text }) => {
        // One match drives the look and what screen readers are told. On a page that is neither of
        // the two, no button is selected.
        const isSelected = Boolean(matchPath(path, pathname));
        return (
          <IconButton
            key={id}
            as={Link}
            id={id}
            to={`${path}${search}`}
            size="small"
            text={text}
            isSelected={isSelected}
            aria-current={isSelected ? 'page' : undefined}
            subVariant={isSelected ? undefined : 'clear'}
          />
        );
      })}
    </ButtonSelect>
  );
};
