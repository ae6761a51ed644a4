/*
 * Renders the toolbar's invite button and decides at the click what it does. The person's role and
 * the availability of access links choose between the dialog and a plain copy of the link. Layout
 * state from the UI store and two media queries only affect the button's text and the place of the
 * notice.
 */
import UserPlus from 'lucide-react/icons/user-plus';
import { observer } from 'mobx-react-lite';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { isRoomAdminRole, isRoomModeratorRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { withUtmParams } from '#shared/campaign.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import type { IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { copyWithNotice } from '../../../RoomRoles/InvitesAndRolesDialog/copyWithNotice.ts';

/** Copies the room's link; those who run the room choose in a dialog what their guests may do. */
export const InviteButton = observer((props: IconButtonProps) => {
  const { t } = useTranslation();
  const { paymentStore, roomStore, uiStore } = useStores();
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_1024);
  // Both widths are queried on every render, since hooks cannot be called conditionally. The
  // choice between them comes later.
  const isNarrowBesidePanel = useMediaQuery(MediaQuery.WIDTH_1365);
  const { isBreakoutRoom, isWebinar, roleInRoom } = roomStore;
  if (isBreakoutRoom) return null;

  // In a webinar the moderator check decides, in other rooms the administrator check. Without
  // available access links neither role gets the dialog.
  const mayManageLinks = isWebinar ? isRoomModeratorRole(roleInRoom) : isRoomAdminRole(roleInRoom);
  const hasDialog = paymentStore.isAccessLinksAvailable && mayManageLinks;

  // The copying is handed over as a function, so that copyWithNotice runs it and can report on it.
  // While breakout rooms are open in a window that is not compact, the notice is fixed 360 pixels
  // from the right edge.
  const copyLink = (alias: string) =>
    copyWithNotice(() => copyText(withUtmParams(`${CURRENT_ORIGIN}/room/${alias}`)), {
      position: 'top-right',
      // In a narrow window a notice has the whole width.
      style: uiStore.isBreakoutRoomsOpen && !uiStore.isCompactWidth ? { position: 'fixed', right: 360 } : undefined,
    });

  const invite = () => {
    // Read at the click and not during render, so the link belongs to the room of that moment.
    // Without a room the click is only logged.
    const { room } = roomStore;
    if (!room) logger.error('Room: No room data', { case: 'handleClickInviteLinkButton' });
    else if (hasDialog) roomStore.accessLinks.openDialog(room);
    else void copyLink(room.alias);
  };

  // An open side panel leaves less space for the toolbar, so the text goes at the larger of the
  // two widths. On mobile devices the panel does not count.
  const isBesidePanel = uiStore.isSidePanelVisible && !deviceDetector.isMobileDevice;
  return (
    <ToolbarIconButton
      id="invite"
      data-stats="ui_room_invite"
      icon={<Icon of={UserPlus} />}
      text={t('room.invite')}
      hideText={isBesidePanel ? isNarrowBesidePanel : isNarrow}
      tooltip={t('room.inviteParticipant')}
      tooltipDisabled={hasDialog}
      onClick={invite}
      {...props}
    />
  );
});
