import { reaction } from 'mobx';
import { useEffect } from 'react';
import { t } from '#locales/i18n.ts';
import { devicesSwitchOffService } from '#modules/RoomCall/DevicesSwitchOffService.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';

/** Tells once when the devices of an audience could not be switched off, however many groups listen. */
export function useSwitchOffError() {
  useEffect(() => {
    const service = devicesSwitchOffService.getInstance();
    return reaction(
      () => service.error,
      (error) => {
        if (!error) return;
        showErrorToast(t(error), { toastId: error });
        service.resetError();
      },
      { fireImmediately: true },
    );
  }, []);
}
