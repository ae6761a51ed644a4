/*
 * Draws a file input and a remove button over a picture, and takes a chosen file through checking,
 * preprocessing, signing and upload. The hook holds these steps and the busy flag, and the
 * component draws what the hook reports. A file that passes the check takes two paths: it is read
 * as a data address for the parent, while the upload waits for preprocessing, which may replace
 * the file or end the matter with null. The parent gets the public address only once the upload
 * has succeeded.
 */
import Trash2 from 'lucide-react/icons/trash-2';
import { type ChangeEvent, type ReactNode, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getErrorText } from '#modules/Api/apiErrors.ts';
import type { SignedUpload } from '#modules/Api/families/AssetsApi.ts';
import { uploadFile } from '#modules/Api/uploadFile.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import { showErrorToast, showWarningToast } from '#ui-kit/toasts.tsx';
import styles from './ImageUploader.module.css';

const MAX_SIZE_MB = 5;

export interface ImageUploaderProps {
  id: string;
  /** There is a picture: it can be changed and removed. */
  hasImage: boolean;
  /** Gets the chosen picture as a data address. */
  onFileLoaded(address: string): void;
  /** Answers what to upload in place of the chosen file, or null for nothing. */
  preprocessImage?(file: File): Promise<File | null>;
  /**
   * Called when preprocessing has ended and before the upload starts, also when the result is null
   * and nothing will be uploaded.
   */
  onPreprocessComplete?(file: File, result: File | null): void;
  /** When it rejects, it has told the person why. */
  signFile(file: File): Promise<SignedUpload | undefined>;
  onPublicUrl(address: string): void;
  onError(message: string): void;
  onRemoveImage(): void;
  children?: ReactNode;
}

/** Lies over the picture of its parent, which must be positioned, and takes another one for it. */
export const ImageUploader = (props: ImageUploaderProps) => {
  const { id, hasImage, onRemoveImage, children } = props;
  const { t } = useTranslation();
  const { isUploading, pick } = useUpload(props);
  return (
    <div id={id} data-testid={id} className={`${styles.overlay} ${isUploading ? styles.uploading : ''}`}>
      <label className={`${styles.cover} ${hasImage ? '' : styles.empty}`} data-stats="ui_profile_change_photo">
        <input type="file" accept="image/*" disabled={isUploading} className={styles.input} onChange={pick} />
        {isUploading ? (
          <LoaderIcon />
        ) : (
          <FigmaTypography size="label-text-medium" center>
            {t(hasImage ? 'common.userPhotoChange' : 'common.userPhotoAdd')}
            <br />
            {t('common.userPhoto')}
          </FigmaTypography>
        )}
        {children}
      </label>
      {hasImage && !isUploading && (
        <IconButton
          id="remove-avatar-btn"
          size="tiny"
          icon={<Icon of={Trash2} size={16} />}
          aria-label={t('common.delete')}
          className={styles.remove}
          onClick={onRemoveImage}
        />
      )}
    </div>
  );
};

function useUpload({
  onFileLoaded,
  preprocessImage,
  onPreprocessComplete,
  signFile,
  onPublicUrl,
  onError,
}: ImageUploaderProps) {
  const { t } = useTranslation();
  const [isUploading, setUploading] = useState(false);

  // Returns the first problem found, or undefined for a file that may go on. The limit itself
  // still passes: 5 * 1024 * 1024 = 5242880 bytes are accepted, one byte more is not. The toastId
  // names the kind of problem, not the file.
  const getProblem = ({ type, size }: File) => {
    if (!type.startsWith('image/')) {
      return { text: t('admin.assets.invalidImageFormatWarning'), toastId: 'invalidImageFormatWarning' };
    }
    if (size <= MAX_SIZE_MB * 1024 * 1024) return undefined;
    return { text: t('admin.assets.imageTooBig', { size: MAX_SIZE_MB }), toastId: 'imageTooBigWarning' };
  };

  // Turns both kinds of failure into undefined, so that upload has a single case to handle. A
  // missing answer gets its toast here, while a rejection stays silent because signFile has then
  // told the person already.
  const sign = async (file: File) => {
    try {
      const signed = await signFile(file);
      if (!signed) showErrorToast(t('admin.assets.uploadFail'));
      return signed;
    } catch {
      return undefined;
    }
  };

  // The flag is lowered in finally, which also runs on the early return without a signed address.
  // Otherwise the input would stay disabled after a failed signing.
  const upload = async (file: File) => {
    setUploading(true);
    const signed = await sign(file);
    try {
      if (!signed) return;
      await uploadFile(signed.signedUrl, file);
      onPublicUrl(signed.publicUrl);
    } catch (error) {
      onError(getErrorText(error));
    } finally {
      setUploading(false);
    }
  };

  const pick = async ({ target }: ChangeEvent<HTMLInputElement>) => {
    const [file] = target.files ?? [];
    // Otherwise the same file could not be chosen again after a cancelled try.
    target.value = '';
    if (!file) return;

    const problem = getProblem(file);
    if (problem) {
      showWarningToast(problem.text, { toastId: problem.toastId });
      return;
    }
    // Not awaited, so the parent can get the picture while preprocessImage is still pending. A
    // preprocessing that waits for a cropper opened by onFileLoaded would otherwise never be
    // reached.
    void readAsDataAddress(file).then(onFileLoaded);
    const image = preprocessImage ? await preprocessImage(file) : file;
    onPreprocessComplete?.(file, image);
    if (image) await upload(image);
  };

  return { isUploading, pick: (event: ChangeEvent<HTMLInputElement>) => void pick(event) };
}

/**
 * Wraps the events of FileReader in a promise. The cast holds because readAsDataURL gives its
 * result as a string.
 */
function readAsDataAddress(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(reader.result as string));
    reader.addEventListener('error', () => reject(reader.error ?? new Error('The file could not be read')));
    reader.readAsDataURL(file);
  });
}
