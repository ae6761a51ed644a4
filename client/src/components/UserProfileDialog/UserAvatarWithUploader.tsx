/*
 * Connects AvatarUploader with the stores: a new or removed picture goes to the account and,
 * during a call, to the participant as well. Cropping happens in a view opened through uiStore,
 * and saving there makes the profile visible again.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '../../locales/useTranslation.ts';
import { useStores } from '../../modules/Root/StoresContext.ts';
import { showSuccessToast } from '../../ui-kit/toasts.tsx';
import { AvatarUploader } from '../ImageUploader/AvatarUploader.tsx';
import styles from './UserAvatarWithUploader.module.css';

export const UserAvatarWithUploader = observer(({ userName }: { userName: string }) => {
  const { t } = useTranslation();
  const { authStore, userStore, uiStore, roomStore, participantStore } = useStores();
  // A field emptied while typing falls back to the stored username, so the avatar stays. With
  // neither name nothing is drawn.
  const name = userName.trim() || userStore.username;
  if (!name) return null;

  const showInCall = (address: string | null) => {
    // Without a spaceId there is no call in which to show the picture. Null takes it away.
    if (roomStore.spaceId) void participantStore.updateImage(address);
  };
  return (
    <AvatarUploader
      id="change-photo-btn"
      image={userStore.image}
      name={name}
      avatarSize={81}
      className={styles.avatar}
      kindOfImages="avatars"
      isUploadingAllowed={authStore.isUser}
      openImageCropper={(address) => uiStore.openUserAvatarCropper(address)}
      onSaveCroppedImage={() => uiStore.setIsUserProfileVisible(true)}
      onGetPublicUrl={(image) => {
        void userStore.updateUser({ image });
        showInCall(image);
        showSuccessToast(t('userProfile.profilePhotoChanged'));
      }}
      onRemoveImage={() => {
        void userStore.removeUserAvatar();
        showInCall(null);
        showSuccessToast(t('userProfile.profilePhotoRemoved'));
      }}
    />
  );
});
