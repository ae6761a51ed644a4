import { createElement } from 'react';
import { t } from '#locales/i18n.ts';
import { settings } from '../../settings.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { dismissToast } from '#ui-kit/toasts.tsx';
import { blockedConnectionHelpUrl } from '#shared/help.ts';

const joinFailed = 'toast_join_failed';

/** Stays until it is closed or the next try begins. */
export function showJoinFailedToast() {
  const text = t('join.step4.connectionError');
  showHelpToast(createElement(JoinErrorToast, { text, href: blockedConnectionHelpUrl }), {
    toastId: joinFailed,
    autoClose: false,
  });
}

export const hideJoinFailedToast = () => dismissToast(joinFailed);

export function showDeviceNotSupportedToast() {
  const text = t('errors.deviceNotSupportedError');
  showHelpToast(createElement(JoinErrorToast, { text, href: settings.helpSite }), { autoClose: 7000 });
}
