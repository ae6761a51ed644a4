import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import styles from './ConfirmDialog.module.css';
import { Dialog } from './Dialog.tsx';
import { IconButton } from './IconButton.tsx';

export interface ConfirmationRequest {
  title?: ReactNode;
  body?: ReactNode;
  acceptText?: ReactNode;
  declineText?: ReactNode;
  /** "warn" for what can't be taken back. */
  type?: 'confirm' | 'warn';
  /** Leaves one button: a notice. */
  withoutDecline?: boolean;
  /** Runs when the dialog is gone; nobody waits for it. */
  onAccept(): unknown;
  onDecline?(): void;
  /** The person clicked beside the dialog and chose nothing. */
  onClose?(): void;
}

interface ConfirmDialogs {
  /** A request takes the place of the one on the screen, which then hears nothing. */
  openDialog(request: ConfirmationRequest): void;
  /** Takes back the question on the screen, which hears nothing. A notice stays until it is read. */
  closeDialog(): void;
}

export const ConfirmDialogContext = createContext({} as ConfirmDialogs);

/** How a screen asks the person to confirm something. */
export function useConfirmation() {
  const { openDialog, closeDialog } = useContext(ConfirmDialogContext);
  return { getConfirmation: openDialog, withdrawConfirmation: closeDialog };
}

/** Holds the one confirmation that may be on the screen. */
export const ConfirmDialogProvider = ({ children }: { children: ReactNode }) => {
  const [request, setRequest] = useState<ConfirmationRequest | null>(null);
  const dialogs = useMemo<ConfirmDialogs>(
    () => ({
      openDialog: setRequest,
      closeDialog: () => setRequest((current) => (current?.withoutDecline ? current : null)),
    }),
    [],
  );
  return (
    <ConfirmDialogContext value={dialogs}>
      {children}
      {request && (
        <ConfirmDialog
          request={request}
          close={() => setRequest((current) => (current === request ? null : current))}
        />
      )}
    </ConfirmDialogContext>
  );
};

const ConfirmDialog = ({ request, close }: { request: ConfirmationRequest; close(): void }) => {
  const { t } = useTranslation();
  const answer = (callback?: () => unknown) => () => {
    close();
    callback?.();
  };
  const dismiss = () => {
    request.onClose?.();
    close();
  };

  return (
    <Dialog canClose={false} title={request.title} contentClassName={styles.box} onClose={dismiss}>
      <div className={`${styles.content} ${deviceDetector.isMobileDevice ? styles.touch : ''}`}>
        <div className={styles.message}>{request.body}</div>
        <div className={styles.buttons}>
          <IconButton
            id="apply-dialog-button"
            variant={request.type === 'warn' ? 'red' : 'primary'}
            text={request.acceptText ?? t('common.ok')}
            onClick={answer(request.onAccept)}
          />
          {!request.withoutDecline && (
            <IconButton
              id="abort-dialog-button"
              text={request.declineText ?? t('common.cancel')}
              onClick={answer(request.onDecline)}
            />
          )}
        </div>
      </div>
    </Dialog>
  );
};
