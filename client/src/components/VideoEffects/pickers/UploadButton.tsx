/*
 * Takes a picture from the disk and hands it on as a data address. A picked file is checked for
 * size and name, then resized, and only a result reaches `onUploadFinish`. Each refusal ends in a
 * toast instead. The promise of the whole run is passed to the form's `follow`.
 */
import ImagePlus from 'lucide-react/icons/image-plus';
import type { ChangeEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { BackgroundKind } from '#modules/Effects/effectsAssets.ts';
import { resizeImageToDataUrl } from '#modules/Effects/resizeImage.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { useEffectsForm } from '../useEffectField.ts';
import styles from './pickers.module.css';

const MAX_SIZE_MB = 5;

interface UploadButtonProps {
  /**
   * Becomes the first half of the media type in `accept` and the start of the input's id.
   */
  fileType: BackgroundKind;
  /** Gets the picture as a data address. */
  onUploadFinish(url: string): void;
}

export const UploadButton = ({ fileType, onUploadFinish }: UploadButtonProps) => {
  const { t } = useTranslation();
  const form = useEffectsForm();

  const pick = async ({ target }: ChangeEvent<HTMLInputElement>) => {
    // Must be read before the value is cleared, because clearing it also empties `target.files`.
    const file = target.files?.[0];
    // The same file can be picked again.
    target.value = '';
    if (!file) return;
    // The limit is 5 * 1024 * 1024 = 5,242,880 bytes, and a file of exactly that size still
    // passes.
    if (file.size > MAX_SIZE_MB * 1024 * 1024) {
      return showErrorToast(t('admin.videoEffects.imageTooBig', { size: MAX_SIZE_MB }));
    }
    // Goes by the file's name and not by its content: `cat.gif` ends here and is never resized.
    if (/\.(gif|apng)$/.test(file.name)) return showErrorToast(t('admin.videoEffects.imageUnsupported'));
    try {
      // An error thrown by `onUploadFinish` itself lands in the same catch as a failed resize.
      onUploadFinish(await resizeImageToDataUrl(file));
    } catch (error) {
      const context = { error, case: 'resizeImageToDataUrl', fileSize: file.size };
      logger.error('Upload: Failed to resize image', context);
      showErrorToast(t('admin.videoEffects.imageUnsupported'));
    }
  };

  return (
    <label className={`${styles.tile} ${styles.upload}`}>
      <input
        type="file"
        id={`${fileType}-picker`}
        accept={`${fileType}/*`}
        aria-label={t('admin.videoEffects.pickImage')}
        className={styles.file}
        onChange={(event) => form.follow(pick(event))}
      />
      <Icon of={ImagePlus} size={20} />
    </label>
  );
};
