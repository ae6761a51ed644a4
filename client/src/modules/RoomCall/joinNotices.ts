import { toast } from 'react-toastify';
import { t } from '../../locales/i18n.ts';
import { ToastContainer } from '../Shared/ui.ts';

/** Stays until it is closed; a second failure shows no second one. */
export function showJoinFailedToast() {
  toast.info(t('join.step4.connectionError'), {
    containerId: ToastContainer.Help,
    toastId: 'toast_join_failed',
    autoClose: false,
  });
}

export function showDeviceNotSupportedToast() {
  toast.info(t('errors.deviceNotSupportedError'), { containerId: ToastContainer.Help, autoClose: 7000 });
}
