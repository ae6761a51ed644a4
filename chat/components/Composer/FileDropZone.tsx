import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { createContext, type DragEvent, type ReactNode, useRef, useState } from 'react';
import { useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { CopyIcon, ErrorCircleIcon } from '../../theme/icons.tsx';
import { useErrorNotice } from '../useErrorNotice.ts';
import { chooseFile } from './composerRules.ts';
import styles from './FileDropZone.module.css';

interface FileDrop {
  openFileDialog(): void;
  /** For the next message. */
  acceptedFile: File | null;
  resetAcceptedFile(): void;
  /** Takes the first file that may be sent, and says why others may not. */
  takeFiles(files: File[]): void;
}

export const FileDropContext = createContext<FileDrop>({
  openFileDialog() {},
  acceptedFile: null,
  resetAcceptedFile() {},
  takeFiles() {},
});

/** Takes the file that somebody drags onto the channel, or chooses in the system's dialog. */
export const FileDropZone = observer(({ children }: { children: ReactNode }) => {
  const { auth, currentChannel } = useChatRoot();
  const { t } = useChatTexts();
  const showError = useErrorNotice();
  const input = useRef<HTMLInputElement>(null);
  const [isDraggedOver, setDraggedOver] = useState(false);
  const lastEntered = useRef<EventTarget>(null);
  const canSendFiles = auth.isModerator || !currentChannel?.settings?.moderatorAttachmentsOnly;

  const take = (files: File[], folders = 0) => {
    if (!canSendFiles || !currentChannel) return;
    const { file, errors } = chooseFile(files, folders);
    if (file) currentChannel.memory.composer.setFile(file);
    for (const error of errors) showError(t(error));
  };
  const fileDrop: FileDrop = {
    openFileDialog: () => input.current?.click(),
    acceptedFile: currentChannel?.memory.composer.file ?? null,
    resetAcceptedFile: () => currentChannel?.memory.composer.removeFile(),
    takeFiles: (files) => take(files),
  };

  const drop = (event: DragEvent) => {
    if (!hasFiles(event)) return;
    event.preventDefault();
    setDraggedOver(false);
    // Folders look like files here, but can't be read.
    const items = [...event.dataTransfer.items].filter(({ kind }) => kind === 'file');
    const files = items.flatMap((item) => (item.webkitGetAsEntry()?.isDirectory ? [] : (item.getAsFile() ?? [])));
    take(files, items.length - files.length);
  };

  return (
    <FileDropContext value={fileDrop}>
      <div
        role="presentation"
        className={styles.root}
        onDragEnter={(event) => {
          lastEntered.current = event.target;
          if (hasFiles(event)) setDraggedOver(true);
        }}
        onDragOver={(event) => hasFiles(event) && event.preventDefault()}
        onDragLeave={({ currentTarget, relatedTarget, target }) => {
          // Safari never says where a drag goes, others not when it leaves the window, and some name what is inside a field.
          // But browsers tell of what is entered before they tell of what is left.
          const next = relatedTarget as Node | null;
          const isOutside = document.contains(next) ? !currentTarget.contains(next) : target === lastEntered.current;
          if (isOutside) setDraggedOver(false);
        }}
        onDrop={drop}
      >
        {children}
        <input
          ref={input}
          type="file"
          hidden
          data-qa="file-input"
          onChange={({ currentTarget }) => {
            take([...(currentTarget.files ?? [])]);
            // The same file may be chosen again.
            currentTarget.value = '';
          }}
        />
        {isDraggedOver && (
          <div className={styles.overlay}>
            <div className={styles.backdrop} />
            {canSendFiles ? (
              <div className={styles.message}>
                <CopyIcon />
                <strong>{t('fileOnDragTitle')}</strong>
                <span className={styles.hint}>{t('onlyOneFileOnDragWarning')}</span>
                <span className={styles.hint}>{t('fileSizeOnDragWarning')}</span>
              </div>
            ) : (
              <div className={clsx(styles.message, styles.forbidden)}>
                <ErrorCircleIcon />
                <strong>{t('fileOnDragTitleForbidden')}</strong>
              </div>
            )}
          </div>
        )}
      </div>
    </FileDropContext>
  );
});

const hasFiles = ({ dataTransfer }: DragEvent) => dataTransfer.types.includes('Files');
