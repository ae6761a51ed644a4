/*
 * Greets the person with a single button that leaves for the sign-in page named in the settings.
 * The address to return to is put together at the click, from wherever the browser is then.
 */
import LogIn from 'lucide-react/icons/log-in';
import { useTranslation } from '../../locales/useTranslation.ts';
import { settings } from '../../settings.ts';
import { Frame } from '../../ui-kit/components/Frame.tsx';
import { Icon } from '../../ui-kit/components/Icon.tsx';
import { IconButton } from '../../ui-kit/components/IconButton.tsx';
import { CustomHeader } from '../Header/CustomHeader.tsx';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import { PageTitle } from '../PageTitle/PageTitle.tsx';

/** A browser signs in on the service's own page, which comes back here with a one-time code. */
export default function SignInPage() {
  const { t } = useTranslation();
  return (
    <PageLayout withBackground customHeader={<CustomHeader />}>
      <PageTitle title={t('auth.pageTitle.signIn')} />
      <Frame title={t('auth.welcome')}>
        <IconButton
          id="sign-in"
          variant="primary"
          fullWidth
          icon={<Icon of={LogIn} />}
          text={t('auth.signInAccount')}
          onClick={() => location.assign(getSignInPage())}
        />
      </Frame>
    </PageLayout>
  );
}

function getSignInPage(): string {
  const url = new URL(settings.signInPage);
  // `set` encodes the address, so its own query stays inside this one parameter: `?a=1&b=2` does
  // not spill into the outer query. The part after `#` is not carried along.
  url.searchParams.set('return', `${location.origin}${location.pathname}${location.search}`);
  return url.href;
}
