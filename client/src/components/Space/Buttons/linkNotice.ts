import { t } from '#locales/i18n.ts';
import { dismissToast, showSuccessToast } from '#ui-kit/toasts.tsx';

const NOTICE = 'linkCopied';
export const INVITE_FAILURE = 'inviteLinkFailed';
export const ADDRESS_NOTICE = 'invite.copied';

/** Of the last link alone: what is said of the one before would be taken to mean the next one, which may still be made. */
export const dismissLinkNotice = () => dismissToast(NOTICE, INVITE_FAILURE, ADDRESS_NOTICE);

export function tellLinkCopied() {
  dismissLinkNotice();
  showSuccessToast(t('admin.notifications.linkCopied'), { toastId: NOTICE });
}
