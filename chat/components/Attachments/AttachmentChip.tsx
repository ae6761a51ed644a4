/*
 * Draws one attachment as a row and derives its look from the state, the error flag and two
 * separate progress values. The upload's progress travels inside the attachment, the download's
 * comes as a prop. From these follow the ring or the file kind, the line under the name and the
 * button. Each button calls the same `onAction` with the attachment, so the caller must tell from
 * its own state whether to download, retry, cancel or remove. The helpers below choose icon,
 * statistics id and text without touching the component.
 */
import { observer } from 'mobx-react-lite';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { formatBytes, readableFileName } from '../../files.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatIconButton } from '../../theme/ChatIconButton.tsx';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { ChatColor } from '../../theme/colors.ts';
import { DownloadIcon, RetryIcon, SmallCloseIcon, SmallDownloadIcon, TrashIcon } from '../../theme/icons.tsx';
import styles from './AttachmentChip.module.css';
import { UploadProgressRing } from './UploadProgressRing.tsx';

/** A file of a message, on its way to become one, or just chosen. */
export interface ShownAttachment {
  name: string;
  /** In bytes. */
  size: number;
  /** The back end's copy; there is none while the file is on its way. */
  url?: string | null;
  mimeType?: string;
  file?: File;
  /** Of the upload, in per cent. */
  progress?: number;
}

/** "selected" is the file that was chosen for the next message. */
export type AttachmentState = 'uploaded' | 'uploading' | 'downloading' | 'selected';

interface AttachmentChipProps {
  attachment: ShownAttachment;
  state?: AttachmentState;
  hasError?: boolean;
  /** Of the download, in per cent. */
  progress?: number;
  onAction(attachment: ShownAttachment): void;
}

/** The row of one file: its kind, its name, how far it is, and what can be done with it. */
export const AttachmentChip = observer(
  ({ attachment, state = 'uploaded', hasError = false, progress, onAction }: AttachmentChipProps) => {
    const { t } = useChatTexts();
    const { size, url } = attachment;
    // The kind on the badge is what follows the last dot of this name. Without a dot `lastIndexOf`
    // gives -1, the slice starts at 0, and the whole name stands there: "notes" becomes "NOTES".
    const name = readableFileName(attachment.name);
    // An error outranks progress: an upload that broke off at 40 per cent no longer counts as
    // uploading, so the ring gives way to the file kind.
    const isUploading = isUnderWay(attachment.progress) && !hasError;
    const isDownloading = isUnderWay(progress) && !hasError;
    const shownProgress = progress || attachment.progress;
    // A file with an address has already reached the back end, so an error on it can only concern
    // fetching it. Without an address the error belongs to the upload.
    const hasDownloadError = hasError && Boolean(url);
    const isIdle = !isUploading && !isDownloading && !hasError;
    // An idle file that is uploaded or selected can be acted on, and so can a failed download, to
    // try again. During a download this button is absent and the ring with the cross takes its
    // place.
    const hasAction = ((state === 'uploaded' || state === 'selected') && isIdle) || hasDownloadError;
    const ActionIcon = getAttachmentActionIcon(state, hasError, hasDownloadError);

    // Progress decides between the two error texts: with a value it is the upload error, without
    // one the download error. With neither progress nor error the plain size is shown.
    const sizeLine =
      shownProgress !== undefined
        ? hasError
          ? t('uploadError')
          : `${t('uploading')} ${formatPart(shownProgress, size)}`
        : hasError
          ? t('downloadError')
          : formatBytes(size, 1);

    return (
      <div className={styles.row}>
        <div className={`${styles.file} ${hasError ? styles.error : isUploading ? styles.uploading : ''}`}>
          {isUploading ? (
            <span className={styles.disc}>
              <UploadProgressRing
                value={shownProgress ?? 0}
                size={36}
                icon={<SmallDownloadIcon />}
                color={ChatColor.SUCCESS_BASE}
              />
            </span>
          ) : (
            <span className={styles.kind}>{name.slice(name.lastIndexOf('.') + 1).toUpperCase()}</span>
          )}
          <span className={styles.description}>
            <bdi className={styles.name} title={name}>
              {name}
            </bdi>
            <span className={styles.size}>{sizeLine}</span>
          </span>
          {hasAction && (
            <ChatIconButton
              id="action-button"
              variant={(hasError && !hasDownloadError) || state !== 'uploaded' ? 'danger' : 'base'}
              aria-label={t(state === 'selected' ? 'controls.removeFile' : 'controls.download')}
              data-stats={getAttachmentActionStatsId(state)}
              className={`${styles.action} ${hasDownloadError ? styles.always : ''}`}
              onClick={() => onAction(attachment)}
            >
              <ActionIcon />
            </ChatIconButton>
          )}
          {isDownloading && (
            <button
              type="button"
              aria-label={t('controls.close')}
              className={styles.cancel}
              onClick={(event) => isFirstClick(event) && onAction(attachment)}
            >
              <UploadProgressRing
                value={shownProgress ?? 0}
                size={36}
                icon={
                  <span className={styles.cancelMark}>
                    <SmallCloseIcon fill={ChatColor.BG} />
                  </span>
                }
                color={ChatColor.SUCCESS_BASE}
              />
            </button>
          )}
        </div>
      </div>
    );
  },
);

/**
 * 0 counts as under way, since work has begun; `undefined` means there is none, and 100 that it is
 * done.
 */
const isUnderWay = (progress?: number) => progress !== undefined && progress !== 100;

/** "3/10 MB" for 30 % of 10 MiB. */
export function formatPart(progress: number, size: number): string {
  const total = formatBytes(size, 0);
  // The unit is the largest power of 1024 that fits into the size, so that the part is counted in
  // the unit of the total. For 1536 bytes the exponent is floor(1.06) = 1 and the unit 1024; 50
  // per cent, 768 bytes, rounds to 1. An empty file needs the fixed 1, as the logarithm of 0 would
  // lead to a division of 0 by 0.
  const unit = size ? 1024 ** Math.floor(Math.log(size) / Math.log(1024)) : 1;
  return `${Math.round(Math.round((progress / 100) * size) / unit)}/${total}`;
}

/**
 * The failed download must be asked about first: its state may still be "uploaded", and with the
 * error set it would otherwise get the bin.
 */
export function getAttachmentActionIcon(state: AttachmentState, hasError: boolean, hasDownloadError: boolean) {
  if (hasDownloadError) return RetryIcon;
  return state === 'uploaded' && !hasError ? DownloadIcon : TrashIcon;
}

/**
 * For files on their way the result is `undefined`, and React then leaves the `data-stats`
 * attribute out.
 */
export function getAttachmentActionStatsId(state: AttachmentState): StatsId | undefined {
  if (state === 'selected') return ChatUiStatsId.ChatDeleteAttachment;
  return state === 'uploaded' ? ChatUiStatsId.ChatDownloadAttachment : undefined;
}
