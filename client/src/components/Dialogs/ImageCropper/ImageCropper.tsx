/*
 * Connects the UI store to the cropping dialog: the kind of upload held there selects the shape,
 * preview and texts, and without a kind nothing is rendered.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { UploadKind } from '#shared/ui.ts';
import { ImageCropperDialog } from './ImageCropperDialog.tsx';
import { SpaceLogoPreview, UserAvatarPreview } from './previews.tsx';

/**
 * An aspect of 1 keeps an avatar's crop square; undefined leaves a logo free to take any shape.
 */
const kinds = {
  [UploadKind.userAvatar]: {
    isCircular: true,
    aspect: 1,
    previewComponent: UserAvatarPreview,
    title: 'userProfile.thumbnailSelection',
    cropperTitle: 'userProfile.selectArea',
    previewTitle: 'userProfile.preview',
  },
  [UploadKind.spaceLogo]: {
    isCircular: false,
    aspect: undefined,
    previewComponent: SpaceLogoPreview,
    title: 'admin.spaces.logoCropper.title',
    cropperTitle: 'admin.spaces.logoCropper.cropperTitle',
    previewTitle: 'admin.spaces.logoCropper.previewTitle',
  },
} as const;

/** Lets the person choose a part of the picture that the UI store holds. */
export const ImageCropper = observer(() => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  if (!uiStore.imageCropperState) return null;
  // The three texts are taken out because they are keys still to be translated. The rest,
  // `isCircular`, `aspect` and `previewComponent`, is passed on unchanged.
  const { title, cropperTitle, previewTitle, ...kind } = kinds[uiStore.imageCropperState];
  return (
    <ImageCropperDialog
      {...kind}
      title={t(title)}
      cropperTitle={t(cropperTitle)}
      previewTitle={t(previewTitle)}
      onClose={() => uiStore.closeImageCropper()}
    />
  );
});
