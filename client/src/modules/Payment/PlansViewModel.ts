import { t } from '#locales/i18n.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import type { Plan } from '../Api/records.ts';
import { getBrandConfig } from '../Branding/getBrandConfig.ts';
import type { PlanDescription } from '../Branding/planDescriptions.ts';
import type { PlanId } from '#shared/accounts.ts';
import { logger } from '../Telemetry/logger.ts';
import type { UserStore } from '../User/UserStore.ts';
import type { PaymentStore } from './PaymentStore.ts';

/** A plan as its card shows it: the service's prices with the brand's words. */
export interface PlanCardInfo extends PlanDescription {
  planId: string;
  /** Of the whole period; negative when it is agreed on request. */
  price: number;
  periodInDays: number;
  isForSale: boolean;
  /** Of the signed-in person's subscription, whatever its plan. */
  subscriptionEndsAt: string | undefined;
  isSubscriptionActive: boolean | undefined;
  discounts?: PlanDiscounts;
}

/** What the related plans cost. Only plans that are also sold by the year have them. */
export interface PlanDiscounts {
  annual: RelatedPrice;
  promo?: RelatedPrice;
  promoAnnual?: RelatedPrice;
}

interface RelatedPrice {
  planId: string;
  totalPrice: number;
}

interface Sources {
  userStore: UserStore;
  payments: PaymentStore;
  /** Lists promotional plans too, and their prices on the cards of others. */
  withPromoPlans?: boolean;
}

/** The plans of one page. */
export class PlansViewModel {
  constructor(private readonly sources: Sources) {}

  async load() {
    const { payments } = this.sources;
    await payments.loadPlans();
    if (payments.paymentPlans.length === 0) return reportFailure('Plans: failed to fetch plans');
    await payments.setCurrentPlanBySpace();
    // The header may have asked for the plan of a space meanwhile: that answer counts then, and is still to come.
    if (!payments.currentPlan && !payments.isCurrentPlanFetching) reportFailure('Plans: failed to fetch current plan');
  }

  get currentPlan() {
    return this.sources.payments.currentPlan;
  }

  /** The cards, the cheapest first. Not cached: the brand may change its words for the same plans. */
  get plansInfo(): readonly PlanCardInfo[] {
    const { payments, withPromoPlans } = this.sources;
    return payments.paymentPlans
      .filter(({ isActive, isPromo }) => isActive && (withPromoPlans || !isPromo))
      .toSorted((a, b) => rankOf(a) - rankOf(b))
      .map((plan) => this.getPlanInfo(plan))
      .filter((card) => card !== null);
  }

  /** Null for a plan that the brand does not describe. Throws when the service lacks the plan's annual price. */
  getPlanInfo(plan: Plan): PlanCardInfo | null {
    const { planDescriptions, freePlanAlias } = getBrandConfig();
    const description = planDescriptions[plan.alias as PlanId];
    if (!description) return null;

    const { subscriptionEndsAt, isSubscriptionActive } = this.sources.userStore;
    const { id: planId, price, periodInDays, isForSale } = plan;
    const card = { ...description, planId, price, periodInDays, isForSale, subscriptionEndsAt, isSubscriptionActive };
    if (plan.alias === freePlanAlias || price === -1 || !description.annualAlias) return card;
    return { ...card, discounts: this.getDiscounts(plan, description) };
  }

  private getDiscounts({ alias }: Plan, { annualAlias, promoAlias, promoAnnualAlias }: PlanDescription): PlanDiscounts {
    const annual = this.getPrice(annualAlias);
    if (!annual) throw new Error(`Payment: Annual plan not found ${annualAlias} for plan ${alias}`);
    if (!this.sources.withPromoPlans) return { annual };
    return { annual, promo: this.getPrice(promoAlias), promoAnnual: this.getPrice(promoAnnualAlias) };
  }

  private getPrice(alias: PlanId | undefined): RelatedPrice | undefined {
    const plan = this.sources.payments.paymentPlans.find((one) => one.alias === alias);
    return plan && { planId: plan.id, totalPrice: plan.price };
  }
}

/** What is sold on request comes last. */
const rankOf = ({ price }: Plan) => (price < 0 ? Number.MAX_VALUE : price);

function reportFailure(message: string) {
  showErrorToast(t('payment.fetchPlansFail'));
  logger.error(message, { case: 'PlansViewModel.load' });
}
