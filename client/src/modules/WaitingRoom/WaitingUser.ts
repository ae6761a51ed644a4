import { parseJsonObject } from '#shared/records.ts';

/** Somebody who waits to be let in. */
export interface WaitingUser {
  /** Of this wait, not of the person. */
  waitId: string;
  name: string;
  email?: string;
  image?: string;
}

/** From what the realtime service keeps as the person's name. Moderators on the same channel have no such record. */
export function readWaitingUser(text: string): WaitingUser | null {
  return isRecordText(text) ? parseJsonObject<WaitingUser>(text) : null;
}

export const isRecordText = (text: string) => text.startsWith('{');
