import LogIn from 'lucide-react/icons/log-in';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { VortaxelAuthPage } from '../AuthPage/AuthPage.tsx';
import { startSignIn } from '../signInCode.ts';
import { BrowserAuthButton } from './BrowserAuthButton.tsx';

/** Nobody types a password here: the service's own page asks for it, in a browser. */
export default function SignInPage() {
  const { t } = useTranslation();
  return (
    <VortaxelAuthPage title={t('auth.pageTitle.signIn')} noActions data-testid="sign-in-page">
      {globalThis.desktopApi ? <BrowserAuthButton /> : <ServicePageButton />}
    </VortaxelAuthPage>
  );
}

/** That page comes back here with a one-time code. */
const ServicePageButton = () => {
  const { t } = useTranslation();
  return (
    <IconButton
      id="sign-in"
      variant="primary"
      fullWidth
      icon={<Icon of={LogIn} />}
      text={t('auth.signInAccount')}
      onClick={startSignIn}
    />
  );
};
