import type { Plan } from '../Api/records.ts';
import { PlanId } from '#shared/accounts.ts';
import { daysToMonths } from '#shared/dates.ts';
import type { PlanCardInfo } from './PlansViewModel.ts';

export type BillPeriod = 'month' | 'year';

/** Prices per month that replace a card's own for a time, by the plan's alias. */
export type PromoPlanPricing = Partial<Record<string, Record<BillPeriod, PromoPrice>>>;

export interface PromoPrice {
  price: number;
  /** In percent. */
  discount: number;
}

export const promoPagePlanPricing: PromoPlanPricing = {
  [PlanId.team_nov1323_1m]: { month: { price: 2495, discount: 50 }, year: { price: 1995, discount: 60 } },
};

export function getPromoPeriodPrice(
  pricing: PromoPlanPricing | undefined,
  alias: string,
  period: BillPeriod,
): PromoPrice | null {
  return pricing?.[alias]?.[period] ?? null;
}

const oneMonthPlan = PlanId.vortaxel_personal_jan01_1m;
/** In the aliases of the annual plans stands how often they renew, not how long they last. */
export const yearPlan = PlanId.vortaxel_personal_may01_1m;

type Priced = Pick<PlanCardInfo, 'alias' | 'price' | 'periodInDays' | 'discounts'>;

export function getMonthlyPrice({ alias, price, periodInDays, discounts }: Priced, period: BillPeriod): number {
  if (periodInDays > 0 && price > 0) return alias === oneMonthPlan ? price : Math.round(price / monthsOf(periodInDays));
  return period === 'month' ? price : (discounts?.annual.totalPrice ?? 0) / 12;
}

/** The plan that a purchase from a card buys. */
export function choosePurchasePlanId(
  { planId, discounts }: Pick<PlanCardInfo, 'planId' | 'discounts'>,
  period: BillPeriod,
): string {
  if (period === 'month') return discounts?.promo?.planId ?? planId;
  return discounts?.promoAnnual?.planId ?? discounts?.annual.planId ?? planId;
}

/** The periods for which the personal plan is sold. */
export const aliasConfig = [
  { alias: oneMonthPlan, text: 'common.1month', shortText: 'common.1monthShort' },
  { alias: PlanId.vortaxel_personal_may26_3m, text: 'common.3month', shortText: 'common.3monthShort' },
  { alias: PlanId.vortaxel_personal_may26_6m, text: 'common.6month', shortText: 'common.6monthShort' },
  { alias: PlanId.vortaxel_personal_may26_9m, text: 'common.9month', shortText: 'common.9monthShort' },
  { alias: yearPlan, text: 'common.12month', shortText: 'common.12monthShort' },
] as const;

/** How much less than month by month a plan costs, in whole percent. */
export function getPeriodDiscount(plans: readonly Plan[], plan: Plan): number {
  const monthly = plans.find(({ alias }) => alias === oneMonthPlan);
  if (!monthly || monthly.price <= 0 || plan.periodInDays <= 0 || plan === monthly) return 0;
  return Math.max(0, Math.round((1 - plan.price / (monthly.price * monthsOf(plan.periodInDays))) * 100));
}

/** Even a plan of a few days has the price of a month. */
const monthsOf = (days: number) => Math.max(1, daysToMonths(days));
