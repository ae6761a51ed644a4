/*
 * Draws one card of the experiment: the price, the features and the footer with the purchase.
 * Header, footer and purchase are shared with the ordinary page, while the features have their own
 * form here. Two lists of aliases at the end decide whether the card links to the free plan and
 * whether a press goes to the partner. The card only asks for dialogs through its callbacks, as
 * the list around it holds them.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import {
  type BillPeriod,
  getMonthlyPrice,
  getPromoPeriodPrice,
  type PromoPlanPricing,
} from '#modules/Payment/planPrices.ts';
import { describeSale } from '#modules/Payment/planSale.ts';
import type { PlanCardInfo } from '#modules/Payment/PlansViewModel.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { PlanId } from '#shared/accounts.ts';
import cardStyles from '../../PlansPage/components/PlanCard.module.css';
import { PlanCardFooter } from '../../PlansPage/components/PlanCardFooter.tsx';
import { PlanCardHeader } from '../../PlansPage/components/PlanCardHeader.tsx';
import { usePlanPurchase } from '../../PlansPage/usePlanPurchase.ts';
import styles from './PlanCard.module.css';
import { PlanCardFeatures } from './PlanCardFeatures.tsx';

interface PlanCardProps {
  plan: PlanCardInfo;
  period: BillPeriod;
  promoPlanPricing?: PromoPlanPricing;
  /** Stands out among the cards. */
  selected: boolean;
  openFreePlanDialog(): void;
  onOpenVortaxelRedirectDialog(): void;
}

/** A card that names what the free plan brings already. */
export const PlanCard = observer((props: PlanCardProps) => {
  const { plan, period, promoPlanPricing, selected, openFreePlanDialog, onOpenVortaxelRedirectDialog } = props;
  const { t } = useTranslation();
  const { paymentStore } = useStores();

  // The lists stand below the component, which works because they are read only when a card is
  // drawn. As partnerPlans is empty, this is false for every plan, and no card shows a custom
  // price or opens the partner's dialog.
  const isPartnerPlan = partnerPlans.includes(plan.alias);
  const hasParentPlanDescription = isPartnerPlan || personalPlans.includes(plan.alias);
  // A callback as the third argument takes the place of the order; undefined leaves the choice
  // between support and payment to the hook.
  const { isPaymentPending, isWaitingChatBot, purchase } = usePlanPurchase(
    plan,
    period,
    isPartnerPlan ? onOpenVortaxelRedirectDialog : undefined,
  );
  // A sale that is blocked closes the footer only for plans outside both lists. Those that hold
  // the free plan are blocked by a pending payment alone, whatever the sale says.
  const sale = describeSale(plan, period, paymentStore.currentPlan);
  // There may be no promo price for this plan and period; the ordinary monthly price is then shown
  // and isPromo stays false.
  const promo = getPromoPeriodPrice(promoPlanPricing, plan.alias, period);
  // Waiting for the chat makes the footer load but does not set isBlocked, while a pending payment
  // does both.
  return (
    <article className={`${cardStyles.card} ${selected ? styles.selected : ''}`}>
      <PlanCardHeader
        plan={plan}
        period={period}
        monthlyPrice={promo?.price ?? getMonthlyPrice(plan, period)}
        isPromo={Boolean(promo?.price)}
        customPriceString={isPartnerPlan ? t(plan.priceHintMonthly ?? '') : undefined}
        className={styles.terms}
      />
      <PlanCardFeatures
        plan={plan}
        period={period}
        openFreePlanDialog={hasParentPlanDescription ? openFreePlanDialog : undefined}
      />
      <PlanCardFooter
        plan={plan}
        sale={sale}
        isBlocked={isPaymentPending || (!hasParentPlanDescription && sale.isBlocked)}
        isLoading={isPaymentPending || isWaitingChatBot}
        variant="secondary"
        onPurchase={(choice) => void purchase(choice)}
      />
    </article>
  );
});

/** The plans that hold all of the free one. */
const personalPlans: readonly string[] = [
  PlanId.vortaxel_personal_jan01_1m,
  PlanId.vortaxel_personal_jan01_12m,
  PlanId.vortaxel_personal_may01_1m,
  PlanId.vortaxel_personal_may26_3m,
  PlanId.vortaxel_personal_may26_6m,
  PlanId.vortaxel_personal_may26_9m,
  PlanId.vq_client_test_personal,
  PlanId.vq_promo_personal,
  PlanId.vq_loyalty_personal,
  PlanId.vortaxel_trial_personal_7d,
];

/** The plans that the partner brand sells: none at present. */
const partnerPlans: readonly string[] = [];
