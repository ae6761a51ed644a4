/*
 * Draws the time limit dialog inside the usual page layout, and on arrival asks for the plan of
 * the space and reports a marketing goal.
 */
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { CallFinishedDueTimeLimitDialog } from '../Dialogs/CallFinishedDueTimeLimitDialog/CallFinishedDueTimeLimitDialog.tsx';
import { PageLayout } from '../PageLayout/PageLayout.tsx';

interface CallTimeLimitPageProps {
  spaceId: string;
  roomUrl: string;
  plansUrl: string;
  backUrl: string;
}

/** Where the owner of a space lands when a free call has lasted its time. */
export const CallTimeLimitPage = ({ spaceId, roomUrl, plansUrl, backUrl }: CallTimeLimitPageProps) => {
  const { paymentStore, rootStore } = useStores();
  // The plan is not awaited, so the page is drawn at once. Another space id runs both steps again,
  // the goal included.
  useEffect(() => {
    void paymentStore.setCurrentPlanBySpace(spaceId);
    rootStore.metrics.marketing.reachGoal('call_time_limit_dialog');
  }, [paymentStore, rootStore, spaceId]);

  return (
    <PageLayout spaceId={spaceId}>
      <CallFinishedDueTimeLimitDialog roomUrl={roomUrl} plansUrl={plansUrl} backUrl={backUrl} />
    </PageLayout>
  );
};
