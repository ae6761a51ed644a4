/*
 * Checks the ranking of the dialog roles and how a member's service role and permission turn into
 * one of them.
 */
import { expect, test } from 'vitest';
import type { SpaceRole } from '#shared/roles.ts';
import { controlsRole, matchSpaceUserRoleWithDialogRoles, SpaceUserDialogRole } from './spaceUserRoles.ts';

const { Owner, AdditionalSuperModerator, Moderator, User } = SpaceUserDialogRole;

test.each([
  [Owner, [AdditionalSuperModerator, Moderator, User]],
  [AdditionalSuperModerator, [Moderator, User]],
  [Moderator, [User]],
  [User, []],
])('%s names and removes %j', (own, controlled) => {
  // The filter keeps the order in which the roles are declared, so the expected lists run from the
  // strongest to the weakest. Nobody controls their own role.
  expect(Object.values(SpaceUserDialogRole).filter((role) => controlsRole(own, role))).toEqual(controlled);
});

test.each<[SpaceRole, boolean | undefined, SpaceUserDialogRole | undefined]>([
  ['role_space_owner', true, Owner],
  ['role_space_moderator', true, AdditionalSuperModerator],
  ['role_space_moderator', false, Moderator],
  ['role_space_moderator', undefined, Moderator],
  ['role_space_guest', false, undefined],
])('%s who manages users (%s) is shown as %s', (role, manageSpaceUsers, shown) => {
  // The undefined row leaves out the whole permissions object, and such a moderator must count as
  // a plain one.
  const spacePermissions = manageSpaceUsers === undefined ? undefined : { manageSpaceUsers };
  expect(matchSpaceUserRoleWithDialogRoles({ id: 'u', role, spacePermissions })).toBe(shown);
});
