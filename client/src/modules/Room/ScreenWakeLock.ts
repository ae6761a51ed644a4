import type { RoomStore } from './RoomStore.ts';

/** Keeps the screen on during a call. */
export class ScreenWakeLock {
  constructor(readonly room: RoomStore) {}
}
