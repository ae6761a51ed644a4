/*
 * Shows the plans under a heading of its own, with the congratulation dialog ready below. It gets
 * the plans from usePlans itself, whereas PlansPage is handed them, and noTitle goes to the list
 * because the heading is already here.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { CongratsDialog } from '../../Payment/CongratsDialog.tsx';
import { PlansList } from '../components/PlansList.tsx';
import { usePlans } from '../usePlans.ts';
import styles from './PlansPageMobileApp.module.css';

/** The plans as the phone applications show them: a page of its own. */
export default observer(function PlansPageMobileApp() {
  const { t } = useTranslation();
  const plans = usePlans();
  return (
    <main className={styles.page}>
      <FigmaTypography size="h2" as="h1" center>
        {t('payment.plansTitle')}
      </FigmaTypography>
      <PlansList noTitle plans={plans} />
      <CongratsDialog />
    </main>
  );
});
