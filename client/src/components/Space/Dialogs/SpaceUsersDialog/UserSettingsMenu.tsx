/*
 * Shows the popup in which a member is given another role or removed from the space. It sends
 * nothing to the server itself: a chosen role goes to onSelectRole and a removal to onDelete. The
 * roles on offer are those canInviteAs allows, so the menu has to be rendered below the members'
 * provider to offer any.
 */
import Trash2 from 'lucide-react/icons/trash-2';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { SpaceUserDialogRole } from '#modules/Space/spaceUserRoles.ts';
import type { MenuElementProps } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuHeader } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';
import { lineClampStyle } from '#ui-kit/textStyles.ts';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import styles from './SpaceUsersDialog.module.css';
import { useSpaceUsersDialog } from './SpaceUsersDialogProvider.tsx';

interface UserSettingsMenuProps extends MenuElementProps {
  currentRole: SpaceUserDialogRole;
  onSelectRole(role: SpaceUserDialogRole): void;
  onDelete(): void;
}

/** Another role for a member, or none at all. */
export const UserSettingsMenu = observer((props: UserSettingsMenuProps) => {
  // The three props used here are taken out, so that popupProps holds only what the popup itself
  // expects.
  const { currentRole, onSelectRole, onDelete, ...popupProps } = props;
  const { t } = useTranslation();
  const { spaceStore, uiStore } = useStores();
  const { canInviteAs } = useSpaceUsersDialog();
  // Filtering keeps the order of roleChoices. The whole role section needs at least two choices,
  // as a single one leaves nothing to switch to: if only User passes, the length is 1 and just the
  // removal item is shown.
  const choices = roleChoices.filter(({ role }) => canInviteAs(role));
  const { isCompactWidth } = uiStore;

  return (
    <NewPopup
      {...popupProps}
      isCompact={isCompactWidth}
      title={t('moderator.participantManagement')}
      alignment="bottom-right"
      closeOnClick
      showSwipeIndicator
    >
      <Menu isCompact={isCompactWidth} className={isCompactWidth ? '' : styles.menu}>
        {choices.length > 1 && (
          <>
            <MenuHeader
              title={t('moderator.participantsRightsInGroup')}
              subtitle={<span style={{ ...lineClampStyle(3), ...wholeWords }}>{spaceStore.space?.name}</span>}
            />
            {choices.map(({ role, text, stats }) => (
              <MenuItem
                key={role}
                isSelected={role === currentRole}
                checkMark
                noWrap={false}
                onClick={() => onSelectRole(role)}
                data-stats={stats}
              >
                {t(text)}
              </MenuItem>
            ))}
          </>
        )}
        <MenuHeader title={t('moderator.participantManagement')} />
        <MenuItem
          id="delete-user"
          variant="red"
          icon={<Icon of={Trash2} />}
          onClick={onDelete}
          data-stats="ui_rooms_users_delete"
        >
          {t('moderator.removeFromGroup')}
        </MenuItem>
      </Menu>
    </NewPopup>
  );
});

/**
 * Order of the roles in the menu, with the text and the statistics label of each. It may stand
 * below the component because it is read during rendering, when the module has already been
 * evaluated.
 */
const roleChoices = [
  {
    role: SpaceUserDialogRole.AdditionalSuperModerator,
    text: 'moderator.spaceRoles.superModeratorLabel',
    stats: 'ui_rooms_users_role_super_admin',
  },
  {
    role: SpaceUserDialogRole.Moderator,
    text: 'moderator.spaceRoles.moderatorLabel',
    stats: 'ui_rooms_users_role_admin',
  },
  { role: SpaceUserDialogRole.User, text: 'common.participant', stats: 'ui_rooms_users_role_user' },
] as const;
