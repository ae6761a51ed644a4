/** What the service does with a record. */
export const RecordState = {
  Idle: 'idle',
  New: 'new',
  Pending: 'pending',
  Recording: 'recording',
  Paused: 'paused',
  Stopping: 'stopping',
  Stopped: 'stopped',
  Uploading: 'uploading',
  Finished: 'finished',
  Failed: 'failed',
  Deleted: 'deleted',
  Aborted: 'aborted',
} as const;
export type RecordState = (typeof RecordState)[keyof typeof RecordState];

/** Nothing is recorded any more, and all is well. */
export const ended = new Set<RecordState>([
  RecordState.Stopping,
  RecordState.Stopped,
  RecordState.Uploading,
  RecordState.Finished,
]);

/** A record that ends so lacks the call, or a part of it. */
export const brokenOff = new Set<RecordState>([RecordState.Failed, RecordState.Aborted, RecordState.Deleted]);

/** What a recording does, as screens tell it. */
export const RecordCommonState = {
  Idle: 'idle',
  InProgress: 'in_progress',
  Paused: 'paused',
  Stopped: 'stopped',
  Maintenance: 'maintenance',
  Error: 'error',
} as const;
export type RecordCommonState = (typeof RecordCommonState)[keyof typeof RecordCommonState];

export function toCommonState(state: RecordState): RecordCommonState {
  return commonStates.get(state) ?? RecordCommonState.Idle;
}

/** Of every other state the screens show nothing. */
const commonStates = new Map<RecordState, RecordCommonState>([
  [RecordState.New, RecordCommonState.Maintenance],
  [RecordState.Pending, RecordCommonState.Maintenance],
  [RecordState.Recording, RecordCommonState.InProgress],
  [RecordState.Paused, RecordCommonState.Paused],
  [RecordState.Stopped, RecordCommonState.Stopped],
]);

/** Whether a record that is in one state may be told to be in the other: late news must not take it back. */
export function isNextState(current: RecordState, next: RecordState): boolean {
  const isPauseSwitch = [
    `${RecordState.Recording} ${RecordState.Paused}`,
    `${RecordState.Paused} ${RecordState.Recording}`,
  ];
  if (isPauseSwitch.includes(`${current} ${next}`)) return true;
  if (next === RecordState.Aborted || next === RecordState.Deleted) return unfinished.has(current);
  return order.indexOf(current) < order.indexOf(next);
}

const unfinished = new Set<RecordState>([
  RecordState.New,
  RecordState.Pending,
  RecordState.Recording,
  RecordState.Paused,
]);

const order: RecordState[] = [
  RecordState.New,
  RecordState.Pending,
  RecordState.Recording,
  RecordState.Stopping,
  RecordState.Stopped,
  RecordState.Uploading,
  RecordState.Finished,
  RecordState.Failed,
];
