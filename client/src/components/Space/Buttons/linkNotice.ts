import { t } from '#locales/i18n.ts';
import { dismissToast, showSuccessToast } from '#ui-kit/toasts.tsx';

const NOTICE = 'linkCopied';

/** Of the last link alone: what is said of the one before would be taken to mean the next one, which may still be made. */
export const dismissLinkNotice = () => dismissToast(NOTICE);

export function tellLinkCopied() {
  dismissLinkNotice();
  showSuccessToast(t('admin.notifications.linkCopied'), { toastId: NOTICE });
}
