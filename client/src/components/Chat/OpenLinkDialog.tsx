/*
 * Shows an address in a sandboxed frame inside a dialog, under a bar that opens the same address
 * in a new tab or closes the dialog. The address is checked before anything is drawn. Both buttons
 * call onClose, and it is up to the parent to take the dialog away.
 */
import ExternalLink from 'lucide-react/icons/external-link';
import X from 'lucide-react/icons/x';
import { useTranslation } from '#locales/useTranslation.ts';
import { isAbsoluteHttpUrl } from '#shared/address.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './OpenLinkDialog.module.css';

interface OpenLinkDialogProps {
  address: string;
  onClose(): void;
}

/** Opens a link of the chat inside the room. Only web pages open: any other address could run in this page's name. */
export const OpenLinkDialog = ({ address, onClose }: OpenLinkDialogProps) => {
  const { t } = useTranslation();
  const { isMobileDevice } = deviceDetector;
  // Must come before the markup, because the address goes into both href and src. A refused
  // address draws nothing and does not call onClose.
  if (!isAbsoluteHttpUrl(address)) return null;

  // The dialog's own close button is hidden and clicks outside are disabled, so the bar has to
  // offer the way out. The sandbox grants neither popups nor top navigation: the framed page can't
  // open windows or lead this page elsewhere.
  return (
    <Dialog
      isCompact={isMobileDevice}
      hideCloseButton
      hasBackButton={false}
      isUseClickOutsideDisabled
      onClose={onClose}
      contentClassName={styles.dialog}
    >
      <div className={styles.header}>
        <IconButton
          as="a"
          id="open-link-in-new-tab"
          size="small"
          href={address}
          target="_blank"
          rel="noopener noreferrer"
          icon={<Icon of={ExternalLink} />}
          text={t('common.openInNewTab')}
          onClick={onClose}
        />
        <IconButton
          id="open-link-close"
          size="small"
          subVariant="clear"
          icon={<Icon of={X} />}
          aria-label={t('common.close')}
          onClick={onClose}
        />
      </div>
      <iframe
        title="chat-open-link"
        className={isMobileDevice ? styles.wholePage : styles.frame}
        src={address}
        referrerPolicy="origin"
        // oxlint-disable-next-line react/iframe-missing-sandbox -- other sites need their own storage
        sandbox="allow-forms allow-scripts allow-same-origin"
        allow="bluetooth *"
      />
    </Dialog>
  );
};
