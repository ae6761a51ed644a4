import { RoomRole } from '#shared/roles.ts';

/** The key of what a role is called in the list. */
export const getPreJoinRoleLabel = (role: RoomRole) => labels[role] ?? 'common.participant';

const labels = {
  [RoomRole.Owner]: 'common.moderator',
  [RoomRole.Moderator]: 'common.moderator',
  [RoomRole.CoModerator]: 'common.coModerator',
  [RoomRole.Speaker]: 'common.speaker',
  [RoomRole.User]: 'common.participant',
  [RoomRole.Guest]: 'common.participant',
} as const;
