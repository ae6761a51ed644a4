/** What the service tells everybody in a room. Stores hear them on the event bus under these names. */
export const RoomEvent = {
  UpdateRoomSettings: 'roomUpdated',
  RemoteControlRequested: 'remoteControlRequested',
  RemoteControlAccepted: 'remoteControlAccepted',
  RemoteControlRejected: 'remoteControlRejected',
  RemoteControlFinish: 'remoteControlFinish',
  RemoteDrawingRequested: 'remoteDrawingRequested',
  RemoteDrawingAccepted: 'remoteDrawingAccepted',
  RemoteDrawingRejected: 'remoteDrawingRejected',
  RemoteDrawingFinish: 'remoteDrawingFinish',
  ParticipantTemporaryRoleAssignmentIntent: 'participantTemporaryRoleAssignmentIntent',
  UpdateTemporaryRoleForParticipant: 'updateTemporaryRoleForParticipant',
  /** Posted here with every new connection, also of a line that was lost: whoever follows a state takes it anew then. */
  RoomCentrifugeConnected: 'roomCentrifugeConnected',
  PinsUpdatedInCall: 'pinsUpdatedInCall',
  ViewSettingsUpdatedInCall: 'viewSettingsUpdatedInCall',
  FinishRoomCallForEveryone: 'finishRoomCallForEveryone',
  UpdateRoomParticipantsCount: 'updateRoomParticipantsCount',
  ActiveCallState: 'currentStateSent',
  SwitchOffParticipantsMedia: 'switchOffParticipantsMedia',
  UpdateParticipant: 'updateParticipant',
  NewReaction: 'newReaction',
  RecordState: 'roomRecord',
  AnnouncementsUpdated: 'announcementsUpdated',
  BreakoutRoomsSessionEvent: 'breakoutRoomsSessionEvent',
  DemonstrationsUpdated: 'demonstrationsUpdated',
  UpdateRoom: 'updateRoom',
  RoomStreaming: 'roomStreaming',
  PlanUpdated: 'planUpdated',
  RestrictionsUpdated: 'restrictionsUpdated',
} as const;
export type RoomEvent = (typeof RoomEvent)[keyof typeof RoomEvent];

/** Why a call was finished for everybody: `code` of `finishRoomCallForEveryone`. */
export const RoomEventPayloadKey = {
  /** It reached its time limit. */
  KickOutTimeSec: 'kickOutTimeSec',
  FinishCallForEveryone: 'finishCallForEveryone',
} as const;
export type RoomEventPayloadKey = (typeof RoomEventPayloadKey)[keyof typeof RoomEventPayloadKey];

const names = new Set<unknown>(Object.values(RoomEvent));

export function isRoomEvent(name: unknown): name is RoomEvent {
  return names.has(name);
}
