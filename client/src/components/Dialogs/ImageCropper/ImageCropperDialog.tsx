/*
 * Joins the crop area, a live preview and the save button around one picture from the UI store.
 * The crop area reports the loaded image, then the crop as it moves and as it is let go; these are
 * kept here and handed to the preview. Saving draws the last completed crop and gives the canvas
 * to the store.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentType, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { showWarningToast } from '#ui-kit/toasts.tsx';
import { CropArea } from './CropArea.tsx';
import type { Crop } from './cropGeometry.ts';
import { CropperDialog } from './CropperDialog.tsx';
import { drawCroppedImage } from './drawCroppedImage.ts';
import styles from './ImageCropperDialog.module.css';
import type { PreviewProps } from './previews.tsx';

interface ImageCropperDialogProps {
  onClose(): void;
  aspect?: number;
  title: string;
  isCircular?: boolean;
  previewComponent: ComponentType<PreviewProps>;
  cropperTitle: string;
  previewTitle: string;
}

export const ImageCropperDialog = observer(
  ({
    onClose,
    aspect,
    title,
    isCircular = true,
    previewComponent: Preview,
    cropperTitle,
    previewTitle,
  }: ImageCropperDialogProps) => {
    const { t } = useTranslation();
    const { uiStore } = useStores();
    const [image, setImage] = useState<HTMLImageElement | null>(null);
    // Follows every movement of the pointer, and goes back to the crop area as the frame to draw.
    const [crop, setCrop] = useState<Crop | null>(null);
    // Changes only when the frame is let go, moved by a key or first set, so saving doesn't use a
    // drag that is still under way.
    const [completedCrop, setCompletedCrop] = useState<Crop | null>(null);

    // The image is there by now: the crop area reports it before the first completed crop, and
    // until that crop exists the button is disabled.
    const save = () => {
      const canvas = document.createElement('canvas');
      drawCroppedImage(canvas, image, completedCrop);
      uiStore.setCroppedImage(canvas);
    };
    // A picture that can't be read can't be cropped, so the whole dialog closes with a warning.
    const refuse = () => {
      showWarningToast(t('admin.assets.invalidImageFormatWarning'), { toastId: 'invalidImageFormatWarning' });
      onClose();
    };
    // Saving needs an area: no completed crop yet, or one of 120 by 0, keeps the button disabled.
    return (
      <CropperDialog
        title={title}
        saveButtonDisabled={!completedCrop?.width || !completedCrop.height}
        onSave={save}
        onCancel={onClose}
        onClose={onClose}
      >
        <div className={styles.columns}>
          <div className={styles.column}>
            <FigmaTypography size="main-text-bold">{cropperTitle}</FigmaTypography>
            {uiStore.croppingImage && (
              <CropArea
                label={cropperTitle}
                address={uiStore.croppingImage}
                crop={crop}
                isCircular={isCircular}
                aspect={aspect}
                onChange={setCrop}
                onComplete={setCompletedCrop}
                onImageLoaded={setImage}
                onImageFailed={refuse}
              />
            )}
          </div>
          <div className={styles.column}>
            <FigmaTypography size="main-text-bold">{previewTitle}</FigmaTypography>
            <Preview crop={crop} completedCrop={completedCrop} image={image} />
          </div>
        </div>
      </CropperDialog>
    );
  },
);
