import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';
import type { PlansViewModel } from '#modules/Payment/PlansViewModel.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { PlansPage } from '../PlansPage/PlansPage.tsx';
import { PlansPageVortaxelABTest } from '../PlansPageVortaxelABTest/PlansPageVortaxelABTest.tsx';
import { PlansPageRoot } from './PlansPageRoot.tsx';

/** The plans; those who pay nothing yet may see them in the form of an experiment. */
export default observer(function PlansPageWrapper() {
  const { paymentStore } = useStores();
  const isTestRunning = useFeatureFlag('vqTariffPageUpgrade');
  const planAlias = paymentStore.currentPlan?.alias;
  const [Page, setPage] = useState<typeof PlansPage | null>(null);

  useEffect(() => {
    if (planAlias === undefined) return;
    const isTested = isTestRunning && isUnpaid(planAlias);
    // The brand's words change before the page that shows them.
    getBrandConfig().enablePlansPageABTest?.(isTested);
    setPage(() => (isTested ? PlansPageVortaxelABTest : PlansPage));
  }, [isTestRunning, planAlias]);

  const drawPage = (plans: PlansViewModel) => Page && <Page plans={plans} />;
  return (
    <>
      {!Page && <FullPageLoader />}
      <PlansPageRoot page={drawPage} />
    </>
  );
});

const isUnpaid = (alias: string) => alias === getBrandConfig().freePlanAlias || /free|trial/.test(alias);
