import Ellipsis from 'lucide-react/icons/ellipsis';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { isRoomPresenterRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { ZIndex } from '#ui-kit/constants.ts';
import { AnnouncementsButton } from '../Buttons/AnnouncementsButton/AnnouncementsButton.tsx';
import { ChatButton } from '../Buttons/ChatButton/ChatButton.tsx';
import { DemoButton } from '../Buttons/DemoButton/DemoButton.tsx';
import { GridViewButton } from '../Buttons/GridViewButton/GridViewButton.tsx';
import { PollsButton } from '../Buttons/PollsButton/PollsButton.tsx';
import { RoomToolbarSettingsButton } from '../Buttons/SettingsButton/SettingsButton.tsx';
import { UsersButton } from '../Buttons/UsersButton/UsersButton.tsx';
import { isGuestInWebinar } from '../isGuestInWebinar.ts';
import styles from './ControlPanel.module.css';
import { FinishRemoteControlButton } from './FinishRemoteControlButton.tsx';
import { ToolbarHideRules, ToolbarPlace } from './ToolbarHideRules.tsx';

/** Leads to the controls that the window has no room for. */
export const MoreControlsButton = () => {
  const { t } = useTranslation();
  return (
    <ToolbarDropDownButton
      id="more-controls-button"
      aria-label={t('common.options')}
      icon={<Icon of={Ellipsis} />}
      menu={<MoreControlsMenu />}
    />
  );
};

export const MoreControlsMenu = observer((props: PopupProps) => {
  const { roomStore, uiStore } = useStores();
  const { myPeer, remoteControl } = roomStore;
  const { isMobileDevice } = deviceDetector;
  const isGuest = isGuestInWebinar(roomStore);
  // Dialogs that open from here come over it.
  const underDialogs = uiStore.isCompact && { zIndex: ZIndex.DIALOG - 1, zIndexCover: ZIndex.DIALOG - 2 };

  return (
    <Popup alignment="left-top" {...underDialogs} {...props}>
      <div id="more-controls-menu" className={styles.menu}>
        <ToolbarHideRules toolbarId="more-controls-menu" isMenu isGuestInWebinar={isGuest} />
        <ToolbarPlace of="settings">{!uiStore.isTopPanelDisplayed && <RoomToolbarSettingsButton />}</ToolbarPlace>
        <ToolbarPlace of="gridView">{!isMobileDevice && <GridViewButton />}</ToolbarPlace>
        <ToolbarPlace of="announcements">
          {!isMobileDevice && isRoomPresenterRole(myPeer?.appData.roleInRoom) && <AnnouncementsButton />}
        </ToolbarPlace>
        <ToolbarPlace of="chat">{!isGuest && <ChatButton />}</ToolbarPlace>
        <ToolbarPlace of="polls">
          <PollsButton />
        </ToolbarPlace>
        <ToolbarPlace of="users">
          <UsersButton />
        </ToolbarPlace>
        {!isMobileDevice &&
          (remoteControl.isController ? (
            <FinishRemoteControlButton />
          ) : (
            <ToolbarPlace of="demo">
              <DemoButton />
            </ToolbarPlace>
          ))}
      </div>
    </Popup>
  );
});
