/*
 * Flattens the survey answers and the data of the call into one record and submits it to the
 * analytics service. The building is a separate function without a request, so it can be tested
 * alone.
 */
import { PRODUCT_KEY } from '#shared/constants.ts';
import { getClientUniqueId } from '#shared/identifiers.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { pelQuintAnalyticsApiClient } from '#modules/Telemetry/PelQuintAnalyticsApiClient.ts';
import type { CallToRate } from '../feedbackRecord.ts';
import type { SurveyAnswers } from './surveyQuestions.ts';

/** Never rejects: the person goes on whatever comes of it. */
export async function sendSurvey(call: CallToRate, answers: SurveyAnswers) {
  const { accountId, roomId, userId, participantId } = call;
  // An empty id counts as missing too. Nothing is sent then, and the promise resolves as it does
  // after a success, so the caller can't tell the two apart.
  if (!accountId || !roomId || !userId || !participantId) {
    logger.error('Room: Missing required fields for survey submission', { state: call });
    return;
  }
  const { error } = await pelQuintAnalyticsApiClient.analytics.submitSurveyData(buildSurveyRecord(call, answers));
  if (error) logger.error('Room: Failed to submit survey data', { error });
}

export function buildSurveyRecord(call: CallToRate, answers: SurveyAnswers) {
  const { accountId, roomId, userId, participantId, spaceId, callId, deviceType, platform } = call;
  // Each of these may be undefined, hence the optional chaining below.
  const { question1, question2, question3, question4, question5 } = answers;
  // A question with one answer sends its first option, one with several sends the list. Words that
  // are empty or absent become null, while a missing choice stays undefined. An empty spaceId
  // becomes undefined as well.
  return {
    project: PRODUCT_KEY,
    accountId,
    roomId,
    userId,
    participantId,
    spaceId: spaceId || undefined,
    callId,
    clientUniqueId: getClientUniqueId(),
    q1_interaction_type: question1?.options[0],
    q1_comment: question1?.otherText || null,
    q2_call_formats: question2?.options,
    q3_frequency: question3?.options[0],
    q4_important_aspects: question4?.options,
    q4_comment: question4?.otherText || null,
    q5_issue: question5?.options[0],
    q5_comment: question5?.otherText || null,
    deviceType,
    platform,
  };
}
