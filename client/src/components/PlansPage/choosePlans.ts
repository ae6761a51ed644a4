import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import { type BillPeriod, yearPlan } from '#modules/Payment/planPrices.ts';
import type { PlanCardInfo } from '#modules/Payment/PlansViewModel.ts';
import { PlanId } from '#shared/accounts.ts';

interface ChosenPlans {
  /** Empty when the service sells no plan for several months. */
  selectedPeriodId: string;
  period: BillPeriod;
  free?: PlanCardInfo;
  /** The plan of the period. */
  personal?: PlanCardInfo;
  enterprise?: PlanCardInfo;
}

/** The cards that stand beside each other when a period is chosen; half a year until then. */
export function choosePlans(plans: readonly PlanCardInfo[], chosenPeriodId: string): ChosenPlans {
  const byAlias = (alias: string) => plans.find((plan) => plan.alias === alias);
  const selectedPeriodId = chosenPeriodId || (byAlias(PlanId.vortaxel_personal_may26_6m)?.planId ?? '');

  const selected = plans.find(({ planId }) => planId === selectedPeriodId);
  const ofPeriod =
    selected ??
    byAlias(selectedPeriodId) ??
    plans.find(({ discounts }) => discounts && discounts.annual.planId === selectedPeriodId);
  const free = byAlias(getBrandConfig().freePlanAlias);
  return {
    selectedPeriodId,
    period: selected?.alias === yearPlan ? 'year' : 'month',
    free,
    personal: ofPeriod === free ? undefined : ofPeriod,
    // The product's own brand has the first one, all others the second.
    enterprise: byAlias(PlanId.vortaxel_enterprise) ?? byAlias(PlanId.enterprise_feb17),
  };
}
