/** The type of a room as the service stores it. */
export const RoomType = {
  /** A conference. */
  Lesson: 'lesson',
  Webinar: 'webinar',
} as const;
export type RoomType = (typeof RoomType)[keyof typeof RoomType];

/** The kind of a room as people and reports see it. */
export const RoomKind = {
  Conference: 'conference',
  Webinar: 'webinar',
  AutoWebinar: 'autoWebinar',
} as const;
export type RoomKind = (typeof RoomKind)[keyof typeof RoomKind];

export function getRoomKind(type: RoomType | null | undefined, isAutoWebinar?: unknown): RoomKind {
  if (isAutoWebinar) return RoomKind.AutoWebinar;
  return type === RoomType.Lesson ? RoomKind.Conference : RoomKind.Webinar;
}

/** Who waits for approval before entering. Only `All` makes people wait; the client writes `All` and `Nobody`. */
export const WaitingRoomAudience = {
  Nobody: 'nobody',
  Everybody: 'everybody',
  All: 'all',
} as const;
export type WaitingRoomAudience = (typeof WaitingRoomAudience)[keyof typeof WaitingRoomAudience];

/** How far the waiting room has let this participant. */
export const JoinApprovalStatus = {
  Initial: 'Initial',
  NotNeedApprove: 'NotNeedApprove',
  Approved: 'Approved',
  Denied: 'Denied',
  NeedApprove: 'NeedApprove',
} as const;
export type JoinApprovalStatus = (typeof JoinApprovalStatus)[keyof typeof JoinApprovalStatus];

/** `Leaving` while leaving is under way; any other value says how the room was left. */
export const RoomLeavingState = {
  Leaving: 'Leaving',
  Left: 'Left',
  LeftDueCallTimeLimit: 'LeftDueCallTimeLimit',
  LeftDueCallActivityTimeout: 'LeftDueCallActivityTimeout',
  LeftDueCallKickedOut: 'LeftDueCallKickedOut',
  LeftDueCallFinishedByModerator: 'LeftDueCallFinishedByModerator',
} as const;
export type RoomLeavingState = (typeof RoomLeavingState)[keyof typeof RoomLeavingState];

/** Why a call is joined again. The second value is spelled as the service expects it. */
export const RejoinReason = {
  Move: 'move',
  Reconnect: 'reconnet',
} as const;
export type RejoinReason = (typeof RejoinReason)[keyof typeof RejoinReason];

/** Failures of the room operations. */
export const RoomErrorCode = {
  CreateRoomFailed: 'create_room_failed',
  DeleteRoomFailed: 'delete_room_failed',
  UpdateRoomFailed: 'update_room_failed',
  UpdateJoinSettingsFailed: 'update_join_settings_failed',
  LoadRoomsFailed: 'load_rooms_failed',
  LoadRoomByIdFailed: 'load_room_by_id_failed',
  FetchRoomToEditFailed: 'fetch_room_to_edit_failed',
  WaitRoomInvalidTicket: 'waitroom_invalid_ticket',
} as const;
export type RoomErrorCode = (typeof RoomErrorCode)[keyof typeof RoomErrorCode];

export const BreakoutSessionState = {
  Unknown: 'unknown',
  Initializing: 'initializing',
  Initialized: 'initialized',
  Starting: 'starting',
  Stopping: 'stopping',
  Started: 'started',
  Stopped: 'stopped',
} as const;
export type BreakoutSessionState = (typeof BreakoutSessionState)[keyof typeof BreakoutSessionState];

/** Why a participant is moved into a breakout room. */
export const BreakoutMoveReason = {
  SessionStart: 'session_start',
  ModeratorAction: 'moderator_action',
} as const;
export type BreakoutMoveReason = (typeof BreakoutMoveReason)[keyof typeof BreakoutMoveReason];

/** Why a participant comes back to the main room. */
export const BreakoutReturnReason = {
  SessionOver: 'session_over',
  ServerKick: 'server_kick',
  UserAction: 'user_action',
} as const;
export type BreakoutReturnReason = (typeof BreakoutReturnReason)[keyof typeof BreakoutReturnReason];

/** How many breakout rooms a room may have. */
export const BreakoutRoomsLimit = { MaxRooms: 300, MinRooms: 1 } as const;

/** What each type of room is for, in words. */
export function getRoomTypeHints(translate: (key: 'room.conferenceHint' | 'room.webinarHint') => string) {
  return {
    [RoomType.Lesson]: translate('room.conferenceHint'),
    [RoomType.Webinar]: translate('room.webinarHint'),
  };
}
