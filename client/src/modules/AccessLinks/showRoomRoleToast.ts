import { t } from '#locales/i18n.ts';
import { showInfoToast } from '#ui-kit/toasts.tsx';
import { RoomRole } from '#shared/roles.ts';

/** Tells a person that a role in the room was given to them or taken back. */
export function showRoomRoleToast(role: RoomRole, isRevoked: boolean) {
  const roleName = roleNames[role]?.() ?? '';
  return showInfoToast(
    isRevoked
      ? t('usersRoles.roomRoleRevokedSnackbar', { roleName })
      : t('usersRoles.roomRoleAssignedSnackbar', { roleName }),
  );
}

const roleNames: Partial<Record<RoomRole, () => string>> = {
  [RoomRole.CoModerator]: () => t('usersRoles.roleNameModerator'),
  [RoomRole.Speaker]: () => t('usersRoles.roleNameSpeaker'),
};
