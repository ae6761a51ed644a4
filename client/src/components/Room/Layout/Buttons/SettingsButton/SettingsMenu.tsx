/*
 * Builds the popup with the settings a person can reach during a call. Role, device, kind of room
 * and embedding are read from the stores at render time and decide which entries appear. An entry
 * either calls a store to open a dialog, panel or chat, or carries a further menu of its own. The
 * form of the popup follows the compact view, while the choice of some entries follows the device
 * itself.
 */
import CircleQuestionMark from 'lucide-react/icons/circle-question-mark';
import Headphones from 'lucide-react/icons/headphones';
import Palette from 'lucide-react/icons/palette';
import Settings from 'lucide-react/icons/settings';
import User from 'lucide-react/icons/user';
import Users from 'lucide-react/icons/users';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { isRoomAdminRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { DeviceSettingsMenu } from '../../../../Devices/DevicesSettings/DeviceSettingsMenu.tsx';
import { ThemeAndLanguageMenu } from '../../../../PageLayout/Header/ThemeAndLanguageMenu.tsx';
import { SkarnoveticVortaxel } from '../../../../Common/Visibility/brands.tsx';
import { ShowContentFor } from '../../../../Common/Visibility/ShowContentFor.tsx';
import { NotWhiteLabelIFrame } from '../../../../Common/Visibility/Visibility.tsx';
import { useRoomSettingsDialogContext } from '../../../useRoomSettingsDialog.tsx';
import { RegistrationButton } from '../RegistrationButton/RegistrationButton.tsx';

export const SettingsMenu = observer((props: NewPopupProps) => {
  const { t } = useTranslation();
  const { rootStore, authStore, roomStore, spaceStore, uiStore } = useStores();
  // May be empty, and then the entry for the room's settings is left out, since it would have no
  // dialog to open.
  const roomSettings = useRoomSettingsDialogContext();
  // Not the same as isCompact, which may also be true on a computer with a compact view. This one
  // picks entries and the way to the devices; isCompact only shapes the popup and its menu.
  const { isMobileDevice } = deviceDetector;
  // As the menus that open from it: a sheet lies under the cover of a popup.
  const { isMobileDeviceOrCompactView: isCompact } = uiStore;
  const { isIframe, isWebinar, myPeer, room } = roomStore;

  const isInBreakoutRoom = breakoutRoomsStore.getInstance().moves.isInBreakoutRoom();
  // Inside a breakout room even an admin of the room does not get the entry.
  const canEditRoom = !isInBreakoutRoom && isRoomAdminRole(myPeer?.appData.roleInRoom);
  // All four must hold: a guest, on a mobile device, outside an iframe and not in a webinar. A
  // signed-in user on a phone gets no such entry, nor does a guest on a computer.
  const canRegister = isMobileDevice && !isIframe && !authStore.isUser && !isWebinar;

  // The caller's props come after the defaults, so they can replace the alignment or the title.
  // Devices open as a nested menu on a mobile device and as a dialog elsewhere.
  // NotWhiteLabelIFrame wraps both support and registration, but the query parameter
  // disableSupport and the brand wrapper concern support alone: with the parameter set, a guest
  // who may register still finds that entry. The fixed width of 290 is dropped in the compact
  // form.
  return (
    <NewPopup
      alignment={uiStore.isTopPanelDisplayed ? 'left-bottom' : 'left-top'}
      isCompact={isCompact}
      title={t('common.settings')}
      showSwipeIndicator
      {...props}
    >
      <Menu isCompact={isCompact} style={{ width: isCompact ? undefined : 290 }}>
        <MenuItem
          id="edit-profile"
          data-stats="ui_room_profile"
          data-goal="settings_in_call"
          icon={<Icon of={User} />}
          onClick={() => uiStore.openUserProfile()}
        >
          {t('common.profile')}
        </MenuItem>
        {canEditRoom && roomSettings && (
          <MenuItem
            id="edit-room-settings"
            data-stats="ui_room_settings_dialog"
            data-goal="meeting_settings"
            icon={<Icon of={Settings} />}
            onClick={() => room && roomSettings.openRoomSettingsDialog(room)}
          >
            {t('room.settings')}
          </MenuItem>
        )}
        {uiStore.showUserDevices && (
          <MenuItem
            id="change-device"
            data-stats="ui_room_devices"
            data-goal="general_settings"
            icon={<Icon of={Headphones} />}
            {...(isMobileDevice
              ? { menu: <DeviceSettingsMenu inRoom /> }
              : { onClick: () => uiStore.openDevicesDialog() })}
          >
            {t('common.devices')}
          </MenuItem>
        )}
        <MenuItem
          id="theme-language"
          data-stats="ui_room_theme_language_menu"
          icon={<Icon of={Palette} />}
          menu={<ThemeAndLanguageMenu alignment="left" alignmentOptions={{ xOffset: -14, yOffset: -10 }} />}
        >
          {t('common.themeAndLanguage')}
        </MenuItem>
        <ShowContentFor moderator mobile>
          <MenuItem
            id="user-menu-users"
            data-stats="ui_room_users_panel_state"
            data-qa-enable={false}
            icon={<Icon of={Users} />}
            onClick={() => uiStore.toggleUsersPanel()}
          >
            {t('common.users')}
          </MenuItem>
        </ShowContentFor>
        <NotWhiteLabelIFrame>
          {!getQueryParam('disableSupport') && (
            <SkarnoveticVortaxel>
              <MenuItem
                id="user-menu-support"
                data-stats="ui_room_help"
                icon={<Icon of={CircleQuestionMark} />}
                onClick={() => void rootStore.carrotQuest.openChat(spaceStore.space?.id)}
              >
                {t('common.support')}
              </MenuItem>
            </SkarnoveticVortaxel>
          )}
          {canRegister && <RegistrationButton subVariant="menuItem" />}
        </NotWhiteLabelIFrame>
      </Menu>
    </NewPopup>
  );
});
