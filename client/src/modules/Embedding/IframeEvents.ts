import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';

/** Tells the page that frames the client what happens in the call. */
export class IframeEvents {
  constructor(
    readonly participantStore: ParticipantStore,
    readonly room: RoomStore,
  ) {}
}
