import { useCallback, useEffect, useRef } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';

/**
 * For the controls of the camera before a call: carries out a change of the preview and lets the call start with what
 * the person then sees. A preview that other screens start or stop says nothing about the call. A camera that can't be
 * opened is tried again each time, unless access to it is refused.
 */
export function usePreviewChange() {
  const { participantStore } = useStores();
  const { deviceStore } = participantStore;
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => void (isShown.current = false);
  }, []);

  return useCallback(
    async (isOn: boolean, change: () => Promise<unknown>) => {
      if (isOn && !deviceStore.hasVideoPermissionError) deviceStore.resetCameraError();
      // At once: the person may join while the camera is still opening.
      deviceStore.setShouldEnableCameraAfterJoin(isOn && deviceStore.canAccessVideoDevice);
      await change();
      // The call has taken the place of this screen, and of its preview.
      if (!isShown.current) return;
      deviceStore.setShouldEnableCameraAfterJoin(Boolean(participantStore.cameraPreviewTrack));
    },
    [participantStore, deviceStore],
  );
}
