import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import styles from './AvatarUploader.module.css';
import { ImageUploader } from './ImageUploader.tsx';
import { useSignFile } from './useSignFile.ts';

interface AvatarUploaderProps {
  id: string;
  image?: string | null;
  /** For the initials of a person without a picture. */
  name: string;
  onGetPublicUrl(address: string): void;
  onRemoveImage(): void;
  onCropperOpen?(): void;
  /** The cropper has closed, with a picture or without one. */
  onSaveCroppedImage?(): void;
  /** The directory in which the service keeps such pictures. */
  kindOfImages: string;
  openImageCropper(address: string): void;
  isUploadingAllowed: boolean;
  avatarSize?: number;
  className?: string;
  showDefaultImage?: boolean;
  defaultImage?: string;
}

/** A person's picture. Where it is allowed, a click on it chooses another one. */
export const AvatarUploader = ({
  id,
  image,
  name,
  onGetPublicUrl,
  onRemoveImage,
  onCropperOpen,
  onSaveCroppedImage,
  kindOfImages,
  openImageCropper,
  isUploadingAllowed,
  avatarSize = 114,
  className = '',
  ...avatarProps
}: AvatarUploaderProps) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const signFile = useSignFile(kindOfImages);
  return (
    <Avatar
      {...avatarProps}
      fixedSize
      avatarSize={avatarSize}
      userName={name}
      imageUrl={image}
      className={`${styles.avatar} ${className}`}
    >
      {isUploadingAllowed && (
        <ImageUploader
          id={id}
          hasImage={Boolean(image)}
          signFile={signFile}
          preprocessImage={({ type }) => uiStore.preprocessImage(type)}
          onFileLoaded={(address) => {
            onCropperOpen?.();
            openImageCropper(address);
          }}
          onPreprocessComplete={onSaveCroppedImage}
          onPublicUrl={onGetPublicUrl}
          onError={() => showErrorToast(t('admin.assets.uploadFail'))}
          onRemoveImage={onRemoveImage}
        />
      )}
    </Avatar>
  );
};
