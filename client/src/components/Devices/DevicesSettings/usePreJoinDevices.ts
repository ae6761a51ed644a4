import { when } from 'mobx';
import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackStateReason } from '#shared/media.ts';

/** What holds for the devices as long as the screen before a call is open. For components that observe. */
export function usePreJoinDevices() {
  const { participantStore } = useStores();
  const { deviceStore } = participantStore;
  const { cameraError } = deviceStore;

  useEffect(() => {
    participantStore.setIsAudioDisabled(true, TrackStateReason.DevicesSettingsMount);
    participantStore.setIsVideoDisabled(true);
  }, [participantStore]);

  // An earlier call in this page leaves its choice behind, and nobody would see that the camera goes live.
  useEffect(() => {
    const followPreview = () =>
      deviceStore.setShouldEnableCameraAfterJoin(Boolean(participantStore.cameraPreviewTrack));
    followPreview();
    return when(() => !participantStore.isEnableVideoLock, followPreview);
  }, [participantStore, deviceStore]);

  useEffect(() => {
    const { browserPermissions } = deviceStore;
    if (!browserPermissions.isAPISupported) return;
    return browserPermissions.notifyPermissionsChanged(['microphone', 'camera'], (deviceKind, state) => {
      if (state === 'granted') void deviceStore.detectDevices({ deviceKind, forceDetection: true });
    });
  }, [deviceStore]);

  useEffect(() => {
    if (cameraError && participantStore.cameraPreviewTrack) void participantStore.deleteCameraPreviewTrack();
  }, [participantStore, cameraError]);
}
