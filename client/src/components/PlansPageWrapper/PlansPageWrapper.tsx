/*
 * Chooses between the ordinary plans page and the experiment, and shows a loader until the choice
 * is made. PlansPageRoot supplies the plans, and an effect in ChosenPage settles the page once the
 * own plan is known or loading is over.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import type { PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { PlansPage } from '../PlansPage/PlansPage.tsx';
import { PlansPageVortaxelABTest } from '../PlansPageVortaxelABTest/PlansPageVortaxelABTest.tsx';
import { PlansPageRoot } from './PlansPageRoot.tsx';

/** The plans; those who pay nothing yet may see them in the form of an experiment. */
export default function PlansPageWrapper() {
  return <PlansPageRoot page={drawPage} />;
}

/**
 * PlansPageRoot calls this as a plain function, so the hooks live in ChosenPage, a component of
 * its own.
 */
const drawPage = (plans: PlansViewModel) => <ChosenPage plans={plans} />;

const ChosenPage = observer(({ plans }: { plans: PlansViewModel }) => {
  const isTestRunning = useFeatureFlag('vqTariffPageUpgrade');
  const planAlias = plans.currentPlan?.alias;
  const isWaiting = planAlias === undefined && plans.state === 'loading';
  const [Page, setPage] = useState<typeof PlansPage | null>(null);

  useEffect(() => {
    if (isWaiting) return;
    // Without a known plan the ordinary page is shown, even while the test runs.
    const isTested = isTestRunning && planAlias !== undefined && isUnpaid(planAlias);
    // The brand's words change before the page that shows them.
    getBrandConfig().enablePlansPageABTest?.(isTested);
    // Wrapped in a function, because a bare component would be called by setPage as an updater.
    setPage(() => (isTested ? PlansPageVortaxelABTest : PlansPage));
  }, [isTestRunning, planAlias, isWaiting]);

  return Page ? <Page plans={plans} /> : <FullPageLoader />;
});

const isUnpaid = (alias: string) => alias === getBrandConfig().freePlanAlias || /free|trial/.test(alias);
