import { observable, runInAction, when } from 'mobx';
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
  /** "failed" when there is nothing to show. Without the person's own plan the others can still be shown. */
  @observable accessor state: 'loading' | 'loaded' | 'failed' = 'loading';

  private readonly missingPrices = new Set<string>();

  constructor(private readonly sources: Sources) {}

  async load() {
    const { payments } = this.sources;
    runInAction(() => (this.state = 'loading'));
    await payments.loadPlans();
    if (payments.paymentPlans.length === 0) {
      reportFailure('Plans: failed to fetch plans');
      runInAction(() => (this.state = 'failed'));
      return;
    }
    await payments.setCurrentPlanBySpace();
    // The header may have asked for the plan of a space meanwhile: that answer counts then, and is still to come.
    await when(() => Boolean(payments.currentPlan) || !payments.isCurrentPlanFetching);
    if (!payments.currentPlan) reportFailure('Plans: failed to fetch current plan');
    runInAction(() => (this.state = 'loaded'));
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

  /** Null for a plan that the brand does not describe, and for one that can't be sold without its annual price. */
  getPlanInfo(plan: Plan): PlanCardInfo | null {
    const { planDescriptions, freePlanAlias } = getBrandConfig();
    const description = planDescriptions[plan.alias as PlanId];
    if (!description) return null;

    const { userStore } = this.sources;
    const { subscriptionEndsAt } = userStore;
    // Before the profile is there it counts as active: "Free", once pressed, ends a trial.
    const isSubscriptionActive = userStore.isSubscriptionActive || !userStore.isUserInfoFetched;
    const { id: planId, price, periodInDays, isForSale } = plan;
    const card = { ...description, planId, price, periodInDays, isForSale, subscriptionEndsAt, isSubscriptionActive };
    if (plan.alias === freePlanAlias || price === -1 || !description.annualAlias) return card;

    const discounts = this.getDiscounts(description);
    if (discounts) return { ...card, discounts };
    this.reportMissingPrice(`Payment: Annual plan not found ${description.annualAlias} for plan ${plan.alias}`);
    return null;
  }

  private getDiscounts({ annualAlias, promoAlias, promoAnnualAlias }: PlanDescription): PlanDiscounts | undefined {
    const annual = this.getPrice(annualAlias);
    if (!annual) return undefined;
    if (!this.sources.withPromoPlans) return { annual };
    return { annual, promo: this.getPrice(promoAlias), promoAnnual: this.getPrice(promoAnnualAlias) };
  }

  /** Once: cards are described anew at every drawing. */
  private reportMissingPrice(message: string) {
    if (this.missingPrices.has(message)) return;
    this.missingPrices.add(message);
    logger.error(message, { case: 'PlansViewModel.getPlanInfo' });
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
