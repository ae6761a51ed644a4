/*
 * Stacks the notification, the list of plans and the congratulation dialog. The plans come from
 * the caller, so whoever renders it must create the view model.
 */
import { observer } from 'mobx-react-lite';
import type { PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { CongratsDialog } from '../Payment/CongratsDialog.tsx';
import { PlansList } from './components/PlansList.tsx';
import { PlansPageNotification } from './components/PlansPageNotification.tsx';
import styles from './PlansPage.module.css';

export const PlansPage = observer(({ plans }: { plans: PlansViewModel }) => (
  <div className={styles.page}>
    <PlansPageNotification />
    <PlansList plans={plans} />
    <CongratsDialog />
  </div>
));
