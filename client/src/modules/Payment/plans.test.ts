/*
 * Pins down which plans become cards, what a card costs per month and buys, and who may order it.
 * Plans are plain objects: some tests pass them through PlansViewModel to get cards, others call
 * the price and sale functions directly. The model is given stores with just the fields a test
 * needs. Each test starts with the query of a brand that has promotional plans, and the two tables
 * of sale cases replace it with an empty one.
 */
import { observable, runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import type { Plan } from '../Api/records.ts';
import { PlanId } from '#shared/accounts.ts';
import { logger } from '../Telemetry/logger.ts';
import { choosePurchasePlanId, getMonthlyPrice, getPeriodDiscount } from './planPrices.ts';
import { describeSale, getPromoCodeError } from './planSale.ts';
import { PlansViewModel } from './PlansViewModel.ts';

// The product sells no promotional plans, another brand does.
beforeEach(() => vi.stubGlobal('location', { search: '?client=draviloneth' }));

/**
 * The id is made from the alias, so an expected planId can be written without looking the plan up.
 * The cast lets fields stay out: a plan without isRecurrent counts as bought once.
 */
const plan = (alias: string, price: number, fields: Partial<Plan> = {}) =>
  ({ id: `id of ${alias}`, alias, price, periodInDays: 30, isActive: true, isPromo: false, ...fields }) as Plan;

/**
 * The list is unsorted, so the order of the cards has to come from the model. The inactive annual
 * plans get no card, but the monthly ones take their annual price from them.
 */
const sold = [
  plan(PlanId.enterprise_feb17, -1),
  plan(PlanId.team_nov1323_1m, 4990),
  plan(PlanId.personal_nov1323_1m, 690),
  plan(PlanId.free, 0),
  plan('nobody knows', 5),
  plan(PlanId.team_nov1323_12m, 49_900, { isActive: false }),
  plan(PlanId.personal_nov1323_12m, 6900, { isActive: false }),
  plan(PlanId.team_newyear23_1m, 2495, { isPromo: true }),
];
const show = (paymentPlans: Plan[], withPromoPlans = false) =>
  new PlansViewModel({ userStore: {}, payments: { paymentPlans }, withPromoPlans } as never).plansInfo;

test('cards stand in the order of their prices, those on request last, and know the prices of related plans', () => {
  const cards = show(sold);
  expect(cards.map(({ price }) => price)).toEqual([0, 690, 4990, -1]);
  // The promotional team plan is in the list too, but withPromoPlans is off, so it must not turn
  // up among the discounts.
  expect(cards[2]!.discounts).toEqual({ annual: { planId: `id of ${PlanId.team_nov1323_12m}`, totalPrice: 49_900 } });

  const team = show(sold, true).find(({ alias }) => alias === PlanId.team_nov1323_1m)!;
  expect(choosePurchasePlanId(team, 'month')).toBe(`id of ${PlanId.team_newyear23_1m}`);
  // No promotional annual plan is sold, so the year falls back to the ordinary one, while the
  // month takes the promo plan.
  expect(choosePurchasePlanId(team, 'year')).toBe(`id of ${PlanId.team_nov1323_12m}`);
  expect(choosePurchasePlanId(cards[0]!, 'year')).toBe(`id of ${PlanId.free}`);
});

test('a plan whose annual price is missing is left out, and the others stay', () => {
  const logged = vi.spyOn(logger, 'error');
  // The free plan needs no annual price and keeps its card; the team plan looks for
  // team_nov1323_12m, which is not in the list.
  const shown = show([plan(PlanId.free, 0), plan(PlanId.team_nov1323_1m, 4990)]);
  expect(shown.map(({ alias }) => alias)).toEqual([PlanId.free]);
  expect(logged.mock.lastCall![0]).toBe('Payment: Annual plan not found team_nov1323_12m for plan team_nov1323_1m');
});

test('plans that could not be had can be asked for again; without the own plan the others are shown', async () => {
  const payments = {
    paymentPlans: [] as Plan[],
    loadPlans: vi.fn(async () => {}),
    // Resolves without setting a current plan, which must not make the load fail.
    setCurrentPlanBySpace: async () => {},
  };
  const plans = new PlansViewModel({ userStore: {}, payments } as never);
  await plans.load();
  expect(plans.state).toBe('failed');
  // The model holds this same payments object, so the second load finds the plans that the mock
  // puts into it.
  payments.loadPlans.mockImplementation(async () => void (payments.paymentPlans = [plan(PlanId.free, 0)]));
  await plans.load();
  expect([plans.state, plans.plansInfo.length]).toEqual(['loaded', 1]);
});

test('plans are offered when the own one is there, whoever has asked for it last', async () => {
  const answered = async () => {};
  // The model waits for isCurrentPlanFetching to fall, and MobX reports that only for observable
  // state.
  const payments = observable({
    paymentPlans: [plan(PlanId.free, 0)],
    currentPlan: null as Plan | null,
    // The header has asked for that of a space.
    isCurrentPlanFetching: true,
    loadPlans: answered,
    setCurrentPlanBySpace: answered,
  });
  const plans = new PlansViewModel({ userStore: {}, payments } as never);
  const loading = plans.load();
  // One turn of the timer lets promises that are already resolved run on, so only the flag still
  // holds the load back.
  await new Promise((resolve) => setTimeout(resolve));
  expect(plans.state).toBe('loading');
  runInAction(() => (payments.isCurrentPlanFetching = false));
  await loading;
  expect(plans.state).toBe('loaded');
});

// The last two columns are the monthly price and the discount. Six months for 3450 make 575 a
// month, and 1 - 575 / 690 rounds to 17 percent. Three months for 3000 cost more than 3 * 690 =
// 2070, and the negative result is raised to 0. Seven days count as a whole month, so 100 stays
// 100.
test.each([
  ['one month, of 31 days', PlanId.vortaxel_personal_jan01_1m, 690, 31, 690, 0],
  ['three months', PlanId.vortaxel_personal_may26_3m, 1800, 90, 600, 13],
  ['six months', PlanId.vortaxel_personal_may26_6m, 3450, 180, 575, 17],
  ['a year', PlanId.vortaxel_personal_may01_1m, 6000, 365, 500, 28],
  ['three dear months', PlanId.vortaxel_personal_may26_3m, 3000, 90, 1000, 0],
  ['a few days', PlanId.vq_promo_personal, 100, 7, 100, 86],
  ['nothing', PlanId.vortaxel_free, 0, 0, 0, 0],
])('the monthly price and the discount of %s', (_, alias, price, periodInDays, monthlyPrice, discount) => {
  const offered = plan(alias, price, { periodInDays });
  const monthly = plan(PlanId.vortaxel_personal_jan01_1m, 690);
  expect(getMonthlyPrice({ alias, price, periodInDays }, 'month')).toBe(monthlyPrice);
  // The monthly plan is recognised by identity, so in its own row the offered object must be the
  // one that the search by alias finds.
  expect(getPeriodDiscount(alias === monthly.alias ? [offered] : [monthly, offered], offered)).toBe(discount);
});

const { vortaxel_free, vortaxel_trial_personal_7d, vortaxel_enterprise, vortaxel_personal_may26_6m } = PlanId;
const recurrent = { isRecurrent: true };

/** The offer, what the person has, and whether they may buy once, as a subscription or not at all. */
test.each<[PlanId, Plan | null, 'once' | 'subscription' | 'blocked']>([
  [vortaxel_personal_may26_6m, plan(vortaxel_free, 0), 'subscription'],
  [vortaxel_personal_may26_6m, plan(vortaxel_trial_personal_7d, 0), 'subscription'],
  [vortaxel_personal_may26_6m, plan(PlanId.vortaxel_personal_jan01_1m, 690), 'blocked'],
  [vortaxel_personal_may26_6m, plan(vortaxel_trial_personal_7d, 0, recurrent), 'blocked'],
  [vortaxel_free, plan(vortaxel_trial_personal_7d, 0), 'blocked'],
  [vortaxel_enterprise, plan(vortaxel_personal_may26_6m, 3450, recurrent), 'once'],
  [vortaxel_enterprise, plan(vortaxel_enterprise, -1), 'blocked'],
  [PlanId.enterprise_feb17, plan(PlanId.personal_feb1925_1m, 690), 'once'],
])('%s for somebody with %o', (alias, current, expected) => {
  // Overrides the stub of beforeEach, so that the sale rules of the product apply and not those of
  // the other brand.
  vi.stubGlobal('location', { search: '' });
  // An offer without periods falls back to an empty list in describeSale and can be bought once at
  // most.
  const recurrentPeriods = alias === vortaxel_personal_may26_6m ? (['month'] as const) : undefined;
  const offer = { alias, planId: `id of ${alias}`, recurrentPeriods, isSubscriptionActive: true };
  const { isBlocked, canBuyRecurrent } = describeSale(offer, 'month', current);
  // Blocked has to be asked first: somebody with the paid monthly plan, not recurrent, gets
  // canBuyRecurrent true and isBlocked true. The enterprise row with a recurrent plan gives "once"
  // only because that alias is sold through support.
  expect(isBlocked ? 'blocked' : canBuyRecurrent ? 'subscription' : 'once').toBe(expected);
});

test.each([
  ['before the profile is there', { isUserInfoFetched: false, isSubscriptionActive: false }, true],
  ['while it runs', { isUserInfoFetched: true, isSubscriptionActive: true }, true],
  ['after it', { isUserInfoFetched: true, isSubscriptionActive: false }, false],
])('"Free" in place of a trial %s', (_, userStore, isBlocked) => {
  vi.stubGlobal('location', { search: '' });
  const payments = { paymentPlans: [plan(vortaxel_free, 0)] };
  // describeSale reads isSubscriptionActive from the card, so the model has to count a
  // subscription as active until the profile is fetched.
  const [free] = new PlansViewModel({ userStore, payments } as never).plansInfo;
  expect(describeSale(free!, 'month', plan(vortaxel_trial_personal_7d, 0)).isBlocked).toBe(isBlocked);
});

test('a paid plan whose time is over can be bought again', () => {
  const lastPlan = plan(PlanId.vortaxel_personal_jan01_1m, 690);
  const offer = { alias: lastPlan.alias as PlanId, planId: lastPlan.id, subscriptionEndsAt: '2020-01-01T00:00:00Z' };
  const blocked = { isBlocked: true, isThisCurrentRecurrentPlan: true };
  // An active subscription outweighs the end date in the past; only when it is inactive is the
  // last plan treated as none.
  expect(describeSale({ ...offer, isSubscriptionActive: true }, 'month', lastPlan)).toMatchObject(blocked);
  const free = { isBlocked: false, isThisCurrentRecurrentPlan: false };
  expect(describeSale({ ...offer, isSubscriptionActive: false }, 'month', lastPlan)).toMatchObject(free);
});

// Twenty characters are the most that pass. Only Latin letters and digits are allowed, and that is
// checked before the length.
test.each([
  ['START10', null],
  ['a'.repeat(20), null],
  ['a'.repeat(21), 'errors.promocodeMaxLength'],
  ['START-10', 'errors.invalidPromocode'],
  ['СТАРТ', 'errors.invalidPromocode'],
])('the promo code "%s"', (promoCode, error) => expect(getPromoCodeError(promoCode)).toBe(error));
