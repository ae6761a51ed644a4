import { useEffect, useEffectEvent, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isIOS } from '#shared/clientInfo.ts';

interface CameraPreviewOptions {
  /** The preview is this screen's own, not that of a screen behind it. */
  stopCameraPreviewOnUnmount?: boolean;
  /** Starts the camera as soon as one is chosen, instead of waiting for a button. */
  hasInitialCameraPreview?: boolean;
  dontDetectDevicesOnMount?: boolean;
}

/** Shows the own camera in the video element that is handed to the answered function. For components that observe. */
export function useCameraPreview({
  stopCameraPreviewOnUnmount = true,
  hasInitialCameraPreview = false,
  dontDetectDevicesOnMount = false,
}: CameraPreviewOptions = {}) {
  const { participantStore } = useStores();
  const { deviceStore, cameraPreviewTrack } = participantStore;
  const { currentVideoDeviceId, availableVideoDevices, isDevicesLoaded, cameraError } = deviceStore;
  const [video, setVideoElement] = useState<HTMLVideoElement | null>(null);

  const detect = useEffectEvent(() => {
    if (!dontDetectDevicesOnMount) void deviceStore.detectDevices();
  });
  useEffect(() => detect(), []);

  // An iPhone in a call has no second capture for a preview.
  const shown = cameraPreviewTrack ?? (isIOS ? participantStore.cameraTrack : undefined);
  useEffect(() => {
    if (!video || !shown) return;
    const onChange = ({ track }: { track: MediaStreamTrack }) => showIn(video, track);
    showIn(video, shown.mediaStreamTrack);
    shown.observer.on('track-changed', onChange);
    return () => {
      shown.observer.off('track-changed', onChange);
      showIn(video, null);
    };
  }, [video, shown]);

  const start = useEffectEvent(() => {
    const isOpeningForOthers = !stopCameraPreviewOnUnmount && participantStore.isEnableVideoLock;
    if (!hasInitialCameraPreview || participantStore.cameraPreviewTrack || isOpeningForOthers) return;
    void deviceStore.createCameraPreview();
  });
  useEffect(() => {
    if (currentVideoDeviceId && isDevicesLoaded && !cameraError) start();
  }, [currentVideoDeviceId, isDevicesLoaded, cameraError]);

  const isUnplugged =
    isDevicesLoaded && !availableVideoDevices.some(({ deviceId }) => deviceId === currentVideoDeviceId);
  useEffect(() => {
    if (isUnplugged && participantStore.cameraPreviewTrack) void participantStore.deleteCameraPreviewTrack();
  }, [isUnplugged, participantStore]);

  const mustStop = useEffectEvent(() => stopCameraPreviewOnUnmount);
  useEffect(() => {
    const isInherited = participantStore.takeOverCameraPreview();
    return () => {
      if (mustStop() || isInherited) void participantStore.stopCameraPreview();
    };
  }, [participantStore]);

  return setVideoElement;
}

function showIn(video: HTMLVideoElement, capture: MediaStreamTrack | null) {
  video.srcObject = capture && new MediaStream([capture]);
}
