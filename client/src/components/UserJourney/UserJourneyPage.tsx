import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import { EntryScreen } from './EntryScreen.tsx';
import { useFirstRoom } from './useFirstRoom.ts';
import { useJourneyReport } from './useJourneyReport.ts';
import { UserJourneyHeader } from './UserJourneyHeader.tsx';
import styles from './UserJourneyPage.module.css';

/** Greets somebody who has never been in a call with a room that is ready for one. */
const UserJourneyPage = observer(() => {
  const { paymentStore } = useStores();
  const [isPlanSettled, setPlanSettled] = useState(false);
  const report = useJourneyReport();
  const { room, isLoading } = useFirstRoom();

  useEffect(() => void paymentStore.setCurrentPlanBySpace().then(() => setPlanSettled(true)), [paymentStore]);
  useEffect(() => report('ui_journey_first_visit'), [report]);

  // Whose plan can't be had goes on without what is paid for.
  if (!paymentStore.currentPlan && !isPlanSettled) return <FullPageLoader />;
  return (
    <PageLayout customHeader={<UserJourneyHeader />} className={styles.page}>
      {isLoading ? <Loader size={48} centered /> : <EntryScreen room={room} />}
    </PageLayout>
  );
});

export default UserJourneyPage;
