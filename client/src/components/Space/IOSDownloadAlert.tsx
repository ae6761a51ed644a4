/*
 * Shows a dialog on iOS that leads to the mobile store, until the person has answered it in this
 * browser. Whether it opens is decided once, on mount, from the platform and a flag in local
 * storage. Both buttons and the dialog's own closing go through close, which sets the flag and
 * starts the closing animation.
 */
import Smartphone from 'lucide-react/icons/smartphone';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { isIOS } from '#shared/clientInfo.ts';
import { getMobileStoreLink } from '#shared/deployment.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import animations from '#ui-kit/animations.module.css';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { usePresence } from '#ui-kit/hooks/usePresence.ts';
import { Logo } from '../Logo/Logo.tsx';
import styles from './IOSDownloadAlert.module.css';

/** Local storage: "1" once the person has answered. */
const SHOWN_KEY = 'isIOSDownloadAlertShown';

/** Offers the mobile application to people on an iPhone or iPad, once. */
export const IOSDownloadAlert = () => {
  const { t } = useTranslation();
  // The initializer runs on the first render only, so storage is not read on later ones.
  const [isOpen, setOpen] = useState(() => isIOS && !getLocalStorageItem(SHOWN_KEY));
  const presence = usePresence(isOpen, 500);
  // Has to stay below the hooks, which must run in the same order on each render. While presence
  // has a value other than 'in', the dialog is still drawn and fades out.
  if (!presence) return null;

  const close = () => {
    // Written on the answer, not on showing: a page reloaded before that offers the application
    // again.
    setLocalStorageItem(SHOWN_KEY, '1');
    setOpen(false);
  };
  const install = () => {
    // Closing first stores the answer even if the browser blocks the new tab. 'noopener' keeps the
    // opened page from reaching this one through window.opener.
    close();
    window.open(getMobileStoreLink(), '_blank', 'noopener');
  };
  return (
    <Dialog
      onClose={close}
      contentClassName={`${animations.animated} ${presence === 'in' ? animations.fadeInUp : animations.fadeOutDown}`}
    >
      <div className={styles.content}>
        <Logo />
        <div className={styles.picture}>
          <Icon of={Smartphone} size={64} strokeWidth={1.25} />
        </div>
        <FigmaTypography size="h2">{t('common.installIOSAlert.title')}</FigmaTypography>
        <FigmaTypography>
          {t('common.installIOSAlert.subtitle1')}
          <br />
          <b className={styles.accent}>{t('common.installIOSAlert.subtitle2')}</b>,{' '}
          {t('common.installIOSAlert.subtitle3')} {t('common.installIOSAlert.subtitle4')}
        </FigmaTypography>
        <div className={styles.buttons}>
          <IconButton
            id="install-ios"
            variant="primary"
            size="large"
            fullWidth
            text={t('common.installIOSAlert.installButton')}
            onClick={install}
          />
          <IconButton
            id="skip-install-ios"
            size="large"
            fullWidth
            text={t('common.installIOSAlert.skipButton')}
            onClick={close}
          />
        </div>
      </div>
    </Dialog>
  );
};
