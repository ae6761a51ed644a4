/*
 * Shows the price and the features of the free plan in a dialog. The features come from the same
 * component as on the cards, but without openFreePlanDialog, so no link in here leads back to this
 * dialog. It keeps no open state: the parent mounts it to open it and takes it away on onClose.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import type { BillPeriod } from '#modules/Payment/planPrices.ts';
import type { PlanCardInfo } from '#modules/Payment/PlansViewModel.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { MonthlyPrice } from '../../PlansPage/components/PlanCardHeader.tsx';
import styles from './PlanCard.module.css';
import { PlanCardFeatures } from './PlanCardFeatures.tsx';

/** What the free plan brings. */
export const FreePlanDialog = ({
  plan,
  period,
  onClose,
}: {
  plan: PlanCardInfo;
  period: BillPeriod;
  onClose(): void;
}) => {
  const { t } = useTranslation();
  // A plan without a title is headed by its name.
  return (
    <Dialog title={t(plan.title ?? plan.name)} style={{ width: 440, maxWidth: '90vw' }} onClose={() => onClose()}>
      <div className={styles.free}>
        <div className={styles.terms}>
          <FigmaTypography size="h1" as="p">
            <MonthlyPrice price={plan.price} />
          </FigmaTypography>
          <span className={styles.timeless}>{t('payment.timeless')}</span>
        </div>
        <PlanCardFeatures plan={plan} period={period} />
      </div>
    </Dialog>
  );
};
