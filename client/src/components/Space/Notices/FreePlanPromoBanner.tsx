/*
 * Invites people to buy a plan and lets them put the invitation away until the browser session
 * ends. The dismissal lives in two places: session storage, read when the banner mounts, and
 * component state, which hides the banner at once. The texts, the button size and the presence of
 * the close button follow the compact layout.
 */
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useRedirectToPlansPage } from '#hooks/useRedirectToPlansPage.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { getSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './Notices.module.css';

/**
 * Changing this key brings the banner back to those who dismissed it in the current session.
 */
const DISMISSED_KEY = 'FreePlanBannerDismissed';

export const FreePlanPromoBanner = observer(() => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const { redirectToPlansPage } = useRedirectToPlansPage();
  // The initialiser is a function, so storage is read on mount and not on each render.
  const [isDismissed, setDismissed] = useState(() => Boolean(getSessionStorageItem(DISMISSED_KEY)));
  const { isCompact, isLandscape, isTablet } = uiStore;
  // Stands below the hooks, whose number must not vary between renders. A phone held sideways gets
  // no banner, while a tablet in the same position does.
  if (isDismissed || (isLandscape && deviceDetector.isMobileDevice && !isTablet)) return null;

  // Without the stored value the banner would return on the next mount; without the state it would
  // stay until then. A compact layout has no close button, yet it respects a dismissal made in a
  // wider one.
  const dismiss = () => {
    setSessionStorageItem(DISMISSED_KEY, true);
    setDismissed(true);
  };
  return (
    <div className={styles.notice}>
      <span className={styles.text}>{t(isCompact ? 'payment.freePlanPromoShort' : 'payment.freePlanPromoText')}</span>
      <IconButton
        id="free-plan-promo-buy-plan"
        variant="primary"
        size={isCompact ? 'small' : 'large'}
        text={t(isCompact ? 'payment.freePlanBuy' : 'payment.selectPlan')}
        onClick={() => redirectToPlansPage()}
        data-stats="banner_rooms"
        data-goal="buy_free_plan_banner"
      />
      {!isCompact && (
        <IconButton
          id="free-plan-promo-close-button"
          size="small"
          subVariant="clear"
          icon={<Icon of={X} />}
          aria-label={t('common.close')}
          onClick={dismiss}
        />
      )}
    </div>
  );
});
