/*
 * Shows one member of the space with their role, and a settings menu for those who may change it.
 * A change of role or a removal goes through `run`, which adds the current space's id, blocks the
 * menu meanwhile and shows a toast on failure. The changes themselves are made by functions from
 * `useSpaceUsersDialog`; the card holds only whether it is busy.
 */
import Info from 'lucide-react/icons/info';
import Settings from 'lucide-react/icons/settings';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SpaceMember } from '#modules/Api/families/SpaceApi.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { matchSpaceUserRoleWithDialogRoles, SpaceUserDialogRole } from '#modules/Space/spaceUserRoles.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { FigmaTypography, FigmaTypographyBR } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { UserCard } from '#ui-kit/components/UserCard.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import styles from './SpaceUsersDialog.module.css';
import { useSpaceUsersDialog } from './SpaceUsersDialogProvider.tsx';
import { UserSettingsMenu } from './UserSettingsMenu.tsx';

export const SpaceUserCard = observer(({ user }: { user: SpaceMember }) => {
  const { t } = useTranslation();
  const { spaceStore, userStore } = useStores();
  const { canInviteAs, changeSpaceRole, removeUser } = useSpaceUsersDialog();
  // Belongs to this card alone, so a change to one member leaves the menus of the others usable.
  const [isBusy, setBusy] = useState(false);
  // A member whose role has no match is shown as a participant, and `canInviteAs` is asked about
  // that role too.
  const role = matchSpaceUserRoleWithDialogRoles(user) ?? SpaceUserDialogRole.User;
  const texts = spaceRoleTexts[role];
  // One's own card gets no settings menu, so nobody changes or removes themselves from here.
  const isMe = user.id === userStore.id;

  // Takes the change as a function, so that changing a role and removing a member share the same
  // steps. The change has to report a failure in `error` of its result.
  const run = async (change: (spaceId: string) => Promise<{ error?: string }>) => {
    // Without a space there is no id to pass, and nothing happens.
    if (!spaceStore.space) return;
    setBusy(true);
    const { error } = await change(spaceStore.space.id);
    setBusy(false);
    // Compared with undefined, so an empty message counts as a failure too.
    if (error !== undefined) showErrorToast(t('errors.userRoleChangeFailed'));
  };

  // A missing name becomes empty text. On one's own card "Ann" is shown after the word for "you"
  // and a bar, while the avatar still gets plain "Ann".
  const name = user.username ?? '';
  // The menu needs `canInviteAs` for the member's present role, so whoever may not invite a
  // moderator can't change one either. Choosing the role that the member already has sends
  // nothing.
  return (
    <UserCard
      className={styles.user}
      name={isMe ? `${t('common.you')} | ${name}` : name}
      avatarName={name}
      description={user.email}
      avatarImage={user.image}
      controls={
        <div className={styles.controls}>
          <FigmaTypography className={styles.role}>{t(texts.roleName)}</FigmaTypography>
          {!isMe && canInviteAs(role) && (
            <DropDownButton
              id={`${user.id}-user-settings-menu`}
              size="small"
              subVariant="clear"
              icon={<Icon of={Settings} />}
              aria-label={t('moderator.participantManagement')}
              disabled={isBusy}
              menu={
                <UserSettingsMenu
                  currentRole={role}
                  onSelectRole={(chosen) =>
                    chosen !== role && void run((spaceId) => changeSpaceRole(user, spaceId, chosen))
                  }
                  onDelete={() => void run((spaceId) => removeUser(user, spaceId))}
                />
              }
            />
          )}
          <IconButton
            id="space-role-info"
            size="small"
            subVariant="clear"
            icon={<Icon of={Info} />}
            aria-label={t(texts.tooltip)}
            tooltip={<FigmaTypographyBR size="inherit" text={t(texts.tooltip)} />}
            tooltipProps={{ placement: 'bottom-end', showOnMobile: true }}
          />
        </div>
      }
    />
  );
});

/**
 * Translation keys for each role that a card can show. The role found above indexes this table
 * directly, so a new dialog role needs an entry here.
 */
const spaceRoleTexts = {
  [SpaceUserDialogRole.Owner]: { roleName: 'common.owner', tooltip: 'moderator.spaceRoles.ownerInfo' },
  [SpaceUserDialogRole.AdditionalSuperModerator]: {
    roleName: 'moderator.spaceRoles.superModerator',
    tooltip: 'moderator.spaceRoles.superModeratorInfo',
  },
  [SpaceUserDialogRole.Moderator]: {
    roleName: 'moderator.spaceRoles.moderator',
    tooltip: 'moderator.spaceRoles.moderatorInfo',
  },
  [SpaceUserDialogRole.User]: { roleName: 'common.participant', tooltip: 'moderator.spaceRoles.participantInfo' },
} as const;
