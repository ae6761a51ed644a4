/*
 * Draws the experiment's list: the current plan and the period choice on top, the personal and the
 * enterprise card below. The chosen period and the open dialog are kept here, and the cards and
 * the plan's name only call back to change them. The free plan gets no card; its dialog opens from
 * its name in the header or from a card that holds it. Both dialogs hang on one value, so two
 * cannot be open together.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useState } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import type { PromoPlanPricing } from '#modules/Payment/planPrices.ts';
import type { PlanCardInfo, PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { VortaxelRedirectDialog } from '../../Dialogs/VortaxelRedirectDialog/VortaxelRedirectDialog.tsx';
import { choosePlans } from '../../PlansPage/choosePlans.ts';
import { CardRow } from '../../PlansPage/components/CardRow.tsx';
import { PeriodSelector } from '../../PlansPage/components/PeriodSelector.tsx';
import listStyles from '../../PlansPage/components/PlansList.module.css';
import { PlansPending } from '../../PlansPage/components/PlansPending.tsx';
import { FreePlanDialog } from './FreePlanDialog.tsx';
import { PlanCard } from './PlanCard.tsx';
import styles from './PlansList.module.css';
import { TrialEndInDays } from './TrialEndInDays.tsx';
import { TrialPlanHint } from './TrialPlanHint.tsx';

interface PlansListProps {
  plans: PlansViewModel;
  /**
   * Always needed, also for somebody without a known plan; the page then passes the brand's free
   * alias.
   */
  currentPlanAlias: string;
  promoPlanPricing?: PromoPlanPricing;
  noTitle?: boolean;
  className?: string;
  style?: CSSProperties;
}

/**
 * Null when no dialog is open.
 */
type OpenDialog = 'freePlan' | 'partner' | null;

/** What may be bought. The free plan, which the person has or had, opens beside it. */
export const PlansList = observer((props: PlansListProps) => {
  const { plans, currentPlanAlias, promoPlanPricing, noTitle = false, className = '', style } = props;
  const { t } = useTranslation();
  // Empty until a period is picked; choosePlans says which one counts meanwhile.
  const [chosenPeriodId, choosePeriod] = useState('');
  const [openDialog, setOpenDialog] = useState<OpenDialog>(null);
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_960);
  const cards = plans.plansInfo;
  // Only an empty list waits here. Unlike the ordinary list, this one does not hold the cards back
  // for the person's own plan. The hooks must stay above this return.
  if (cards.length === 0) return <PlansPending plans={plans} />;

  // Personal and enterprise may each be undefined and are filtered out below. The first one left
  // is drawn as selected, so without a personal plan the enterprise card stands out.
  const { selectedPeriodId, period, free, personal, enterprise } = choosePlans(cards, chosenPeriodId);
  const closeDialog = () => setOpenDialog(null);
  // False for plans other than a trial, which draws nothing. The hint has two places, inside the
  // header on a narrow screen and under it on a wide one, and isNarrow lets just one of them draw
  // it.
  const trialHint = currentPlanAlias.includes('trial') && <TrialPlanHint />;
  // The free plan's dialog exists only while it is open and needs the free plan among the cards.
  // The partner's dialog stays mounted and is told by isOpen.
  return (
    <section className={`${listStyles.list} ${styles.list} ${className}`} style={style}>
      <div className={styles.header}>
        {!noTitle && <FigmaTypography size="h1">{t('payment.planTitle')}</FigmaTypography>}
        <div className={styles.current}>
          {t('common.current')}:
          <CurrentPlanName plans={cards} alias={currentPlanAlias} onOpen={() => setOpenDialog('freePlan')} />
          <TrialEndInDays />
        </div>
        {selectedPeriodId && (
          <PeriodSelector isBrief selectedPeriodId={selectedPeriodId} onPeriodChange={({ id }) => choosePeriod(id)} />
        )}
        {isNarrow && trialHint}
      </div>
      {!isNarrow && trialHint}
      <CardRow>
        {[personal, enterprise]
          .filter((plan) => plan !== undefined)
          .map((plan, index) => (
            <PlanCard
              key={plan.planId}
              plan={plan}
              period={period}
              promoPlanPricing={promoPlanPricing}
              selected={index === 0}
              openFreePlanDialog={() => setOpenDialog('freePlan')}
              onOpenVortaxelRedirectDialog={() => setOpenDialog('partner')}
            />
          ))}
      </CardRow>
      {free && openDialog === 'freePlan' && <FreePlanDialog plan={free} period={period} onClose={closeDialog} />}
      <VortaxelRedirectDialog isOpen={openDialog === 'partner'} onClose={closeDialog} />
    </section>
  );
});

/** A plan that is no longer listed has only its alias. */
const CurrentPlanName = ({
  plans,
  alias,
  onOpen,
}: {
  plans: readonly PlanCardInfo[];
  alias: string;
  onOpen(): void;
}) => {
  const { t } = useTranslation();
  // A listed plan without a title falls back to its alias too, and the alias goes through t like a
  // title.
  const name = t(plans.find((plan) => plan.alias === alias)?.title ?? alias);
  // Only the brand's free plan is a link, since onOpen leads to the free plan's dialog; the others
  // are plain text.
  if (alias !== getBrandConfig().freePlanAlias) return <FigmaTypography size="main-text-bold">{name}</FigmaTypography>;
  return <IconButton id="free-plan-link" subVariant="link" text={name} onClick={onOpen} />;
};
