import type { CloudRecord } from '#modules/Api/records.ts';
import type { Call } from './calls.ts';
import type { Hosted } from './hosted.ts';

const running = new Set<string>(['new', 'pending', 'recording', 'paused']);
export const isRunning = ({ state }: CloudRecord) => running.has(state);

/** What is being recorded in a room now. */
export function activeRecordOf(hosted: Hosted, roomId: string) {
  return [...hosted.records.values()].find((record) => record.roomId === roomId && isRunning(record));
}

/** The same as clients are told of it: with its length up to this moment. */
export function describeActiveRecord(hosted: Hosted, roomId: string): CloudRecord | null {
  const record = activeRecordOf(hosted, roomId);
  return record ? { ...record, duration: recordedMs(record) } : null;
}

/** Since when a record grows. None while it doesn't. */
const growingSince = new WeakMap<CloudRecord, number>();
export const isGrowing = (record: CloudRecord) => growingSince.has(record);

export function recordedMs(record: CloudRecord) {
  const now = Date.now();
  return (record.duration ?? 0) + now - (growingSince.get(record) ?? now);
}

export function setGrowing(record: CloudRecord, shouldGrow: boolean) {
  record.duration = recordedMs(record);
  if (shouldGrow) growingSince.set(record, Date.now());
  else growingSince.delete(record);
}

/** Moves a record on, and tells the room. */
export function changeRecord(hosted: Hosted, record: CloudRecord, fields: Partial<CloudRecord>) {
  Object.assign(record, fields);
  if (fields.state) setGrowing(record, fields.state === 'recording');
  if (fields.state === 'recording') record.startedAt ??= new Date().toISOString();
  const { id, state: recordState, createdAt, startedAt, duration } = record;
  hosted.postToRoom(record.roomId, 'roomRecord', { id, recordState, createdAt, startedAt, duration });
  return record;
}

export function endStreaming(hosted: Hosted, call: Call, recordState: 'stopped' | 'failed' = 'stopped') {
  call.streaming = null;
  hosted.postToRoom(call.roomId, 'roomStreaming', { recordState });
}

/** As whom the recorder takes part in the call. */
export const recorderId = ({ id }: CloudRecord) => `recorder-${id}`;

const viewers = new WeakMap<CloudRecord, Set<string>>();

/** A published record is watched: whoever comes back is not counted again. */
export function countView(record: CloudRecord, person: string) {
  viewers.set(record, (viewers.get(record) ?? new Set()).add(person));
}
export const viewsOf = (record: CloudRecord) => viewers.get(record)?.size ?? 0;
