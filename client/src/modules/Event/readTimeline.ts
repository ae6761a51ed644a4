import { readFromOthers } from '#shared/schemas.ts';
import { emptyTimeline, type EventTimeline, timelineSchema } from '../OutsideData/timeline.ts';

/** What makes sense of a timeline. The document itself stays as it was stored, for those who download it. */
export function readTimeline(document: unknown): EventTimeline {
  return readFromOthers('timeline', timelineSchema, document) ?? emptyTimeline;
}
