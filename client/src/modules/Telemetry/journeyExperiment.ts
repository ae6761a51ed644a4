import { getClientUniqueId } from '#shared/identifiers.ts';

/** Goes with every event of the experiment that leads newcomers to their first call. */
export const getJourneyExperiment = () => ({
  experimentId: 'vqFirstVisitNewPath',
  clientUniqueId: getClientUniqueId(),
});
