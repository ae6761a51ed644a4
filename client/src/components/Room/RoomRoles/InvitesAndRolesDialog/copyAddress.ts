import { t } from '../../../../locales/i18n.ts';
import { logger } from '../../../../modules/Telemetry/logger.ts';
import { showErrorToast, showSuccessToast } from '../../../../ui-kit/toasts.tsx';

/** Says whether the copying that is under way went well: a browser may refuse it. */
export async function reportCopying(copying: Promise<void>) {
  try {
    await copying;
    showSuccessToast(t('room.copied'), { toastId: 'invite.copied' });
  } catch (error) {
    logger.warn('AccessLinks: Failed to copy a link', { case: 'copyLinkToClipboard', error });
    showErrorToast(t('errors.somethingWentWrong'), { toastId: 'invite.failed' });
  }
}
