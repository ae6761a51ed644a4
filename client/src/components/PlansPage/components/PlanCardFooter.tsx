/*
 * Offers the way to buy a plan in one of two forms: a lone button for a single purchase or for the
 * plan already held, or a promo code field with a subscription button. The sale worked out by the
 * caller chooses the form. The typed code is the only state here, and a click passes it on with
 * the kind of purchase.
 */
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getPromoCodeError, type PlanSale } from '#modules/Payment/planSale.ts';
import type { PlanCardInfo } from '#modules/Payment/PlansViewModel.ts';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import styles from './PlanCard.module.css';

interface PlanCardFooterProps {
  plan: PlanCardInfo;
  sale: PlanSale;
  isBlocked: boolean;
  isLoading: boolean;
  /** Of the button for a single purchase. */
  variant?: IconButtonProps['variant'];
  onPurchase(choice: { isRecurrent: boolean; promoCode: string }): void;
}

/** Buys the plan once, or as a subscription with a promo code. */
export const PlanCardFooter = (props: PlanCardFooterProps) => {
  const { plan, sale, isBlocked, isLoading, variant = 'primary', onPurchase } = props;
  const { t } = useTranslation();
  // Kept as typed, so the field doesn't fight the person over blanks; " SALE " stays in the field
  // while "SALE" is checked and sent.
  const [typedCode, setTypedCode] = useState('');
  // Whoever copies a word may bring along a blank that nobody sees.
  const promoCode = typedCode.trim();
  const promoCodeError = getPromoCodeError(promoCode);
  const { isThisCurrentRecurrentPlan, isEnterprise } = sale;

  // Changes the names under which clicks are counted: a request from a firm or a personal
  // subscription.
  const isForFirms = sale.supportOnlyPlan || isEnterprise;
  // Shared by both forms and spread first, so that each adds its own variant, text, disabled and
  // onClick.
  const button = {
    id: plan.alias,
    fullWidth: true,
    size: 'large',
    loading: isLoading,
    'data-stats': isForFirms ? 'billing_business_leaveRequest' : 'billing_personal_buySubscription',
    'data-goal': isForFirms ? 'business_form_plans' : 'subscribe_plans',
    'data-stats-value': plan.alias,
  } as const;

  // The subscription already held comes here even if canBuyRecurrent is true, so it isn't offered
  // again with a code field.
  if (isThisCurrentRecurrentPlan || !sale.canBuyRecurrent) {
    // Picks the label: a subscriber to a plan that isn't for enterprise reads "current plan" here,
    // others the plan's own button text.
    const isOwned = isThisCurrentRecurrentPlan || (sale.isSubscribed && !isEnterprise);
    return (
      <footer className={styles.footer}>
        <IconButton
          {...button}
          variant={variant}
          text={isOwned ? t('payment.currentPlan') : t(plan.buyButtonText ?? '')}
          disabled={isBlocked || (isThisCurrentRecurrentPlan && !isEnterprise)}
          onClick={() => onPurchase({ isRecurrent: false, promoCode })}
        />
      </footer>
    );
  }
  // A code with an error disables the button, except for an enterprise plan. An empty field shows
  // no hint.
  return (
    <footer className={styles.footer}>
      <NewInput
        id="plan-promocode"
        fullWidth
        value={typedCode}
        label={t('common.promoCode')}
        placeholder={t('common.enterPromoCode')}
        error={promoCodeError && t(promoCodeError)}
        hint={promoCode && t('common.promocodeHint')}
        onChange={({ target }) => setTypedCode(target.value)}
      />
      <IconButton
        {...button}
        variant="primary"
        text={t(plan.buyRecurrentButtonText ?? '')}
        disabled={isBlocked || (Boolean(promoCodeError) && !isEnterprise)}
        onClick={() => onPurchase({ isRecurrent: true, promoCode })}
      />
    </footer>
  );
};
