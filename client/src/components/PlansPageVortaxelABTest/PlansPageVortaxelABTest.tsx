import { observer } from 'mobx-react-lite';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import type { PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { CongratsDialog } from '../Payment/CongratsDialog.tsx';
import pageStyles from '../PlansPage/PlansPage.module.css';
import { PlansList } from './components/PlansList.tsx';

/** The plans as an experiment shows them to people who pay nothing yet. */
export const PlansPageVortaxelABTest = observer(({ plans }: { plans: PlansViewModel }) => (
  <div className={pageStyles.page}>
    <PlansList plans={plans} currentPlanAlias={plans.currentPlan?.alias ?? getBrandConfig().freePlanAlias} />
    <CongratsDialog />
  </div>
));
