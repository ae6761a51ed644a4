import type { RoomStore } from './RoomStore.ts';

/** What the service reports of the running call. */
export class CallsStore {
  constructor(readonly room: RoomStore) {}
}
