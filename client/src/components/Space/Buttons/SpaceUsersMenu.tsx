/*
 * Lists two ways to invite somebody and an entry that opens the list of members. The members are
 * loaded for the space first, since `canInviteAs` decides from them which invitations are enabled.
 * A load that failed is tried again when the menu is next opened. Choosing an invitation copies a
 * link through `useInviteLink`, during which both invitations rest.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { SpaceRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { SpaceUserDialogRole } from '#modules/Space/spaceUserRoles.ts';
import type { MenuElementProps } from '#ui-kit/components/DropDownButton.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';
import { useDelayedLoader } from '#ui-kit/hooks/useDelayedLoader.ts';
import { useSpaceUsersDialog } from '../Dialogs/SpaceUsersDialog/SpaceUsersDialogProvider.tsx';
import { useInviteLink } from './useInviteLink.ts';

const LOADER_DELAY_MS = 400;

export const SpaceUsersMenu = observer((popupProps: MenuElementProps) => {
  const { t } = useTranslation();
  const { spaceStore, uiStore } = useStores();
  const { isLoading, isError, canInviteAs, getUsers } = useSpaceUsersDialog();
  const { copyInviteLink } = useInviteLink();
  // Shared by both invitations, so a link for a moderator that is on its way also holds back the
  // one for a user.
  const [isCopying, setCopying] = useState(false);
  const { space } = spaceStore;

  // What the person may do follows from their place among the members.
  const spaceId = space?.id;
  // Depends on the id and not on the space object, so a new object for the same space doesn't load
  // the members again.
  useEffect(() => {
    if (spaceId) void getUsers();
  }, [spaceId, getUsers]);
  // An effect event sees the newest `isError` without being a dependency. Were `isError` one, a
  // failure with the menu open would start the next try at once, and so on without end.
  const retry = useEffectEvent(() => {
    if (isError) void getUsers();
  });
  useEffect(() => {
    if (popupProps.isVisible) retry();
  }, [popupProps.isVisible]);

  // A quick load shouldn't flash a loader. While the delay is active the menu is only hidden and
  // keeps its size, so the popup doesn't jump.
  const { isLoaderVisible, isDelayActive, resetLoader, cancelLoader } = useDelayedLoader(LOADER_DELAY_MS, false);
  useEffect(() => {
    if (isLoading) resetLoader();
    else cancelLoader();
  }, [isLoading, resetLoader, cancelLoader]);

  // Stands below the hooks because React needs the same hooks in the same order on every render.
  if (!space) return null;
  // One link at a time: the answer that comes last would decide which one is pasted.
  const invite = async (role: SpaceRole) => {
    setCopying(true);
    // `copyInviteLink` deals with a failed copy itself and shows the toast, so the entries are
    // freed after a failure too.
    await copyInviteLink(space, role);
    setCopying(false);
  };
  // `as const` keeps the ids and roles literal, which lets them index `statsIds` and
  // `dialogRoles`. A further invitation needs an entry in both.
  const invites = [
    { id: 'invite-moderator', text: 'admin.invites.inviteModerator', role: SpaceRole.Moderator },
    { id: 'invite-user', text: 'admin.invites.inviteMember', role: SpaceRole.User },
  ] as const;
  return (
    <NewPopup {...popupProps} isCompact={uiStore.isCompactWidth} title={t('common.spaceUsers')} alignment="top-right">
      <Menu
        isCompact={uiStore.isCompactWidth}
        style={{ minWidth: 230, minHeight: 140, visibility: isDelayActive ? 'hidden' : undefined }}
        // The menu closing would look as if an entry that rests had been taken.
        onClick={(event) => (event.target as Element).closest('[aria-disabled]') && event.stopPropagation()}
      >
        {isLoaderVisible ? (
          <li style={{ margin: 'auto' }}>
            <LoaderIcon size={32} />
          </li>
        ) : (
          <>
            {invites.map(({ id, text, role }) => (
              <MenuItem
                key={id}
                id={id}
                disabled={isCopying || isError || !canInviteAs(dialogRoles[role])}
                onClick={() => void invite(role)}
                data-stats={statsIds[id]}
              >
                {t(text)}
              </MenuItem>
            ))}
            <MenuItem
              id="invite-list"
              disabled={isError}
              onClick={() => uiStore.setIsSpaceUsersDialogVisible(true)}
              data-stats="ui_rooms_user_list"
            >
              {t('admin.invites.showUserList')}
            </MenuItem>
          </>
        )}
      </Menu>
    </NewPopup>
  );
});

/**
 * `canInviteAs` takes the roles of the dialog, whereas the invitation is made with a `SpaceRole`;
 * this leads from one to the other.
 */
const dialogRoles = {
  [SpaceRole.Moderator]: SpaceUserDialogRole.Moderator,
  [SpaceRole.User]: SpaceUserDialogRole.User,
} as const;

const statsIds = {
  'invite-moderator': 'ui_rooms_invite_administrator',
  'invite-user': 'ui_rooms_invite_user',
} as const;
