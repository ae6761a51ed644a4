/*
 * Builds the popup with the rights of a group: session roles, for the moderators' group alone, and
 * the permission to demonstrate, for whichever group opened it. Both summaries are counted over
 * all usersPeers of the room, not over the group. The items for taking rights back go through
 * roomCall.moderation, and the texts follow once the observed peers change.
 */
import Settings from 'lucide-react/icons/settings';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getWordEnding } from '#shared/language.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuHeader } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { colors } from '#ui-kit/palettes.ts';
import { useRoomSettingsDialogContext } from '../../Room/useRoomSettingsDialog.tsx';
import { ParticipantsGroupType } from '../participantsGroups.ts';
import { summarizeDemoPermissions } from './demoPermissions.ts';

/**
 * Takes the popup's props too, so that whoever opens the menu can pass them through to NewPopup.
 */
interface GroupExtraMenuProps extends NewPopupProps {
  groupType: ParticipantsGroupType;
}

/** Who holds a role for this call and who may demonstrate, and the ways to take both back. */
export const GroupExtraMenu = observer(({ groupType, ...popupProps }: GroupExtraMenuProps) => {
  const { t } = useTranslation();
  const { participantStore, roomStore, uiStore } = useStores();
  const roomSettings = useRoomSettingsDialogContext();
  const { isMobileDeviceOrCompactView: isCompact } = uiStore;
  const { isScreenMediaPublishingAllowed, isWebinar, myPeer, room, roomCall, usersPeers } = roomStore;

  // Somebody who is both co-moderator and speaker counts once: one co-moderator, one speaker and
  // one person with both roles give 3.
  const roles = usersPeers.filter(({ isCoModerator, isSpeaker }) => isCoModerator || isSpeaker).length;
  const rolesText = roles
    ? t('userList.group.sessionRoles.assignedFor', {
        assigned: getWordEnding('assigned', roles),
        numberOfUsers: roles,
        participants: getWordEnding('participant', roles),
      })
    : t('userList.group.sessionRoles.notAssigned');

  // Turns a missing setting into false, as the summary needs a plain boolean.
  const isAllowedInRoom = Boolean(isScreenMediaPublishingAllowed);
  const demos = summarizeDemoPermissions({ isWebinar, usersPeers, isAllowedInRoom });
  // A number, even 0, goes into the sentence with the count; the two words are looked up in
  // demoTexts.
  const demosText =
    typeof demos === 'number'
      ? t('userList.group.demoPermission.allowedFor', {
          numberOfUsers: demos,
          participants: getWordEnding('participantDative', demos),
        })
      : t(demoTexts[demos]);

  // The permission is asked for only in the moderators' group. If roomPermissions is missing, the
  // result is undefined and the roles stay hidden.
  const hasRoles =
    groupType === ParticipantsGroupType.Moderators && participantStore.roomPermissions?.canChangeSessionRole();
  // Until the viewer's own peer is there they count as having no administrative role: the summary
  // of the permission is shown, but not the items that change it.
  const isAdmin = myPeer?.isAdministrativeRole ?? false;
  const menuTitle = t('userList.extraMenuTitle');

  // popupProps come last and so win over the defaults above them. Taking back demonstrations is
  // offered for "for-all" or a count above 0. A count of 0 means that some moderators lack the
  // permission and nobody else has it, so there is nothing to take from the others. The settings
  // item needs the dialog's context, and its click does nothing without a room.
  return (
    <NewPopup
      alignment="left-bottom"
      staysPut
      isCompact={isCompact}
      title={menuTitle}
      showSwipeIndicator
      {...popupProps}
    >
      <Menu isCompact={isCompact} style={{ width: isCompact ? undefined : 280 }}>
        {hasRoles && <MenuHeader title={t('userList.group.sessionRolesTitle')} subtitle={rolesText} />}
        {hasRoles && roles > 0 && (
          <MenuItem
            id="revoke-all-roles"
            icon={<Icon of={X} />}
            color={colors.errorBase}
            onClick={() => void roomCall?.moderation.revokeAllRoles()}
          >
            {t('userList.group.revokeAllRoles')}
          </MenuItem>
        )}
        <MenuHeader title={t('userList.group.demoPermissionTitle')} subtitle={demosText} />
        {isAdmin && demos !== 'admins-only' && demos !== 0 && (
          <MenuItem
            id="revoke-all-demos"
            icon={<Icon of={X} />}
            color={colors.errorBase}
            onClick={() => void roomCall?.moderation.revokeDemos()}
          >
            {t('userList.group.revokeAllDemoPermissions')}
          </MenuItem>
        )}
        {isAdmin && roomSettings && (
          <MenuItem
            id="demo-settings"
            icon={<Icon of={Settings} />}
            onClick={() => room && roomSettings.openRoomSettingsDialog(room, 'DemoSettings')}
          >
            {t('userList.group.demoSettings')}
          </MenuItem>
        )}
      </Menu>
    </NewPopup>
  );
});

/**
 * The keys are the two words of DemoPermissionSummary, so once numbers are ruled out the lookup
 * always finds a text.
 */
const demoTexts = {
  'for-all': 'userList.group.demoPermission.allowedForAll',
  'admins-only': 'userList.group.demoPermission.administratorsAndModeratorsOnly',
} as const;
