/** The recording that the service makes of the room. */
export class CloudRoomRecorder {}
