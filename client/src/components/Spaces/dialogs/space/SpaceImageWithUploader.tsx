/*
 * Shows the logo of a space and, where the plan allows it and no save is running, lets the person
 * replace or remove it. A chosen file goes through the cropper of the UI store and is uploaded,
 * and its public address is handed to the parent. The parent is also told when an upload begins
 * and when it ends or fails, so that it can hold back saving meanwhile.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SpaceInfo } from '#modules/Api/records.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { ImageUploader } from '../../../AvatarUploader/ImageUploader.tsx';
import { useSignFile } from '../../../AvatarUploader/useSignFile.ts';
import styles from './EditSpace.module.css';

interface SpaceImageWithUploaderProps {
  space: SpaceInfo;
  /**
   * Receives an empty string when the image is removed, which brings back the logo of the theme.
   */
  setLogo(address: string): void;
  /** A chosen logo is on its way, or no more. */
  onUpload(isUploading: boolean): void;
  isSaving: boolean;
}

/** The space's logo, or the brand's where it has none. Some plans allow another one. */
export const SpaceImageWithUploader = ({ space, setLogo, onUpload, isSaving }: SpaceImageWithUploaderProps) => {
  const { t } = useTranslation();
  const { LogoMax } = useTheme();
  const { uiStore } = useStores();
  const isLogoAllowed = useIsLogoAllowed(space.id);
  const signFile = useSignFile('avatars');
  const startUpload = async (file: File) => {
    // Announced before the signing request, so that the time spent waiting for the signature
    // counts as uploading too.
    onUpload(true);
    try {
      return await signFile(file);
    } catch (error) {
      // A failed signature means no address will come, and the parent would wait for it with
      // saving blocked.
      onUpload(false);
      // Thrown on, so that the uploader learns of the failure as well.
      throw error;
    }
  };
  return (
    <div className={styles.logo}>
      {space.logo ? <img src={space.logo} alt="" /> : <LogoMax alt="" />}
      {isLogoAllowed && !isSaving && (
        <ImageUploader
          id="image-selector"
          hasImage={Boolean(space.logo)}
          signFile={startUpload}
          preprocessImage={({ type }) => uiStore.preprocessImage(type)}
          onFileLoaded={(address) => uiStore.openSpaceLogoCropper(address)}
          onPreprocessComplete={() => uiStore.setIsSpaceEditDialogShown(true)}
          onPublicUrl={(address) => {
            onUpload(false);
            // This changes only the parent's copy. The space itself gets the logo when the form is
            // saved.
            setLogo(address);
          }}
          onError={() => {
            onUpload(false);
            showErrorToast(t('admin.assets.uploadFail'));
          }}
          onRemoveImage={() => setLogo('')}
        />
      )}
    </div>
  );
};

/** A space that is still to be made will have the person's own plan. */
function useIsLogoAllowed(spaceId: string) {
  const { paymentStore } = useStores();
  // Starts as not allowed, so the uploader does not appear before the plan is known. A missing
  // plan counts as not allowed too.
  const [isAllowed, setAllowed] = useState(false);
  useEffect(() => {
    // Belongs to one run of the effect. An answer for an earlier space that arrives late finds it
    // false and cannot overwrite the answer for the present one.
    let isWanted = true;
    void paymentStore.getCurrentPlan(spaceId).then((plan) => {
      if (isWanted) setAllowed(plan?.features.customSpaceLogo === true);
    });
    return () => void (isWanted = false);
  }, [paymentStore, spaceId]);
  return isAllowed;
}
