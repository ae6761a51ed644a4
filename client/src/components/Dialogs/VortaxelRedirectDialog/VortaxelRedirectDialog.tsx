/*
 * Shows a message and a button that opens the product site in a new tab. The parent owns the open
 * state: the dialog is hidden through isOpen and reports closing through onClose.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { PRODUCT_SITE_ORIGIN } from '#shared/constants.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './VortaxelRedirectDialog.module.css';

/** Sends people to the partner brand that sells the plan. */
export const VortaxelRedirectDialog = ({ isOpen, onClose }: { isOpen: boolean; onClose(): void }) => {
  // The button does not call onClose, so the dialog stays open behind the new tab. With noopener
  // the opened page gets no handle on this window.
  const { t } = useTranslation();
  return (
    <Dialog isHidden={!isOpen} contentClassName={styles.panel} onClose={onClose}>
      <FigmaTypography as="p" className={styles.message}>
        {t('payment.vortaxelRedirectDialog.message')}
      </FigmaTypography>
      <IconButton
        id="redirect-to-vortaxel"
        variant="primary"
        fullWidth
        text={t('payment.vortaxelRedirectDialog.button')}
        onClick={() => window.open(PRODUCT_SITE_ORIGIN, '_blank', 'noopener')}
      />
    </Dialog>
  );
};
