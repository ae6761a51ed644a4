import { t } from '#locales/i18n.ts';
import { dismissToast, showSuccessToast } from '#ui-kit/toasts.tsx';

const NOTICE = 'linkCopied';
export const INVITE_FAILURE = 'inviteLinkFailed';
export const ADDRESS_NOTICE = 'invite.copied';

let copies = 0;

/**
 * What is said of the last link would be taken to mean the next one, which may still be made.
 * The returned function tells whether no other one was copied meanwhile.
 */
export function forgetLastLink() {
  dismissToast(NOTICE, INVITE_FAILURE, ADDRESS_NOTICE);
  const copy = ++copies;
  return () => copy === copies;
}

export function tellLinkCopied() {
  forgetLastLink();
  showSuccessToast(t('admin.notifications.linkCopied'), { toastId: NOTICE });
}
