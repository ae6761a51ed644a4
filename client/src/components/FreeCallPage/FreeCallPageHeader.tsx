import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { Logo } from '../Logo/Logo.tsx';
import styles from './FreeCallPage.module.css';

export const FreeCallPageHeader = () => {
  const { t } = useTranslation();
  const { marketing } = useStores().rootStore.metrics;
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_640);
  return (
    <header className={styles.header}>
      <Logo />
      <IconButton
        as="a"
        id={isNarrow ? 'free-call-header-signup-mobile' : 'free-call-header-signup'}
        variant={isNarrow ? 'secondary' : 'primary'}
        size={isNarrow ? 'small' : 'large'}
        text={t('auth.signUp')}
        href={PRODUCT_SITE_ORIGIN}
        target="_blank"
        rel="noreferrer"
        onClick={() => marketing.reachGoal('free-call-header-signup-button')}
      />
    </header>
  );
};
