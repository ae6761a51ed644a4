/*
 * Loads the members of the current space and shares them through a React context, together with
 * the calls that change them. Nothing is fetched on mount: a consumer has to call getUsers. The
 * signed-in person's own entry in the loaded list decides their dialog role, and canInviteAs
 * measures other roles against it. Changes go to the server first and touch the local list only
 * after success, so consumers see the result without loading again.
 */
import { observer } from 'mobx-react-lite';
import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { pelQuintApiClient } from '#modules/Api/PelQuintApiClient.ts';
import type { SpaceMember } from '#modules/Api/families/SpaceApi.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import {
  controlsRole,
  matchSpaceUserRoleWithDialogRoles,
  spaceRoleDescriptors,
  SpaceUserDialogRole,
} from '#modules/Space/spaceUserRoles.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

const api = pelQuintApiClient.space;

/** The members of the space, and what the signed-in person may do with them. */
export const SpaceUsersDialogProvider = observer(({ children }: { children: ReactNode }) => {
  const { t } = useTranslation();
  const { spaceStore, userStore } = useStores();
  const [users, setUsers] = useState<readonly SpaceMember[]>([]);
  const [isLoading, setLoading] = useState(false);
  const [isError, setError] = useState(false);

  // Without a space it returns and touches no state. After an error the members loaded earlier
  // stay in the list, with isError set beside them. Status 403 gets its own text about missing
  // rights, any other error the general one.
  const getUsers = useCallback(async () => {
    const { space } = spaceStore;
    if (!space) return;
    setLoading(true);
    setError(false);
    const { data, error, errorDetails } = await api.getUsers(space.id);
    setLoading(false);
    if (error === undefined) {
      setUsers(data.items);
      return;
    }
    setError(true);
    const isRefused = errorDetails?.status === 403;
    showErrorToast(t(isRefused ? 'moderator.notEnoughSpaceRights' : 'moderator.filedSpaceUsersRequest'));
  }, [spaceStore, t]);

  const context = useMemo<SpaceUsers>(() => {
    // Until the list has come, or when the person is not in it, own is undefined and the role
    // falls back to User.
    const own = users.find(({ id }) => id === userStore.id);
    const currentUserSpaceRole = (own && matchSpaceUserRoleWithDialogRoles(own)) ?? SpaceUserDialogRole.User;
    return {
      currentUserSpaceRole,
      users,
      isLoading,
      isError,
      getUsers,
      canInviteAs: (role) => controlsRole(currentUserSpaceRole, role),
      async changeSpaceRole(user, spaceId, dialogRole) {
        // AdditionalSuperModerator is an actual role plus the manageSpaceUsers permission. Any
        // other choice sends that permission as false, which takes it away from someone who had
        // it.
        const role = spaceRoleDescriptors[dialogRole].actualSpaceRole;
        const spacePermissions = { manageSpaceUsers: dialogRole === SpaceUserDialogRole.AdditionalSuperModerator };
        const roleAnswer = await api.changeUserRole(spaceId, user.id, role);
        // The permissions are sent only after the role was accepted; a refusal here is returned to
        // the caller as it came.
        if (roleAnswer.error !== undefined) return roleAnswer;
        const answer = await api.changeOverriddenSpacePermissions(spaceId, { userId: user.id, spacePermissions });
        if (answer.error === undefined) {
          // The updater form works on the list as it is when the answer arrives, not on the one
          // this memo captured.
          setUsers((all) => all.map((other) => (other.id === user.id ? { ...other, role, spacePermissions } : other)));
        }
        return answer;
      },
      async removeUser(user, spaceId) {
        const answer = await api.revokeUserRole(spaceId, user.id);
        if (answer.error === undefined) setUsers((all) => all.filter(({ id }) => id !== user.id));
        return answer;
      },
    };
  }, [users, isLoading, isError, getUsers, userStore.id]);

  return <SpaceUsersContext value={context}>{children}</SpaceUsersContext>;
});

interface SpaceUsers {
  currentUserSpaceRole: SpaceUserDialogRole;
  users: readonly SpaceMember[];
  isLoading: boolean;
  /** The members could not be loaded, so nobody knows what the person may do. */
  isError: boolean;
  getUsers(): Promise<void>;
  /** Whether the person may give this role and take it away. */
  canInviteAs(role: SpaceUserDialogRole): boolean;
  changeSpaceRole(user: SpaceMember, spaceId: string, role: SpaceUserDialogRole): Promise<{ error?: string }>;
  removeUser(user: SpaceMember, spaceId: string): Promise<{ error?: string }>;
}

/**
 * What a component outside the provider gets: no members, and canInviteAs refuses every role.
 */
const SpaceUsersContext = createContext<SpaceUsers>({
  currentUserSpaceRole: SpaceUserDialogRole.User,
  users: [],
  isLoading: false,
  isError: false,
  getUsers: async () => {},
  canInviteAs: () => false,
  changeSpaceRole: async () => ({ error: '' }),
  removeUser: async () => ({ error: '' }),
});

export const useSpaceUsersDialog = () => useContext(SpaceUsersContext);
