import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { PlanId } from '#shared/accounts.ts';
import { isDesktopApp } from '#shared/clientInfo.ts';
import { FreePlanPromoBanner } from './FreePlanPromoBanner.tsx';
import { PaymentPlanExpires } from './PaymentPlanExpires.tsx';
import { getDaysLeft } from './daysLeft.ts';

/** Tells the owner of a space in its last week that its plan ends, and what a free plan lacks. */
export const PaymentPlanNotification = observer(() => {
  const { authStore, spaceStore, paymentStore } = useStores();
  const { space } = spaceStore;
  const plan = paymentStore.currentPlan;
  if (!authStore.isUser || plan?.isRecurrent) return null;
  if (!plan && paymentStore.isCurrentPlanFetching) return null;

  const daysLeft = getDaysLeft(space?.subscriptionEndsAt);
  if (space?.isSubscriptionActive && daysLeft >= 0 && daysLeft <= 7) return <PaymentPlanExpires daysLeft={daysLeft} />;
  return !isDesktopApp() && plan?.alias === PlanId.vortaxel_free && <FreePlanPromoBanner />;
});
