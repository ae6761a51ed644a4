import { observer } from 'mobx-react-lite';
import type { HTMLAttributes } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { isWhiteLabelIframe } from '../Common/Visibility/Visibility.tsx';
import styles from './Logo.module.css';

interface LogoProps extends HTMLAttributes<HTMLElement> {
  /** A click opens `to` as a new page. */
  isClickable?: boolean;
  to?: string;
  /** For a space without a logo of its own. */
  image?: string | null;
}

/** The space's own logo where its plan allows one, else the brand's. */
export const Logo = observer(({ isClickable = false, to = '/', image, className = '', ...props }: LogoProps) => {
  const { t } = useTranslation();
  const { LogoMax } = useTheme();
  const { spaceStore, paymentStore } = useStores();
  const picture = paymentStore.currentPlan?.features.customSpaceLogo ? spaceStore.space?.logo || image : undefined;
  if (!picture && isWhiteLabelIframe()) return null;

  const drawn = picture ? <img src={picture} alt="" /> : <LogoMax className={styles.brand} />;
  const classes = `${styles.logo} ${className}`;
  if (!isClickable) {
    return (
      <div {...props} className={classes}>
        {drawn}
      </div>
    );
  }
  return (
    <a aria-label={t(getBrandConfig().name)} {...props} href={withUtmParams(to)} className={classes}>
      {drawn}
    </a>
  );
});
