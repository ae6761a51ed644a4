import type { RoomStore } from './RoomStore.ts';

/** Who speaks now and who spoke before. */
export class ActiveSpeakers {
  constructor(readonly room: RoomStore) {}
}
