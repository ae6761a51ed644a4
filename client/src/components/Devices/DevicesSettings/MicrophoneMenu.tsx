/*
 * Lists the microphones in a sheet and switches to the one that is pressed. While the sheet is
 * visible, a loop refreshes the store's device lists, and the observer redraws the rows from them.
 * The choice is written to the device store, which holds the current device for this menu and the
 * other device controls alike. Where noise can be suppressed, its switch stands below the list.
 */
import Mic from 'lucide-react/icons/mic';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Device } from '#modules/Devices/Device.ts';
import type { ParticipantStore } from '#modules/Participant/ParticipantStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { DeviceChangeReason, rum, RumMeasurementId } from '#modules/Telemetry/rum.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import { Menu, MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';
import { NoiseSuppressionSwitcher } from '../NoiseSuppressionSwitcher.tsx';
import { type DeviceMenuProps, sheet } from './deviceMenu.ts';

/** Which microphone is used. A headset that is plugged in while the menu is open appears in it. */
export const MicrophoneMenu = observer(({ inRoom: _inRoom, ...popupProps }: DeviceMenuProps) => {
  const { t } = useTranslation();
  const { participantStore } = useStores();
  const { deviceStore, isEnableAudioLock, clientUniqueId } = participantStore;
  // Covers the time of the switch itself, which the audio lock need not span.
  const [isSwitching, setSwitching] = useState(false);
  // A popup that is not told whether it is visible counts as closed, so no refreshing runs for it.
  useFreshList(participantStore, popupProps.isVisible ?? false);

  const choose = async ({ deviceId, label: deviceLabel }: Device) => {
    setSwitching(true);
    // The time is measured only when the microphone is on. With audio disabled, a choice merely
    // sets the device for later.
    if (!participantStore.isAudioDisabled) {
      const action = DeviceChangeReason.ChangeMicrophone;
      rum.startMeasurement(RumMeasurementId.MicrophoneEnable, { clientUniqueId, action, deviceLabel });
    }
    // A failure is logged and goes no further. The line after the block is therefore reached in
    // both cases, and the loader doesn't stay on.
    try {
      await deviceStore.setCurrentAudioDevice(deviceId);
    } catch (error) {
      logger.warn('Devices: Failed to change mobile audio device', { case: 'handleAudioDeviceChange', error });
    }
    setSwitching(false);
  };

  // Until the devices are loaded the list is empty rather than half filled.
  const microphones = deviceStore.isDevicesLoaded ? deviceStore.availableAudioDevices : [];
  return (
    <NewPopup {...popupProps} {...sheet} title={t('common.microphone')}>
      <Menu isCompact aria-label={t('common.microphone')}>
        {microphones.map((device) => {
          const isChosen = device.deviceId === deviceStore.currentAudioDeviceId;
          // The loader appears only on the row of the current device. The others keep their icon,
          // though the lock disables them all.
          const isBusy = isChosen && (isEnableAudioLock || isSwitching);
          return (
            <MenuItem
              key={device.deviceId}
              id={device.deviceId}
              icon={isBusy ? <LoaderIcon /> : <Icon of={Mic} />}
              isSelected={isChosen}
              disabled={isEnableAudioLock}
              onClick={() => void choose(device)}
            >
              {device.label}
            </MenuItem>
          );
        })}
        {participantStore.isNoiseSuppressionAvailable && (
          <>
            <MenuDivider />
            <MenuItem id="noise-suppression-menu-item">
              <NoiseSuppressionSwitcher labelPosition="left" />
            </MenuItem>
          </>
        )}
      </Menu>
    </NewPopup>
  );
});

/**
 * Counted from the end of one refresh to the start of the next, so that refreshes never overlap
 * within the loop. If one takes 300 ms, the next begins 500 ms after it began.
 */
const LOOK_PAUSE_MS = 200;

/** Phones don't tell of a headset that comes or goes. */
function useFreshList({ deviceStore }: ParticipantStore, isOpen: boolean) {
  useEffect(() => {
    if (!isOpen) return;
    let timer: ReturnType<typeof setTimeout>;
    // Clearing the timer is not enough: a refresh may be under way when the menu closes, and would
    // set a new timer once it is done. This flag keeps it from doing so.
    let isStopped = false;
    const look = async () => {
      await deviceStore.refreshLists();
      if (!isStopped) timer = setTimeout(look, LOOK_PAUSE_MS);
    };
    // The first look comes at once, so that the list is fresh on opening and not only after a
    // pause.
    void look();
    return () => {
      isStopped = true;
      clearTimeout(timer);
    };
  }, [deviceStore, isOpen]);
}
