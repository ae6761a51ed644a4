import type { Hosted } from './hosted.ts';

const running = new Set(['new', 'pending', 'recording', 'paused']);

/** What is being recorded in a room now. */
export function activeRecordOf(hosted: Hosted, roomId: string) {
  return [...hosted.records.values()].find((record) => record.roomId === roomId && running.has(record.state));
}
