/*
 * Two confirmation dialogs, one for dropping a poll's statistics so it can be edited and one for
 * deleting a poll, both built on a private frame that supplies the title, the text and a place for
 * the buttons. Neither keeps track of whether it is open: the parent mounts it and takes it away
 * through the callbacks. The reset dialog hands each click straight on, while the delete dialog
 * also remembers that a deletion has started.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './PollDialogs.module.css';

interface PollResetStatsDialogProps {
  onClose(): void;
  onResetStatsAndEdit(): void;
}

/** Before a poll is edited that people have answered. */
export const PollResetStatsDialog = ({ onClose, onResetStatsAndEdit }: PollResetStatsDialogProps) => {
  const { t } = useTranslation();
  return (
    <PollDialog title={t('polls.resetStatsDialog.title')} text={t('polls.resetStatsDialog.description')}>
      <IconButton
        id="poll-reset-stats-and-edit"
        variant="primary"
        size="large"
        fullWidth
        text={t('polls.resetStatsDialog.resetAndEdit')}
        onClick={onResetStatsAndEdit}
      />
      <IconButton
        id="poll-reset-stats-cancel"
        size="large"
        fullWidth
        text={t('polls.resetStatsDialog.cancel')}
        onClick={onClose}
      />
    </PollDialog>
  );
};

interface PollDeleteDialogProps {
  onClose(): void;
  /** Closes the dialog when it is done. */
  onDelete(): Promise<void>;
}

export const PollDeleteDialog = ({ onClose, onDelete }: PollDeleteDialogProps) => {
  const { t } = useTranslation();
  // Locks both buttons and shows the spinner; nothing here sets it back to false, so the state
  // lasts until the parent unmounts the dialog.
  const [isDeleting, setDeleting] = useState(false);
  return (
    <PollDialog title={t('polls.dialogs.deletePoll.title')} text={t('polls.dialogs.deletePoll.description')}>
      <IconButton
        id="poll-delete-ok"
        variant="red"
        size="large"
        fullWidth
        text={t('common.delete')}
        loading={isDeleting}
        disabled={isDeleting}
        onClick={() => {
          // Set before the request starts, so the next render disables both buttons: a second
          // click can't delete twice, and cancelling is no longer offered once the deletion is
          // under way.
          setDeleting(true);
          void onDelete();
        }}
      />
      <IconButton
        id="poll-delete-cancel"
        size="large"
        fullWidth
        text={t('common.cancel')}
        disabled={isDeleting}
        onClick={onClose}
      />
    </PollDialog>
  );
};

/** It closes with one of its buttons only. */
const PollDialog = ({ title, text, children }: { title: string; text: string; children: ReactNode }) => (
  <Dialog title={title} canClose={false}>
    <div className={styles.content}>
      <FigmaTypography as="p" className={styles.text}>
        {text}
      </FigmaTypography>
      <div className={styles.buttons}>{children}</div>
    </div>
  </Dialog>
);
