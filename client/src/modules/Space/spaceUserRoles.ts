import type { SpaceMember } from '../Api/families/SpaceApi.ts';
import { SpaceRole } from '#shared/roles.ts';

/** The roles as people see them: the service knows a moderator who may name others only by a permission. */
export const SpaceUserDialogRole = {
  Owner: 'role_space_owner',
  AdditionalSuperModerator: 'additional_space_role_super_moderator',
  Moderator: 'role_space_moderator',
  User: 'role_space_user',
} as const;
export type SpaceUserDialogRole = (typeof SpaceUserDialogRole)[keyof typeof SpaceUserDialogRole];

const { Owner, AdditionalSuperModerator, Moderator, User } = SpaceUserDialogRole;

interface SpaceRoleDescriptor {
  /** What the service is told. */
  actualSpaceRole: SpaceRole;
  initialRoleCheck(member: SpaceMember): boolean;
  /** Who may give this role, take it away, invite with it, and remove the people who have it. */
  controlledByRoles: readonly SpaceUserDialogRole[];
}

export const spaceRoleDescriptors: Readonly<Record<SpaceUserDialogRole, SpaceRoleDescriptor>> = {
  [Owner]: {
    actualSpaceRole: SpaceRole.Owner,
    initialRoleCheck: ({ role }) => role === SpaceRole.Owner,
    controlledByRoles: [],
  },
  [AdditionalSuperModerator]: {
    actualSpaceRole: SpaceRole.Moderator,
    initialRoleCheck: (member) => member.role === SpaceRole.Moderator && managesUsers(member),
    controlledByRoles: [Owner],
  },
  [Moderator]: {
    actualSpaceRole: SpaceRole.Moderator,
    initialRoleCheck: (member) => member.role === SpaceRole.Moderator && !managesUsers(member),
    controlledByRoles: [Owner, AdditionalSuperModerator],
  },
  [User]: {
    actualSpaceRole: SpaceRole.User,
    initialRoleCheck: ({ role }) => role === SpaceRole.User,
    controlledByRoles: [Owner, AdditionalSuperModerator, Moderator],
  },
};

const dialogRoles = Object.keys(spaceRoleDescriptors) as SpaceUserDialogRole[];

/** Nothing for a guest. */
export function matchSpaceUserRoleWithDialogRoles(member: SpaceMember): SpaceUserDialogRole | undefined {
  return dialogRoles.find((role) => spaceRoleDescriptors[role].initialRoleCheck(member));
}

export function controlsRole(own: SpaceUserDialogRole, role: SpaceUserDialogRole): boolean {
  return spaceRoleDescriptors[role].controlledByRoles.includes(own);
}

function managesUsers({ spacePermissions }: SpaceMember): boolean {
  return spacePermissions?.manageSpaceUsers === true;
}
