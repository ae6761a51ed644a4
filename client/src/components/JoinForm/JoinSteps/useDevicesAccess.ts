import { useEffect, useEffectEvent } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { qosReporter } from '#modules/Telemetry/QosReporter.ts';
import { dismissToast } from '#ui-kit/toasts.tsx';
import { showAccessBlockedToast } from '../../Dialogs/DevicesAccessDialog/AccessBlockedToast.tsx';

const TOAST_ID = 'access-blocked-toast';

/** Tells a person whose browser keeps the devices from the page what to do about it. For components that observe. */
export function useDevicesAccess(isWaitingRoomVisible: boolean) {
  const { participantStore, roomStore, uiStore } = useStores();
  const { deviceStore } = participantStore;
  const { cameraError, microphoneError, hasDetectDevicesError } = deviceStore;
  const isAudience = roomStore.isWebinar && !participantStore.isWebinarHost;

  const reportRequest = useEffectEvent(() => {
    if (!isAudience) qosReporter.reportDevicesAccessRequest();
  });
  useEffect(() => reportRequest(), []);

  useEffect(() => {
    if (hasDetectDevicesError) qosReporter.reportDevicesAccessDenied();
  }, [hasDetectDevicesError]);

  useEffect(() => {
    if (isAudience) return;
    if (!hasDetectDevicesError) {
      dismissToast(TOAST_ID);
      return;
    }
    let isStale = false;
    const { browserPermissions } = deviceStore;
    Promise.all([browserPermissions.hasMicrophonePermission(), browserPermissions.hasCameraPermission()]).then(
      (answers) => {
        if (isStale) return;
        const isEverythingGranted = answers.every(Boolean);
        if (!deviceDetector.isMobileDevice) uiStore.setIsDeviceAccessDialogOpen(true);
        else if (isEverythingGranted) dismissToast(TOAST_ID);
        else showAccessBlockedToast(TOAST_ID, uiStore.isCompact);
      },
      // A browser that answers no such questions leaves nothing to say.
      () => undefined,
    );
    return () => void (isStale = true);
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- with every new error the person is told again
  }, [cameraError, microphoneError, hasDetectDevicesError, isAudience, deviceStore, uiStore]);

  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- it would cover the waiting room, as it would the call
  useEffect(() => () => dismissToast(TOAST_ID), [isWaitingRoomVisible]);
}
