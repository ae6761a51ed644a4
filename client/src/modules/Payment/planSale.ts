import type { Plan } from '../Api/records.ts';
import { getBrandConfig } from '../Branding/getBrandConfig.ts';
import { PlanId } from '#shared/accounts.ts';
import type { BillPeriod } from './planPrices.ts';
import type { PlanCardInfo } from './PlansViewModel.ts';

/** How a plan is offered to somebody. */
export interface PlanSale {
  /** It is the plan that the person has. */
  isThisCurrentRecurrentPlan: boolean;
  /** The plan may be bought as a subscription. */
  canBuyRecurrent: boolean;
  /** What the person has stands in the way of buying it. */
  isBlocked: boolean;
  /** The person pays already, by a subscription: no other plan is for them. */
  isSubscribed: boolean;
  isEnterprise: boolean;
  /** People of the service sell it, in the support chat. */
  supportOnlyPlan: boolean;
}

type Subscription = Pick<PlanCardInfo, 'subscriptionEndsAt' | 'isSubscriptionActive'>;
type Offer = Pick<PlanCardInfo, 'alias' | 'planId' | 'recurrentPeriods'> & Partial<Subscription>;

export function describeSale(offer: Offer, period: BillPeriod, lastPlan: Plan | null): PlanSale {
  // What has run out can be bought again, and stands in the way of nothing else.
  const current = isPlanOver(offer, lastPlan) ? null : lastPlan;
  const { alias, planId, recurrentPeriods = [], isSubscriptionActive = false } = offer;
  const isEnterprise = enterprisePlans.includes(alias);
  const supportOnlyPlan = getBrandConfig().onlyThroughSupport.includes(alias);
  const hasActiveRecurrentPlan = isSubscriptionActive && Boolean(current?.isRecurrent);
  const hasVortaxelPaidPlan = isPaidPlan(current?.alias);
  const isTrialGivenUp =
    isSubscriptionActive && current?.alias === PlanId.vortaxel_trial_personal_7d && alias === PlanId.vortaxel_free;

  const isOutOfReach = hasActiveRecurrentPlan && !supportOnlyPlan;
  return {
    isThisCurrentRecurrentPlan: planId === current?.id,
    canBuyRecurrent: recurrentPeriods.includes(period) && !hasActiveRecurrentPlan,
    isBlocked: isOutOfReach || (isEnterprise ? current?.alias === alias : hasVortaxelPaidPlan || isTrialGivenUp),
    isSubscribed: hasActiveRecurrentPlan && hasVortaxelPaidPlan,
    isEnterprise,
    supportOnlyPlan,
  };
}

/** The service may go on naming a paid plan after its end. */
export function isPlanOver(subscription: Partial<Subscription>, plan: Plan | null): boolean {
  const { isSubscriptionActive, subscriptionEndsAt } = subscription;
  if (isSubscriptionActive || !subscriptionEndsAt) return false;
  return isPaidPlan(plan?.alias) && Date.parse(subscriptionEndsAt) < Date.now();
}

/** Who pays for another plan may still ask for these. */
const enterprisePlans: readonly string[] = [PlanId.vortaxel_enterprise, PlanId.enterprise_feb17];
const isPaidPlan = (alias = '') => Boolean(alias) && !freePlans.includes(alias) && !alias.includes('trial');
const freePlans: readonly string[] = [PlanId.free, PlanId.vortaxel_free];

/** The field shows the text of the key; nothing for a code that may exist. */
export function getPromoCodeError(promoCode: string): 'errors.invalidPromocode' | 'errors.promocodeMaxLength' | null {
  if (/[^A-Za-z\d]/.test(promoCode)) return 'errors.invalidPromocode';
  return promoCode.length > 20 ? 'errors.promocodeMaxLength' : null;
}
