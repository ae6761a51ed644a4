import { useCallback } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getJourneyExperiment } from '#modules/Telemetry/journeyExperiment.ts';

type JourneyEvent = `ui_journey_${'first_visit' | 'invite_click' | 'start_meeting'}`;

/** Every step of the way is an event of the experiment and a goal. */
export function useJourneyReport() {
  const { marketing } = useStores().rootStore.metrics;
  return useCallback(
    (event: JourneyEvent) => {
      marketing.trackAbEvent(event, getJourneyExperiment());
      marketing.reachGoal(event);
    },
    [marketing],
  );
}
