/*
 * Frames any cropping content in a dialog with a save and a cancel button, leaving all decisions
 * to the callbacks of its parent.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './ImageCropperDialog.module.css';

interface CropperDialogProps {
  /** The close button or a click beside the dialog. */
  onClose(): void;
  /**
   * The cancel button alone; closing by other means is reported through `onClose`, so a parent can
   * tell the two apart.
   */
  onCancel(): void;
  onSave(): void;
  /**
   * Cancelling and closing stay possible while this is set.
   */
  saveButtonDisabled: boolean;
  title: string;
  children: ReactNode;
}

export const CropperDialog = ({
  onClose,
  onCancel,
  onSave,
  saveButtonDisabled,
  title,
  children,
}: CropperDialogProps) => {
  const { t } = useTranslation();
  return (
    <Dialog title={title} onClose={onClose}>
      {children}
      <div className={styles.buttons}>
        <IconButton
          id="change-avatar"
          variant="primary"
          text={t('common.save')}
          disabled={saveButtonDisabled}
          onClick={onSave}
        />
        <IconButton id="cancel-change-avatar" text={t('common.cancel')} onClick={onCancel} />
      </div>
    </Dialog>
  );
};
