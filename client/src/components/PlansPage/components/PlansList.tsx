/*
 * Draws the cards of a plans view model side by side, or the pending view as long as nothing may
 * be ordered. The view model brings the cards and the person's own plan, while the component
 * itself keeps only the period picked by hand. choosePlans turns both into the plans and the
 * period on show, and a new pick runs the same path again.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { PromoPlanPricing } from '#modules/Payment/planPrices.ts';
import type { PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { choosePlans } from '../choosePlans.ts';
import { CardRow } from './CardRow.tsx';
import { PeriodSelector } from './PeriodSelector.tsx';
import { PlanCard } from './PlanCard.tsx';
import styles from './PlansList.module.css';
import { PlansPending } from './PlansPending.tsx';

interface PlansListProps {
  plans: PlansViewModel;
  promoPlanPricing?: PromoPlanPricing;
  noTitle?: boolean;
  className?: string;
  style?: CSSProperties;
}

/** The plans side by side: the free one, the personal one for the chosen period, and the one for firms. */
export const PlansList = observer((props: PlansListProps) => {
  const { plans, promoPlanPricing, noTitle = false, className = '', style } = props;
  const { t } = useTranslation();
  // Empty until somebody picks a period; what counts below is selectedPeriodId, which choosePlans
  // gives back.
  const [chosenPeriodId, choosePeriod] = useState('');
  const cards = plans.plansInfo;
  // A press orders at once, also for somebody who pays already and whose plan is still to come.
  const isPlanAwaited = !plans.currentPlan && plans.state === 'loading';
  // The hooks must stay above this return. Once the state is no longer 'loading', the cards are
  // drawn even without an own plan, so a failed lookup does not hide them.
  if (cards.length === 0 || isPlanAwaited) return <PlansPending plans={plans} />;

  const { selectedPeriodId, period, free, personal, enterprise } = choosePlans(cards, chosenPeriodId);
  return (
    <section className={`${styles.list} ${className}`} style={style}>
      <div className={styles.header}>
        {!noTitle && (
          <FigmaTypography size="h1" center>
            {t('payment.planTitle')}
          </FigmaTypography>
        )}
        {selectedPeriodId && (
          <PeriodSelector selectedPeriodId={selectedPeriodId} onPeriodChange={({ id }) => choosePeriod(id)} />
        )}
      </div>
      <CardRow>
        {[free, personal, enterprise].map(
          (plan) =>
            plan && <PlanCard key={plan.planId} plan={plan} period={period} promoPlanPricing={promoPlanPricing} />,
        )}
      </CardRow>
    </section>
  );
});
