/*
 * Shows the list of plans with promotional prices and the congratulation dialog beside it. The
 * plans are drawn at once, while an effect looks for a space that the person owns and puts it into
 * the shared spaceStore. As the page observes that store, the layout gets the id of the space as
 * soon as it is found.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { promoPagePlanPricing } from '#modules/Payment/planPrices.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import { CongratsDialog } from '../Payment/CongratsDialog.tsx';
import { PlansList } from '../PlansPage/components/PlansList.tsx';
import styles from '../PlansPage/PlansPage.module.css';
import { usePlans } from '../PlansPage/usePlans.ts';

/** The plans at the prices of a promotion, for the first space that the person owns. */
export default observer(function PromoPlansPage() {
  const { spaceStore } = useStores();
  const plans = usePlans(true);

  useEffect(() => {
    const findSpace = async () => {
      // The search comes after the fetch has ended, so that it does not run on a list not yet
      // loaded.
      await spacesListStore.fetchSpaces();
      const space = await spacesListStore.findFirstSpaceWithOwnerRole();
      // Without a space of their own, the store is left as it was, and the layout may get no id.
      if (space) spaceStore.setSpaceInfo({ space });
    };
    void findSpace();
  }, [spaceStore]);

  return (
    <PageLayout spaceId={spaceStore.space?.id}>
      <div className={styles.page}>
        <PlansList plans={plans} promoPlanPricing={promoPagePlanPricing} />
        <CongratsDialog />
      </div>
    </PageLayout>
  );
});
