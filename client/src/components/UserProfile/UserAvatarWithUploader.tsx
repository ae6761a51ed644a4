/*
 * Shows the person's picture and lets signed-in users change or remove it. Cropping hides the
 * profile dialog without unmounting it, and onSaveCroppedImage makes it visible again.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { showErrorToast, showSuccessToast } from '#ui-kit/toasts.tsx';
import { AvatarUploader } from '../AvatarUploader/AvatarUploader.tsx';
import styles from './UserAvatarWithUploader.module.css';

export const UserAvatarWithUploader = observer(({ userName }: { userName: string }) => {
  const { t } = useTranslation();
  const { authStore, userStore, uiStore, roomStore, participantStore } = useStores();
  // A name being typed counts at once. Only spaces, such as "  ", trim to nothing and fall back to
  // the saved name.
  const name = userName.trim() || userStore.username;
  if (!name) return null;

  // Null removes the picture. The outcome is read from the store's error after the wait, before
  // anything is announced.
  const change = async (address: string | null) => {
    await (address ? userStore.updateUser({ image: address }) : userStore.removeUserAvatar());
    if (userStore.userUpdatingError) {
      showErrorToast(t('userProfile.failedToUpdateProfile'));
      return;
    }
    // Within a space the participant's picture is updated too, but the success message doesn't
    // wait for it.
    if (roomStore.spaceId) void participantStore.updateImage(address);
    showSuccessToast(t(address ? 'userProfile.profilePhotoChanged' : 'userProfile.profilePhotoRemoved'));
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
      onGetPublicUrl={(address) => void change(address)}
      onRemoveImage={() => void change(null)}
    />
  );
});
