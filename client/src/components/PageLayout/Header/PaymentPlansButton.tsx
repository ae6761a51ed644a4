/*
 * Shows a header button that leads to the plans page, labelled with the caller's text, else the
 * current plan's name, else a general title. The space in spaceStore decides whose plan
 * paymentStore is asked for, and the label is read back from that store. The caller's remaining
 * props are spread last, so they can replace the defaults here, even the click.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useRedirectToPlansPage } from '#hooks/useRedirectToPlansPage.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { getPlanName } from '#modules/Payment/getPlanName.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isRoomPage } from '#shared/address.ts';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import type { MediaQuery } from '#ui-kit/constants.ts';

interface PaymentPlansButtonProps extends IconButtonProps {
  hideAtBreakpoint?: MediaQuery;
}

/** Names the plan of the current space, or says what the caller wants, and opens the plans. */
export const PaymentPlansButton = observer(({ text, hideAtBreakpoint, ...props }: PaymentPlansButtonProps) => {
  const { t } = useTranslation();
  const { authStore, spaceStore, paymentStore, uiStore } = useStores();
  const { redirectToPlansPage } = useRedirectToPlansPage();
  // A hook can't be skipped, so without a breakpoint it gets a query that matches no screen and
  // the button stays.
  const isHidden = useMediaQuery(hideAtBreakpoint ?? '@media not all');

  const { space } = spaceStore;
  const spaceId = space?.id;
  useEffect(() => {
    // The plan and subscription state are dependencies too, so a purchase within the same space
    // asks again though the id is unchanged.
    if (spaceId) void paymentStore.setCurrentPlanBySpace(spaceId);
  }, [paymentStore, spaceId, space?.isSubscriptionActive, space?.planId]);

  if (!authStore.isUser || !space || isHidden) return null;
  const plan = paymentStore.currentPlan;
  const planName = getPlanName(plan);
  return (
    <IconButton
      id="tariffs"
      fullWidth
      size={uiStore.isCompact ? 'small' : 'large'}
      text={text ?? (planName ? `${t('payment.plan')}: ${planName}` : t('payment.planTitle'))}
      onClick={() => redirectToPlansPage(isRoomPage())}
      data-stats="billing_tariff_click"
      data-stats-value="dashboard_header"
      data-goal="tarif_plan_space"
      {...props}
    />
  );
});
