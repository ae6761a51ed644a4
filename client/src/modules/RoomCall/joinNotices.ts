import { createElement } from 'react';
import { t } from '#locales/i18n.ts';
import { settings } from '../../settings.ts';
import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { blockedConnectionHelpUrl } from '#shared/help.ts';

/** Stays until it is closed; a second failure shows no second one. */
export function showJoinFailedToast() {
  const text = t('join.step4.connectionError');
  showHelpToast(createElement(JoinErrorToast, { text, href: blockedConnectionHelpUrl }), {
    toastId: 'toast_join_failed',
    autoClose: false,
  });
}

export function showDeviceNotSupportedToast() {
  const text = t('errors.deviceNotSupportedError');
  showHelpToast(createElement(JoinErrorToast, { text, href: settings.helpSite }), { autoClose: 7000 });
}
