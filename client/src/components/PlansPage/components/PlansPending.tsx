/*
 * Shows a loader while the plans load, and otherwise a failure text with a button that loads them
 * again. Whatever state is not 'loading' is taken for a failure, so it belongs only where there
 * are no cards to draw.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import styles from './PlansList.module.css';

/** Stands where the cards will be. */
export const PlansPending = observer(({ plans }: { plans: PlansViewModel }) => {
  const { t } = useTranslation();
  if (plans.state === 'loading') return <Loader centered size={48} />;
  return (
    <div className={styles.header}>
      <FigmaTypography center>{t('payment.fetchPlansFail')}</FigmaTypography>
      <IconButton id="reload-plans" text={t('common.refresh')} onClick={() => void plans.load()} />
    </div>
  );
});
