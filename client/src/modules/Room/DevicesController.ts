import type { RoomStore } from './RoomStore.ts';

/** Switches the devices of other participants off. */
export class DevicesController {
  constructor(readonly room: RoomStore) {}
}
