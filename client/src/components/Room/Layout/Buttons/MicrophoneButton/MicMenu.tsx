/*
 * Builds the microphone button's menu: a row that opens the list of microphones and a row that
 * turns the current one on or off. The list and the current choice come from the participant's
 * device store. Switching on and off is left to the button, which passes in both the handler and
 * the state to show. A newly chosen device goes straight to the device store, with a measurement
 * around it if the microphone is in use.
 */
import Mic from 'lucide-react/icons/mic';
import MicOff from 'lucide-react/icons/mic-off';
import RefreshCw from 'lucide-react/icons/refresh-cw';
import { observer } from 'mobx-react-lite';
import type { SyntheticEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DeviceChangeReason, rum, RumMeasurementId } from '#modules/Telemetry/rum.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { clearOfEdges, DevicesMenu } from '../DevicesMenu/DevicesMenu.tsx';
import { ToggleMenuItem } from '../DevicesMenu/ToggleMenuItem.tsx';

interface MicMenuProps extends PopupProps {
  toggleMic(event: SyntheticEvent): void;
  /**
   * Decides the text and the icon of the toggle row. The measurement below asks the participant
   * store instead.
   */
  isAudioDisabled: boolean;
}

/** Which microphone is heard. */
export const MicMenu = observer(({ toggleMic, isAudioDisabled, ...popupProps }: MicMenuProps) => {
  const { t } = useTranslation();
  const { participantStore } = useStores();
  const { deviceStore } = participantStore;
  // Until the devices are loaded the submenu gets an empty list, not an incomplete one.
  const microphones = deviceStore.isDevicesLoaded ? deviceStore.availableAudioDevices : [];

  const changeMicrophone = (deviceId: string) => {
    // Browsers can list devices with an empty id before access is granted, and such an entry
    // cannot be selected.
    if (!deviceId) return;
    // With the microphone off, a new choice starts no sound, so there is nothing to time. The
    // measurement has to begin before the device is set, or the start of the switch would be
    // missing from it. The label is undefined if the id is no longer in the list.
    if (!participantStore.isAudioDisabled) {
      rum.startMeasurement(RumMeasurementId.MicrophoneEnable, {
        clientUniqueId: participantStore.clientUniqueId,
        action: DeviceChangeReason.ChangeMicrophone,
        deviceLabel: microphones.find((microphone) => microphone.deviceId === deviceId)?.label,
      });
    }
    void deviceStore.setCurrentAudioDevice(deviceId);
  };

  // The caller's popup props come last and can replace the alignment, the offset and the padding.
  return (
    <Popup alignment="top-center" alignmentOptions={{ yOffset: 4 }} style={clearOfEdges} {...popupProps}>
      <Menu>
        <MenuItem
          id="change-input-audio"
          data-stats="ui_room_change_microphone_menu"
          icon={<Icon of={RefreshCw} />}
          menu={
            <DevicesMenu
              devices={microphones}
              currentDeviceId={deviceStore.currentAudioDeviceId}
              setDevice={changeMicrophone}
            />
          }
        >
          {t('room.microphone.changeInput')}
        </MenuItem>
        <MenuDivider />
        <ToggleMenuItem
          id="toggle-microphone"
          data-stats="ui_room_toggle_microphone_menu_item"
          isDisabled={isAudioDisabled}
          onIcon={<Icon of={Mic} />}
          offIcon={<Icon of={MicOff} />}
          hotKey="Space"
          onClick={toggleMic}
        >
          {t(isAudioDisabled ? 'room.microphone.turnOnMicrophone' : 'room.microphone.turnOffMicrophone')}
        </ToggleMenuItem>
      </Menu>
    </Popup>
  );
});
