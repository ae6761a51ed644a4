/*
 * Builds the periods to choose from out of the payment store's plans, and has them loaded if that
 * has not happened yet. Each entry of aliasConfig that has a plan becomes an option, in the order
 * of aliasConfig. The two lists differ only in how short their texts and badges are.
 */
import { useEffect } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { aliasConfig, getPeriodDiscount } from '#modules/Payment/planPrices.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { MediaQuery } from '#ui-kit/constants.ts';

export interface PlanPeriodOption {
  /** Of the plan that is sold for the period. */
  id: string;
  value: string;
  text: string;
  /** How much is saved; empty for nothing. */
  badgeText: string;
  selected: boolean;
}

/** For the row of buttons and for the list on a phone, whose texts have more room. */
export function usePlanPeriodOptions(selectedPeriodId: string, isBrief = false) {
  const { t } = useTranslation();
  const { paymentStore } = useStores();
  // Texts and badges shorten at different screen widths; isBrief shortens both on a screen of any
  // size.
  const isTextShort = useMediaQuery(MediaQuery.WIDTH_840) || isBrief;
  const isBadgeShort = useMediaQuery(MediaQuery.WIDTH_1024) || isBrief;
  useEffect(() => {
    // Checks both flags, so that a load that is done or under way is not started again.
    if (!paymentStore.isPlansFetched && !paymentStore.isPlansFetching) void paymentStore.loadPlans();
  }, [paymentStore]);

  const { paymentPlans } = paymentStore;
  const describe = (hasShortText: boolean, hasShortBadge: boolean): PlanPeriodOption[] =>
    aliasConfig.flatMap(({ alias, text, shortText }) => {
      const plan = paymentPlans.find((one) => one.alias === alias);
      // An empty array makes flatMap drop the period.
      if (!plan) return [];
      const discount = getPeriodDiscount(paymentPlans, plan);
      // A discount of 20 gives "-20%" in short form. For 0 this text is thrown away below, so
      // "-0%" is not shown.
      const badgeText = hasShortBadge ? `-${discount}%` : t('common.benefitNPercent', { n: discount });
      return {
        id: plan.id,
        value: plan.id,
        text: t(hasShortText ? shortText : text),
        badgeText: discount ? badgeText : '',
        selected: plan.id === selectedPeriodId,
      };
    });
  return {
    vortaxelPeriodOptions: describe(isTextShort, isBadgeShort),
    vortaxelMobilePeriodOptions: describe(false, isBrief),
    aliasConfig,
  };
}
