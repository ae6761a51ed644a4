/*
 * Runs a copy given by the caller and turns its outcome into a toast; a failed copy is logged and
 * not thrown on, so callers can drop the promise.
 */
import { t } from '#locales/i18n.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { showErrorToast, type ShowToastOptions, showSuccessToast } from '#ui-kit/toasts.tsx';
import { ADDRESS_NOTICE, forgetLastLink } from '../../../Space/Buttons/linkNotice.ts';

/** Copies, and says whether it went well: a browser may refuse it. */
export async function copyWithNotice(copy: () => Promise<void>, options?: ShowToastOptions) {
  try {
    await copy();
    // A refused copy goes straight to the catch, so this runs only after a successful one.
    forgetLastLink();
    // `options` come last, so a caller's `toastId` wins.
    showSuccessToast(t('room.copied'), { toastId: ADDRESS_NOTICE, ...options });
  } catch (error) {
    logger.warn('Room: Failed to copy a link', { case: 'copyWithNotice', error });
    showErrorToast(t('errors.somethingWentWrong'), { toastId: 'invite.failed', ...options });
  }
}
