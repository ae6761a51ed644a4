/*
 * Puts the same children into one of two frames, chosen by a media query on each render. Both get
 * isVisible and onClose from the caller, but they treat visibility differently: the popup is
 * handed the flag, while the dialog is simply not rendered.
 */
import X from 'lucide-react/icons/x';
import type { ReactNode } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { Divider } from '#ui-kit/components/Divider.tsx';
import type { MenuElementProps } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import styles from './PreJoinParticipantList.module.css';

/**
 * The inherited props go on to Popup as a whole; the dialog branch uses just isVisible and
 * onClose.
 */
interface PopupRightAlignedDialogProps extends MenuElementProps {
  /** Only the dialog has a title. */
  titleContent: ReactNode;
  children: ReactNode;
}

/** A popup under its button, or a dialog where the window is too narrow for one. */
export const PopupRightAlignedDialog = ({ titleContent, children, ...popupProps }: PopupRightAlignedDialogProps) => {
  const { t } = useTranslation();
  const isDialog = useMediaQuery(MediaQuery.IS_COMPACT_WIDTH);
  const { isVisible, onClose } = popupProps;
  if (!isDialog) {
    return (
      <Popup {...popupProps} alignment="bottom-right" className={styles.popup}>
        {children}
      </Popup>
    );
  }

  // Dialog gets no visibility flag, so being hidden means being absent, and the children unmount
  // with it.
  if (!isVisible) return null;
  // The dialog's own close button is hidden because the header below brings one, next to the
  // title.
  return (
    <Dialog isRightBottomAlign hideCloseButton onClose={onClose} contentClassName={styles.dialog}>
      <header className={styles.dialogHeader}>
        {titleContent}
        <IconButton
          id="dialog-close"
          size="small"
          subVariant="clear"
          icon={<Icon of={X} />}
          aria-label={t('common.close')}
          className={styles.close}
          onClick={() => onClose?.()}
        />
      </header>
      <Divider />
      <div className={styles.dialogContent}>{children}</div>
    </Dialog>
  );
};
