import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { BillPeriod } from '#modules/Payment/planPrices.ts';
import type { PlanCardInfo } from '#modules/Payment/PlansViewModel.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { InfoIconWithTooltip } from '#ui-kit/components/InfoIconWithTooltip.tsx';
import styles from './PlanCard.module.css';

interface PlanCardHeaderProps {
  plan: PlanCardInfo;
  period: BillPeriod;
  monthlyPrice: number;
  /** The price holds for a time only. */
  isPromo: boolean;
  /** In place of the price, for a plan that others sell. */
  customPriceString?: string;
  /** Of price and badges. */
  className?: string;
}

/** The name of a plan and its price, per month and for the whole period. */
export const PlanCardHeader = (props: PlanCardHeaderProps) => {
  const { plan, period, monthlyPrice, isPromo, customPriceString, className = '' } = props;
  const { t } = useTranslation();
  const { title = plan.name, price } = plan;
  const hint = period === 'year' ? plan.priceHintAnnual : plan.priceHintMonthly;
  return (
    <header className={styles.header}>
      <div className={styles.title}>
        <FigmaTypography size="h2">{t(title)}</FigmaTypography>
        {plan.titleHint && <InfoIconWithTooltip message={t(plan.titleHint)} />}
      </div>
      <div className={`${styles.terms} ${className}`}>
        <FigmaTypography size="h1" as="p" className={price < 0 || customPriceString ? styles.onRequest : ''}>
          {customPriceString ??
            (price < 0 ? (
              t('payment.pricePPM')
            ) : (
              <MonthlyPrice price={monthlyPrice}> / {t('common.month')}</MonthlyPrice>
            ))}
        </FigmaTypography>
        <div className={styles.badges}>
          {isPromo && <Badge variant="red">{t('payment.promoUpToDate', { date: '31.12.23' })}</Badge>}
          {!customPriceString && (
            <Badge variant="secondary">
              {price < 0 ? (hint && t(hint)) || t('payment.ppmHint') : `${formatRoubles(price)} ${t('payment.total')}`}
            </Badge>
          )}
        </div>
      </div>
    </header>
  );
};

export const MonthlyPrice = ({ price, children }: { price: number; children?: ReactNode }) => (
  <>
    {formatRoubles(price)}
    {children && (
      <FigmaTypography size="main-text-medium" className={styles.perMonth}>
        {children}
      </FigmaTypography>
    )}
  </>
);

/** Prices are in roubles and written as in Russia whatever the language: "4 140 ₽". */
const formatRoubles = (sum: number) => `${sum.toLocaleString('ru-RU')} ₽`;
