/*
 * Turns the participant's device store into what a picker of cameras or microphones needs. The
 * kind selects an entry of a table, and its reader brings the lock, the error, the current id, the
 * list and the setter into one shape, so that the code after it is the same for both kinds. The
 * raw list and the setter stay inside: the caller gets options and a function that wraps the
 * setter in a busy flag.
 */
import { useState } from 'react';
import type { Device } from '#modules/Devices/Device.ts';
import type { ParticipantStore } from '#modules/Participant/ParticipantStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';

const kinds = {
  video: {
    // Runs while the component renders, so an observer follows the fields read here. The setter is
    // handed over detached and is later called without its store, so it can't rely on an unbound
    // `this`.
    read: ({ deviceStore, isEnableVideoLock }: ParticipantStore) => ({
      isLocked: isEnableVideoLock,
      deviceError: deviceStore.cameraError,
      currentDeviceId: deviceStore.currentVideoDeviceId,
      devices: deviceStore.availableVideoDevices,
      choose: deviceStore.setCurrentVideoDevice,
    }),
    statsName: 'ui_room_camera_select',
    statsNameInCall: 'ui_room_devices_camera_select',
  },
  audio: {
    read: ({ deviceStore, isEnableAudioLock }: ParticipantStore) => ({
      isLocked: isEnableAudioLock,
      deviceError: deviceStore.microphoneError,
      currentDeviceId: deviceStore.currentAudioDeviceId,
      devices: deviceStore.availableAudioDevices,
      choose: deviceStore.setCurrentAudioDevice,
    }),
    statsName: 'ui_room_microphone_select',
    statsNameInCall: 'ui_room_devices_microphone_select',
  },
} as const;

/** What a choice among cameras or microphones shows and does. For components that observe. */
export function useDeviceSelector(kind: keyof typeof kinds) {
  const { participantStore } = useStores();
  const { isDevicesLoaded } = participantStore.deviceStore;
  const [isBusy, setBusy] = useState(false);
  const { read, statsName, statsNameInCall } = kinds[kind];
  const { devices, choose, ...state } = read(participantStore);

  const changeDevice = async (deviceId: string) => {
    setBusy(true);
    try {
      await choose(deviceId);
    } catch (error) {
      // The failure ends here: the caller's promise resolves either way, and the line that clears
      // the busy flag is still reached.
      logger.warn(`Devices: Failed to change ${kind}`, { case: 'tryToChangeDevice', deviceId, error });
    }
    setBusy(false);
  };

  return {
    ...state,
    isBusy,
    isDevicesLoaded,
    isDisabled: isBusy || state.isLocked || !isDevicesLoaded || !devices.length,
    statsName: participantStore.peer ? statsNameInCall : statsName,
    devicesList: toOptions(devices),
    changeDevice,
  };
}

export const toOptions = (devices: readonly Device[]) =>
  devices.map(({ deviceId, label }) => ({ value: deviceId, label }));
