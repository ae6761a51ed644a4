/** The calls of a room, listed for its statistics. */
export class CallStore {}
