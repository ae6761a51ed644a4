import { t } from '#locales/i18n.ts';
import { dismissToast, showInfoToast } from '#ui-kit/toasts.tsx';
import { RoomRole } from '#shared/roles.ts';

/** Tells a person that a role in the room was given to them or taken back. */
export function showRoomRoleToast(role: RoomRole, isRevoked: boolean) {
  const roleName = roleNames[role]?.() ?? '';
  // What was told before no longer holds, and would stand in the way.
  dismissToast(toastId);
  return showInfoToast(
    isRevoked
      ? t('usersRoles.roomRoleRevokedSnackbar', { roleName })
      : t('usersRoles.roomRoleAssignedSnackbar', { roleName }),
    { toastId },
  );
}

const toastId = 'room-role';

const roleNames: Partial<Record<RoomRole, () => string>> = {
  [RoomRole.CoModerator]: () => t('usersRoles.roleNameModerator'),
  [RoomRole.Speaker]: () => t('usersRoles.roleNameSpeaker'),
};
