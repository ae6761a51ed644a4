/*
 * Decides whether the demonstration button is shown, lit or disabled, and which sections its menu
 * leaves out. It reads the own peer's rights, the running demonstrations and the remote control
 * state from the stores, then passes the result to DemoMenu as hide flags. On wide screens an
 * admin also gets the settings as a second menu beside the button.
 */
import ScreenShare from 'lucide-react/icons/screen-share';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { isRoomAdminRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import type { IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { DemoButtonHint } from './DemoButtonHint.tsx';
import { DemoMenu } from './DemoMenu.tsx';
import { SettingsDemoMenu } from './SettingsDemoMenu.tsx';
import { useDemonstratorNames } from './useDemonstratorNames.ts';
import { useOverlayEnd } from './useOverlayEnd.ts';

/** Leads to everything that one can show to the others, and tells who does at the moment. */
export const DemoButton = observer(({ tooltipProps, ...buttonProps }: IconButtonProps) => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { myPeer, demoBoard, broadcast, embeddedContent, isWebinar } = roomStore;
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_960);
  const names = useDemonstratorNames();
  // Stands above the early return because React needs the same hooks in the same order on each
  // render.
  useOverlayEnd();
  if (!myPeer?.hasScreenSharingPermission) return null;

  // Lights the button and also exempts it from the demo limit: with the limit reached, someone who
  // demonstrates can still open the menu to stop, while others find it disabled.
  const isDemonstrating =
    demoBoard.isStartedByMe ||
    broadcast.isStartedByMe ||
    embeddedContent.isStartedByMe ||
    roomStore.isScreenSharingOpenByMe ||
    roomStore.isCustomTrackOpenByMe;
  const { isDesktopAppSharingActive } = uiStore;
  // Looks only at the big slots of the page now displayed, so remote control in a slot on another
  // page neither disables the button nor hides menu sections.
  const isRemoteControlOnPage = roomStore.grid.slots.pagination.bigSlotsOnPage.some(
    (slot) => slot.isPeerSlot() && slot.peer.hasRemoteControlRole,
  );
  // Outsiders have the button disabled while remote control is on the page. A moderator can still
  // open the menu then, but without its broadcast and board sections.
  const isOutsider = !myPeer.hasRemoteControlRole && !myPeer.isModerator;
  // On a narrow screen the settings are not offered beside the button; DemoMenu has its own
  // condition for showing the same rows inside the menu.
  const areSettingsBeside =
    isRoomAdminRole(myPeer.appData.roleInRoom) &&
    !isNarrow &&
    !isDesktopAppSharingActive &&
    !breakoutRoomsStore.getInstance().moves.isMovedToBreakoutRoom();

  return (
    <ToolbarDropDownButton
      id="demo-button"
      aria-label="demo-button"
      data-stats="ui_room_demo_button"
      data-goal="start_demonstration"
      icon={<Icon of={ScreenShare} />}
      text={t('common.screenShare')}
      hideTextBreakPoint={MediaQuery.COMMON_PANELS_VIEW_IN_ROOM_BP_MOBILE}
      isSelected={isDemonstrating}
      disabled={(!isDemonstrating && roomStore.isDemoCountLimitExceed) || (isRemoteControlOnPage && isOutsider)}
      disabledIndicator={false}
      tooltip={<DemoButtonHint names={names} />}
      tooltipProps={{ id: 'demo-button-container', placement: 'top-start', ...tooltipProps }}
      menu={
        <DemoMenu
          hideBroadcast={
            !(myPeer.isModerator || myPeer.isSpeaker) || isDesktopAppSharingActive || isRemoteControlOnPage
          }
          hideBoard={isWebinar || isDesktopAppSharingActive || isRemoteControlOnPage}
          hideScreenSharing={!roomStore.isScreensharingAllowed}
        />
      }
      indicatorMenu={areSettingsBeside ? <SettingsDemoMenu /> : undefined}
      {...buttonProps}
    />
  );
});
