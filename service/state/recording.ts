import { readFileSync } from 'node:fs';
import type { CloudRecord } from '#modules/Api/records.ts';
import type { Hosted } from './hosted.ts';

const running = new Set(['new', 'pending', 'recording', 'paused']);

/** What is being recorded in a room now. */
export function activeRecordOf(hosted: Hosted, roomId: string) {
  return [...hosted.records.values()].find((record) => record.roomId === roomId && running.has(record.state));
}

/** The same as clients are told of it: with its length up to this moment. */
export function describeActiveRecord(hosted: Hosted, roomId: string): CloudRecord | null {
  const record = activeRecordOf(hosted, roomId);
  return record ? { ...record, duration: recordedMs(record) } : null;
}

/** `startedAt` is when it last went on. */
export function recordedMs({ state, startedAt, duration = 0 }: CloudRecord) {
  return state === 'recording' && startedAt ? duration + Date.now() - Date.parse(startedAt) : duration;
}

/** Moves a record on, and tells the room. */
export function changeRecord(hosted: Hosted, record: CloudRecord, fields: Partial<CloudRecord>) {
  Object.assign(record, fields);
  const { id, state: recordState, createdAt, startedAt, duration } = record;
  hosted.postToRoom(record.roomId, 'roomRecord', { id, recordState, createdAt, startedAt, duration });
  return record;
}

/** It has its file at once. */
export function finishRecord(hosted: Hosted, record: CloudRecord) {
  const stoppedAt = new Date().toISOString();
  changeRecord(hosted, record, { state: 'stopped', duration: recordedMs(record), stoppedAt });
  const video = readFileSync(new URL('../files/record.webm', import.meta.url));
  hosted.files.set(record.id, { bytes: video, type: 'video/webm' });
  return changeRecord(hosted, record, { state: 'finished', finishedAt: stoppedAt, fileSize: video.length });
}

const viewers = new WeakMap<CloudRecord, Set<string>>();

/** A published record is watched: whoever comes back is not counted again. */
export function countView(record: CloudRecord, person: string) {
  viewers.set(record, (viewers.get(record) ?? new Set()).add(person));
}
export const viewsOf = (record: CloudRecord) => viewers.get(record)?.size ?? 0;
