import { PlanId } from '#shared/accounts.ts';

/** How a plan is presented. Prices and limits come from the service; the other texts are keys of the text tables. */
export interface PlanDescription {
  /** Plain text: it stands for the plan in texts and in statistics. */
  name: string;
  alias: PlanId;
  /** The plans whose prices are this plan's annual, promotional monthly and promotional annual price. */
  annualAlias?: PlanId;
  promoAlias?: PlanId;
  promoAnnualAlias?: PlanId;
  title?: string;
  /** Explains the title. */
  titleHint?: string;
  priceHintMonthly?: string;
  priceHintAnnual?: string;
  mainFeaturesTitle?: string;
  mainFeatures?: string;
  extraFeaturesTitle?: string;
  extraFeatures?: string;
  buyButtonText?: string;
  buyRecurrentButtonText?: string;
  /** Billing periods for which the plan is offered as a subscription. */
  recurrentPeriods?: readonly ('month' | 'year')[];
}

/** A plan that a brand's table does not name is not shown. */
export type PlanDescriptions = Partial<Record<PlanId, PlanDescription>>;

const enterprisePlan: PlanDescription = {
  name: 'Enterprise',
  alias: PlanId.enterprise_feb17,
  ...featureTexts('enterprisePlan'),
  ...priceHints('enterprisePlan'),
};

const businessPlan: PlanDescription = {
  name: 'Business',
  alias: PlanId.business_mar1125_1m,
  annualAlias: PlanId.business_mar1125_12m,
  ...featureTexts('businessPlan'),
  ...priceHints('businessPlan'),
};

export const skarnoveticPlanDescriptions = byAlias([
  { name: 'Basic', alias: PlanId.free, ...featureTexts('freePlan'), title: 'Basic' },
  enterprisePlan,
  {
    name: 'Personal',
    alias: PlanId.personal_feb1925_1m,
    annualAlias: PlanId.personal_feb1925_12m,
    ...featureTexts('personalPlan'),
    ...priceHints('personalPlan'),
  },
  businessPlan,
]);

export const dravilonethPlanDescriptions = byAlias([
  { name: 'Free', alias: PlanId.free, ...featureTexts('freePlan'), title: 'Free' },
  {
    name: 'Personal',
    alias: PlanId.personal_nov1323_1m,
    annualAlias: PlanId.personal_nov1323_12m,
    ...featureTexts('personalPlan'),
    ...priceHints('personalPlan'),
  },
  {
    name: 'Team',
    alias: PlanId.team_nov1323_1m,
    annualAlias: PlanId.team_nov1323_12m,
    promoAlias: PlanId.team_newyear23_1m,
    promoAnnualAlias: PlanId.team_newyear23_12m,
    ...featureTexts('teamPlan'),
    ...priceHints('teamPlan'),
  },
  businessPlan,
  enterprisePlan,
]);

export const vortaxelPlanDescriptions = describeVortaxelPlans({
  free: featureTexts('freeVortaxelPlan'),
  trial: featureTexts('personalVortaxelPlan'),
  personal: featureTexts('personalVortaxelPlan'),
  enterprise: featureTexts('enterpriseVortaxelPlan'),
  personalFamily: 'personalVortaxelPlan',
  enterpriseFamily: 'enterpriseVortaxelPlan',
});

/** The same plans with the texts of the plans page's experiment. */
export const vortaxelPlanDescriptionsABTest = describeVortaxelPlans({
  free: featureTexts('freeVortaxelPlanABTest'),
  trial: {
    ...titledFeatureTexts('personalVortaxelPlanABTest'),
    title: 'payment.personalVortaxelPlanABTest.titleTrial',
  },
  personal: titledFeatureTexts('personalVortaxelPlanABTest'),
  enterprise: titledFeatureTexts('enterpriseVortaxelPlanABTest'),
  personalFamily: 'personalVortaxelPlanABTest',
  enterpriseFamily: 'enterpriseVortaxelPlanABTest',
});

function describeVortaxelPlans(texts: {
  free: PlanTexts;
  trial: PlanTexts;
  personal: PlanTexts;
  enterprise: PlanTexts;
  personalFamily: string;
  enterpriseFamily: string;
}) {
  const { personalFamily, enterpriseFamily } = texts;
  const business = featureTexts('businessVortaxelPlan');
  // The plan that renews once a year is the annual offer of every personal plan, itself included.
  const annualAlias = PlanId.vortaxel_personal_may01_1m;

  const personalPlan = (alias: PlanId, period: 'month' | 'year'): PlanDescription => ({
    name: 'Personal',
    alias,
    annualAlias,
    ...texts.personal,
    ...priceHints(personalFamily),
    buyRecurrentButtonText: `payment.${personalFamily}.buyRecurrentButton`,
    recurrentPeriods: [period],
  });

  return byAlias([
    { name: 'Free', alias: PlanId.vortaxel_free, ...texts.free },
    {
      name: 'Personal',
      alias: PlanId.vortaxel_trial_personal_7d,
      annualAlias,
      ...texts.trial,
      ...priceHints(personalFamily),
    },
    personalPlan(PlanId.vortaxel_personal_jan01_1m, 'month'),
    {
      name: 'Enterprise',
      alias: PlanId.vortaxel_enterprise,
      ...texts.enterprise,
      ...priceHints(enterpriseFamily),
    },
    personalPlan(PlanId.vortaxel_personal_may26_3m, 'month'),
    personalPlan(PlanId.vortaxel_personal_may26_6m, 'month'),
    personalPlan(PlanId.vortaxel_personal_may26_9m, 'month'),
    personalPlan(PlanId.vortaxel_personal_may01_1m, 'year'),
    { name: 'Corporate', alias: PlanId.vq_corporate, ...texts.personal },
    { name: 'Business', alias: PlanId.vq_loyalty_business, ...business },
    { name: 'Personal', alias: PlanId.vq_loyalty_personal, ...texts.personal },
    { name: 'Trial Business', alias: PlanId.vq_client_test_business, ...business },
    { name: 'Trial Personal', alias: PlanId.vq_client_test_personal, ...texts.personal },
    { name: 'Business', alias: PlanId.vq_promo_business, ...business },
    { name: 'Personal', alias: PlanId.vq_promo_personal, ...texts.personal },
  ]);
}

type PlanTexts = Omit<PlanDescription, 'name' | 'alias'>;

function featureTexts(family: string): PlanTexts {
  return {
    title: `payment.${family}.title`,
    mainFeatures: `payment.${family}.mainFeatures`,
    extraFeaturesTitle: `payment.${family}.extraFeaturesTitle`,
    extraFeatures: `payment.${family}.extraFeatures`,
    buyButtonText: `payment.${family}.buyButton`,
  };
}

function titledFeatureTexts(family: string): PlanTexts {
  return { ...featureTexts(family), mainFeaturesTitle: `payment.${family}.mainFeaturesTitle` };
}

function priceHints(family: string): PlanTexts {
  return {
    priceHintMonthly: `payment.${family}.priceHintMonthly`,
    priceHintAnnual: `payment.${family}.priceHintAnnual`,
  };
}

function byAlias(descriptions: PlanDescription[]): PlanDescriptions {
  return Object.fromEntries(descriptions.map((description) => [description.alias, description]));
}
