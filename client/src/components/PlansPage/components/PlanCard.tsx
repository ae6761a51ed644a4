/*
 * Puts one plan together from header, features and footer. The terms of sale, the promo price and
 * the purchase are worked out here and handed down, so the parts need no store. The footer reports
 * the buyer's choice back, and the purchase starts from here.
 */
import { observer } from 'mobx-react-lite';
import {
  type BillPeriod,
  getMonthlyPrice,
  getPromoPeriodPrice,
  type PromoPlanPricing,
} from '#modules/Payment/planPrices.ts';
import { describeSale } from '#modules/Payment/planSale.ts';
import type { PlanCardInfo } from '#modules/Payment/PlansViewModel.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { usePlanPurchase } from '../usePlanPurchase.ts';
import styles from './PlanCard.module.css';
import { PlanCardFeatures } from './PlanCardFeatures.tsx';
import { PlanCardFooter } from './PlanCardFooter.tsx';
import { PlanCardHeader } from './PlanCardHeader.tsx';

interface PlanCardProps {
  plan: PlanCardInfo;
  period: BillPeriod;
  promoPlanPricing?: PromoPlanPricing;
}

/** What a plan costs and brings, and the way to buy it. */
export const PlanCard = observer(({ plan, period, promoPlanPricing }: PlanCardProps) => {
  const { paymentStore } = useStores();
  // The pending state does two things in the footer: it blocks the button against a second click
  // and shows it as loading. A block from the sale alone shows no loading.
  const { isPaymentPending, purchase } = usePlanPurchase(plan, period);
  const sale = describeSale(plan, period, paymentStore.currentPlan);
  // Looked up by alias and period. Without a promo price the header gets the plan's usual monthly
  // price and no promo badge.
  const promo = getPromoPeriodPrice(promoPlanPricing, plan.alias, period);
  return (
    <article className={styles.card}>
      <PlanCardHeader
        plan={plan}
        period={period}
        monthlyPrice={promo?.price ?? getMonthlyPrice(plan, period)}
        isPromo={Boolean(promo?.price)}
      />
      <PlanCardFeatures mainFeatures={plan.mainFeatures} period={period} />
      <PlanCardFooter
        plan={plan}
        sale={sale}
        isBlocked={sale.isBlocked || isPaymentPending}
        isLoading={isPaymentPending}
        onPurchase={(choice) => void purchase(choice)}
      />
    </article>
  );
});
