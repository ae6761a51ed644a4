import type { InferOutput } from 'valibot';
import { parseJsonObject } from '#shared/records.ts';
import { readFromOthers } from '#shared/schemas.ts';
import { waitingUserSchema } from '../OutsideData/waitingUser.ts';

/** Somebody who waits to be let in. */
export type WaitingUser = InferOutput<typeof waitingUserSchema>;

/** From what the realtime service keeps as the person's name. Moderators on the same channel have no such record. */
export function readWaitingUser(text: string): WaitingUser | null {
  return isRecordText(text) ? readFromOthers('waiting person', waitingUserSchema, parseJsonObject(text)) : null;
}

const isRecordText = (text: string) => text.startsWith('{');
