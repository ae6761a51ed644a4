import type { CallsStore } from './CallsStore.ts';
import type { RoomStore } from './RoomStore.ts';

/** Warns before a call reaches its time limit. */
export class CallLimit {
  constructor(
    readonly calls: CallsStore,
    readonly room: RoomStore,
  ) {}

  // Nobody is warned yet.
  stopTimer() {}
  dispose() {}
}
