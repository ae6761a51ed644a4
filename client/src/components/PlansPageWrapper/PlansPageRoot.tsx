/*
 * Has usePlans create and load the plans, and hands them to page inside the layout.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import { usePlans } from '../PlansPage/usePlans.ts';

/**
 * usePlans is a hook, so it must run on every render.
 */
export const PlansPageRoot = observer(({ page }: { page: (plans: PlansViewModel) => ReactNode }) => (
  <PageLayout>{page(usePlans())}</PageLayout>
));
