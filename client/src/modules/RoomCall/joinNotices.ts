/*
 * Shows the toasts about a join that failed or a device that is not supported, and hides the first
 * kind.
 */
import { createElement } from 'react';
import { t } from '#locales/i18n.ts';
import { settings } from '../../settings.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { dismissToast } from '#ui-kit/toasts.tsx';
import { blockedConnectionHelpUrl } from '#shared/help.ts';

/**
 * Showing and dismissing use the same id, so the next try can close the toast without holding a
 * reference to it.
 */
const joinFailed = 'toast_join_failed';

/** Stays until it is closed or the next try begins. `code` is the service's. */
export function showJoinFailedToast(code: string) {
  // A full room gets text alone; any other code is shown as a connection error with a link to
  // help.
  const content =
    code === 'no_free_slots'
      ? { text: t('errors.noFreePlacesInRoom') }
      : { text: t('join.step4.connectionError'), href: blockedConnectionHelpUrl };
  showHelpToast(createElement(JoinErrorToast, content), { toastId: joinFailed, autoClose: false });
}

export const hideJoinFailedToast = () => dismissToast(joinFailed);

export function showDeviceNotSupportedToast() {
  const text = t('errors.deviceNotSupportedError');
  showHelpToast(createElement(JoinErrorToast, { text, href: settings.helpSite }), { autoClose: 7000 });
}
