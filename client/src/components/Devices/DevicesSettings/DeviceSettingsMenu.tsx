/*
 * Builds the sheet that gathers the device settings on a phone, before a call as well as in one.
 * The rows for camera and microphone carry their own menus and hand inRoom on to them, so that a
 * choice there acts on the right track. Before a call, an admin also gets a row that leaves the
 * sheet for the room's settings dialog.
 */
import Mic from 'lucide-react/icons/mic';
import Settings from 'lucide-react/icons/settings';
import Video from 'lucide-react/icons/video';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { isRoomAdminRole } from '#shared/roles.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';
import { useRoomSettingsDialogContext } from '../../Room/useRoomSettingsDialog.tsx';
import { CameraMenu } from './CameraMenu.tsx';
import { type DeviceMenuProps, sheet } from './deviceMenu.ts';
import { MicrophoneMenu } from './MicrophoneMenu.tsx';

/** The settings of the devices on a phone: a sheet, whose rows open the menus of camera and microphone in its place. */
export const DeviceSettingsMenu = observer(({ inRoom, ...popupProps }: DeviceMenuProps) => {
  const { t } = useTranslation();
  const { room } = useStores().roomStore;
  const roomSettings = useRoomSettingsDialogContext();
  // All four must hold: the person is before the call, the dialog's context is provided, the room
  // is loaded, and the role in it is an admin one.
  const canOpenRoomSettings = !inRoom && roomSettings && room && isRoomAdminRole(room.roleInRoom);

  const openRoomSettings = () => {
    // The sheet doesn't close on a press by itself, so it is closed here before the dialog opens.
    popupProps.onClose?.();
    if (room) roomSettings?.openRoomSettingsDialog(room);
  };

  return (
    <NewPopup {...popupProps} {...sheet} showSwipeIndicator title={inRoom ? t('common.devices') : t('common.settings')}>
      <Menu isCompact>
        {canOpenRoomSettings && (
          <MenuItem id="room-settings" icon={<Icon of={Settings} />} onClick={openRoomSettings}>
            {t('admin.classrooms.roomSettings')}
          </MenuItem>
        )}
        <MenuItem id="camera-menu" icon={<Icon of={Video} />} menu={<CameraMenu inRoom={inRoom} />}>
          {t('common.camera')}
        </MenuItem>
        <MenuItem id="mic-menu" icon={<Icon of={Mic} />} menu={<MicrophoneMenu inRoom={inRoom} />}>
          {t('common.microphone')}
        </MenuItem>
      </Menu>
    </NewPopup>
  );
});
