/*
 * Warns that the plan of the space is about to end and offers the next step. The text depends on
 * whether the plan is a trial, and the button on whether the brand allows the plan to be
 * prolonged: one orders the same plan again, the other leads to the page of plans. The order
 * itself is made by useProlongation, which also tells when its button must be locked.
 */
import Clock from 'lucide-react/icons/clock';
import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useRedirectToPlansPage } from '#hooks/useRedirectToPlansPage.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { orderPlan } from '#modules/Payment/orderPlan.ts';
import { getPlanName } from '#modules/Payment/getPlanName.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { getWordEnding } from '#shared/language.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './Notices.module.css';

/**
 * Whole calendar days, where 0 means that the plan ends today.
 */
export const PaymentPlanExpires = observer(({ daysLeft }: { daysLeft: number }) => {
  const { t } = useTranslation();
  const { spaceStore, paymentStore, uiStore } = useStores();
  const { redirectToPlansPage } = useRedirectToPlansPage();
  const { isProlonging, prolong } = useProlongation();
  const plan = paymentStore.currentPlan;
  // Comes after the hooks so that turning the phone does not change how many of them run.
  if (uiStore.isLandscape && deviceDetector.isMobileDevice && !uiStore.isTablet) return null;

  // dayjs reads undefined as the present moment, so a missing date would be shown as today's.
  // PaymentPlanNotification draws this notice just when the space has an end date.
  const endDate = dayjs(spaceStore.space?.subscriptionEndsAt).format('DD.MM.YYYY');
  // Zero is falsy and picks the text for today. With 3 the text receives the number and the form
  // of the word that suits it.
  const daysText = daysLeft
    ? t('payment.closeToEndDays', { daysToEnd: daysLeft, day: getWordEnding('day', daysLeft) })
    : t('payment.closeToEndToday');
  // Any alias containing "trial" counts as a trial, and its text names the date. Other plans, and
  // a plan that could not be loaded, get the text with the plan's name and the days left.
  const text = plan?.alias.includes('trial')
    ? t(uiStore.isCompact ? 'payment.closeToEndTrialShort' : 'payment.closeToEndInfo2', { endDate })
    : t('payment.closeToEndInfo1', { planName: getPlanName(plan), daysText });

  // Without a plan there is no alias to match, so the button leading to the plans is drawn.
  const canBeProlonged = getBrandConfig().plansCanBeProlonged.some((alias) => alias === plan?.alias);
  const size = uiStore.isCompact ? 'small' : 'large';
  return (
    <div className={`${styles.notice} ${isVortaxelDomain() || daysLeft <= 1 ? styles.warning : ''}`}>
      {!uiStore.isCompact && <Icon of={Clock} className={styles.icon} />}
      <span className={styles.text}>{text}</span>
      {canBeProlonged ? (
        <IconButton
          id="payment-plan-expired"
          variant="primary"
          size={size}
          text={t('payment.prolongPlan')}
          disabled={isProlonging}
          onClick={() => void prolong()}
        />
      ) : (
        <IconButton
          id="payment-plan-expired-new-plan"
          size={size}
          text={t('payment.buyWithDiscount')}
          onClick={() => redirectToPlansPage()}
          data-stats="buy_with_discount_trial"
          data-goal="buy_with_discount_trial"
        />
      )}
    </div>
  );
});

/**
 * Keeps the order's progress beside the payment store's own, so the button can be locked by
 * either.
 */
function useProlongation() {
  const { rootStore, paymentStore } = useStores();
  const [isOrdering, setOrdering] = useState(false);

  const prolong = async () => {
    // The empty object stands in for a missing plan: the id is then undefined, and the next line
    // leaves before anything is ordered. The sum is the price of the current plan.
    const { id: planId, price: orderSum } = paymentStore.currentPlan ?? {};
    if (!planId) return;
    // Set before the wait begins, so the button is already disabled while the order is being made.
    setOrdering(true);
    await orderPlan(rootStore, { planId, orderSum });
    setOrdering(false);
  };
  return { isProlonging: isOrdering || paymentStore.isPaymentInProgress, prolong };
}
