import { useEffect, useState } from 'react';
import { isRoomAdminRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { sleep } from '#shared/timing.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { pelQuintAnalyticsApiClient } from '#modules/Telemetry/PelQuintAnalyticsApiClient.ts';
import type { CallToRate } from './feedbackRecord.ts';

/** Without an answer by then the person gets the rating. */
const LONGEST_WAIT_MS = 3000;

/** Whether the survey takes the place of the rating: once for everybody who has led a real call. For observers. */
export function useSurveyStatus(call: CallToRate | null): { loading: boolean; shouldShow: boolean } {
  const { id, roleInRoom } = useStores().roomStore;
  const userId = call?.userId;
  const accountId = call?.accountId;
  const hasLed = call !== null && id === call.roomId && isRoomAdminRole(roleInRoom) && isRealCall(call);
  const isEligible = Boolean(userId && accountId) && hasLed && isVortaxelDomain();

  const [isDue, setDue] = useState<boolean | null>(null);
  useEffect(() => {
    if (!isEligible || !userId || !accountId) return undefined;
    let isShown = true;
    void isSurveyOpen(userId, accountId).then((isOpen) => isShown && setDue(isOpen));
    return () => void (isShown = false);
  }, [isEligible, userId, accountId]);

  return { loading: isEligible && isDue === null, shouldShow: isEligible && isDue === true };
}

export function isRealCall({
  peakParticipants = 0,
  callDurationSeconds = 0,
}: Partial<Pick<CallToRate, 'peakParticipants' | 'callDurationSeconds'>>): boolean {
  return peakParticipants >= 2 && callDurationSeconds >= 300;
}

async function isSurveyOpen(userId: string, accountId: string): Promise<boolean> {
  const { analytics } = pelQuintAnalyticsApiClient;
  const answer = await Promise.race([analytics.getSurveySubmissionStatus(userId, accountId), sleep(LONGEST_WAIT_MS)]);
  if (answer?.data) return !answer.data.submitted;
  logger.error('Room: Error checking survey submission status', { error: answer?.error ?? 'No answer in time' });
  return false;
}
