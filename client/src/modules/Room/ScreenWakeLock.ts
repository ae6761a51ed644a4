import type { RoomStore } from './RoomStore.ts';

/** Keeps the screen on during a call. */
export class ScreenWakeLock {
  constructor(readonly room: RoomStore) {}

  // Not built yet: the room already tells it what it must know.
  async acquire() {}
  async release() {}
}
