/**
 * Names the roles in a space, in a room and in the media service, and sorts room and space roles
 * into groups. The room checks build on each other: owners and moderators are admins,
 * co-moderators join them as moderators, and speakers join those as presenters. A missing role
 * passes only the check for regular roles.
 */
export const SpaceRole = {
  Owner: 'role_space_owner',
  Moderator: 'role_space_moderator',
  User: 'role_space_user',
  Guest: 'role_space_guest',
} as const;
export type SpaceRole = (typeof SpaceRole)[keyof typeof SpaceRole];

export const RoomRole = {
  Owner: 'role_room_owner',
  Moderator: 'role_room_moderator',
  CoModerator: 'role_room_co-moderator',
  Speaker: 'role_room_speaker',
  User: 'role_room_user',
  Guest: 'role_room_guest',
} as const;
export type RoomRole = (typeof RoomRole)[keyof typeof RoomRole];

/** The role under which a participant joins the media service. */
export const WebinarRole = {
  Host: 'host',
  Audience: 'audience',
} as const;
export type WebinarRole = (typeof WebinarRole)[keyof typeof WebinarRole];

type Role<Known> = Known | null | undefined;

export function isRoomAdminRole(role: Role<RoomRole>): boolean {
  return role === RoomRole.Moderator || role === RoomRole.Owner;
}

/**
 * The default replaces undefined only; null goes through and matches no role, so the answer is
 * false either way.
 */
export function isRoomModeratorRole(role: Role<RoomRole> = RoomRole.Guest): boolean {
  return role === RoomRole.CoModerator || isRoomAdminRole(role);
}

export function isSpeakerRole(role: Role<RoomRole> = RoomRole.Guest): boolean {
  return role === RoomRole.Speaker;
}

export function isRoomPresenterRole(role: Role<RoomRole> = RoomRole.Guest): boolean {
  return isRoomModeratorRole(role) || isSpeakerRole(role);
}

export function isRegularRoomRole(role?: Role<RoomRole>): boolean {
  return !role || role === RoomRole.User || role === RoomRole.Guest;
}

export function isSpaceAdminRole(role: Role<SpaceRole>): boolean {
  return role === SpaceRole.Moderator || role === SpaceRole.Owner;
}

/**
 * One role is enough: a room guest who is a space moderator counts, a room co-moderator without a
 * space role doesn't.
 */
export function isAdminParticipant(participant: { roomRole?: Role<RoomRole>; spaceRole?: Role<SpaceRole> }): boolean {
  return isRoomAdminRole(participant.roomRole) || isSpaceAdminRole(participant.spaceRole);
}
