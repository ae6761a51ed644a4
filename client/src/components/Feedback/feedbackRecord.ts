import type { FeedbackState, PostCallSummary } from '../Room/leaving/endCallPage.ts';
import { addressForLog } from '#shared/logRules.ts';
import type { Issues } from './issues.ts';

/** What leaving the room hands to the page after the call. */
export type CallToRate = FeedbackState & {
  /** After the first call of an owner or moderator. */
  postCallSummary?: PostCallSummary;
};

/** What the service learns: the call, and whatever the person has said of it. */
export function buildFeedbackRecord(call: CallToRate, issues: Issues, score: number) {
  const named = Object.entries(issues).filter(([, value]) => value);
  const told = { ...call, parentRoomId: undefined, roomUrl: addressForLog(call.roomUrl) };
  return { ...told, ...Object.fromEntries(named), score };
}
