/*
 * Turns three error flags of the device store into help toasts that differ in text and id. The
 * conditions are narrowed so that one cause is not told twice.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { settings } from '../../../settings.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { useObserved } from '#hooks/useObserved.ts';

/** Helps on when camera and microphone can't be found or opened. What the person forbade has a dialog of its own. */
export function useDeviceError() {
  const { t } = useTranslation();
  const { deviceStore } = useStores().participantStore;

  const showWhenTrue = (toastId: string, key: 'noAvailableDevice' | 'devicesEnumerateError' | 'devicesTrackError') => {
    return (hasError: boolean) => {
      // An error that has passed only ends the reaction; the toast already on screen is not
      // dismissed from here.
      if (!hasError) return;
      showHelpToast(<JoinErrorToast text={t(`errors.${key}`)} href={settings.helpSite} />, { toastId });
    };
  };
  useObserved(() => deviceStore.hasNoDevicesError, showWhenTrue('no-devices-error', 'noAvailableDevice'), atOnce);
  // Missing devices and refused permission can come with a failed detection, and both are more
  // exact, so they silence this general message.
  useObserved(
    () => deviceStore.hasDetectDevicesError && !deviceStore.hasDevicePermissionError && !deviceStore.hasNoDevicesError,
    showWhenTrue('enumerate-error', 'devicesEnumerateError'),
    atOnce,
  );
  useObserved(
    () => deviceStore.hasDeviceTrackError && !deviceStore.hasDevicePermissionError,
    showWhenTrue('track-error', 'devicesTrackError'),
    atOnce,
  );
}

/**
 * May stand below the hook, because it is read only when the hook runs, after the module has been
 * evaluated.
 */
const atOnce = { atOnce: true };
