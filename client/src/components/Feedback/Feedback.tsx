/*
 * Takes the finished call from the router's location state and decides what to show. Without a
 * call, or in a white-label frame, it renders nothing and navigates on from an effect. Otherwise
 * it waits until the survey status is known, because the dialog picks its first step only once, on
 * mounting.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useLocation } from 'react-router';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import { isWhiteLabelIframe } from '../Common/Visibility/Visibility.tsx';
import { FeedbackDialog } from './FeedbackDialog.tsx';
import type { CallToRate } from './feedbackRecord.ts';
import { useEndCallExits } from './useEndCallExits.ts';
import { useSurveyStatus } from './useSurveyStatus.ts';

/** Asks how the call was and takes the person back to it or on. */
export const Feedback = observer(() => {
  const call = useLocation().state as CallToRate | null;
  const exits = useEndCallExits(call);
  const survey = useSurveyStatus(call);
  const isSkipped = !call || isWhiteLabelIframe();

  // An effect event, so new exits on a re-render don't run the effect again.
  const skip = useEffectEvent(() => (call ? exits.goToThanks() : exits.exit()));
  useEffect(() => {
    if (isSkipped) skip();
  }, [isSkipped]);

  if (isSkipped) return null;
  if (survey.loading) return <FullPageLoader size={48} />;
  return (
    <PageLayout spaceId={call.spaceId} withBackground>
      <FeedbackDialog call={call} exits={exits} isSurveyDue={survey.shouldShow} />
    </PageLayout>
  );
});
