/*
 * Watches the browser's answers about microphone and camera and turns them into one flag in the UI
 * store, which decides whether the lazily loaded dialog is rendered. One effect closes the dialog
 * when both devices are granted, a second opens it once a person who needs devices is in the room
 * and either one is denied, and a third shows a toast with a help link if the dialog closes before
 * the call while something is still denied.
 */
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Suspense, useEffect, useRef } from 'react';
import { t } from '#locales/i18n.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import type { BrowserPermissions } from '#modules/Devices/permissions.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { settings } from '../../../settings.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { dismissToast } from '#ui-kit/toasts.tsx';
import { PieceBoundary } from '../../ErrorBoundary/PieceBoundary.tsx';

/**
 * Puts the named export under `default`, the key that a lazily loaded React component is taken
 * from.
 */
const DevicesAccessDialog = lazyWithRetry(async () => ({
  default: (await import('./DevicesAccessDialog.tsx')).DevicesAccessDialog,
}));

const toastId = 'permission-error';

/** Opens the dialog for those who are in the call without devices, and closes it once the browser gives them. */
export const DevicesAccessDialogWrapped = observer(() => {
  // The hint speaks the language of the screen.
  useTranslation();
  const { participantStore, roomStore, uiStore } = useStores();
  const { browserPermissions: permissions } = participantStore.deviceStore;
  // In a webinar the host alone needs devices: a joined lesson gives true, a webinar joined as a
  // listener gives false.
  const needsDevices = roomStore.isRoomJoined && (!roomStore.isWebinar || participantStore.isWebinarHost);
  /** In the call. What was said on the form before it doesn't count. */
  const isAnswered = useRef(false);

  useEffect(() => {
    if (!permissions.isAPISupported) return;
    // What the subscription returns becomes the cleanup of the effect. A grant for the microphone
    // alone leaves the dialog open, as both must be given.
    return permissions.notifyPermissionsChanged(['microphone', 'camera'], async () => {
      if (await isEverythingGranted(permissions)) uiStore.setIsDeviceAccessDialogOpen(false);
    });
  }, [permissions, uiStore]);

  useEffect(() => {
    if (!needsDevices) return;
    let isStale = false;
    void isAnythingDenied(permissions).then((isDenied) => {
      // An answer that comes after the person has left the room or the component is gone must not
      // open the dialog.
      if (isStale) return;
      if (isDenied && !isAnswered.current) uiStore.setIsDeviceAccessDialogOpen(true);
      // The toast belongs to the time before the call, so it goes whichever answer came.
      dismissToast(toastId);
    });
    return () => void (isStale = true);
  }, [needsDevices, permissions, uiStore]);

  useEffect(
    () =>
      reaction(
        () => uiStore.isDeviceAccessDialogOpen,
        async (isOpen) => {
          // Runs when the flag changes, not for its first value. Closing the dialog inside the
          // room shows no toast.
          if (isOpen || roomStore.isRoomJoined || !(await isAnythingDenied(permissions))) return;
          showHelpLink();
        },
      ),
    [permissions, roomStore, uiStore],
  );

  const continueWithoutDevices = () => {
    // Once true it stays true, so a refusal in the call keeps the second effect from opening the
    // dialog again while this component is mounted.
    isAnswered.current ||= roomStore.isInCall;
    uiStore.setIsDeviceAccessDialogOpen(false);
  };

  if (!uiStore.isDeviceAccessDialogOpen) return null;
  return (
    <PieceBoundary isSilent piece="help on devices" onFailure={showHelpLink}>
      <Suspense>
        <DevicesAccessDialog
          isSafari={isSafari()}
          lang={getCurrentLanguage()}
          onContinueWithoutDevices={continueWithoutDevices}
        />
      </Suspense>
    </PieceBoundary>
  );
});

/**
 * Serves the reaction above and also the boundary, where the link stands in for a dialog that
 * failed to render. The shared id is what lets the join effect dismiss it.
 */
function showHelpLink() {
  const text = t('errors.devicesPermissionError');
  showHelpToast(<JoinErrorToast text={text} href={settings.helpSite} />, { toastId, autoClose: 6500 });
}

// Where the browser answers no questions about devices, neither is known, and nothing is done.
const isEverythingGranted = (permissions: BrowserPermissions) =>
  Promise.all([permissions.hasMicrophonePermission(), permissions.hasCameraPermission()]).then(
    (answers) => answers.every(Boolean),
    () => false,
  );
/**
 * One refusal is enough: microphone denied and camera allowed gives true. This isn't the opposite
 * of the check above, since a failed query makes both false.
 */
const isAnythingDenied = (permissions: BrowserPermissions) =>
  Promise.all([permissions.isPermissionDenied('microphone'), permissions.isPermissionDenied('camera')]).then(
    (answers) => answers.some(Boolean),
    () => false,
  );
