/*
 * Shows the pictures or the videos that can stand behind the person, as tiles of which the chosen
 * one is marked. Own files come from the user's settings, the common ones are built from the base
 * address of the static files. A click on a tile writes its address into the effects form, and an
 * uploaded picture is added to the settings as well.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { type BackgroundKind, getDefaultBackgroundUrls, getThumbnailUrl } from '#modules/Effects/effectsAssets.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { useEffectField } from '../useEffectField.ts';
import styles from './pickers.module.css';
import { PictureTile } from './PictureTile.tsx';
import { UploadButton } from './UploadButton.tsx';
import { useOnlineRecoveryKey } from './useOnlineRecoveryKey.ts';
import { useStaticFilesBaseUrl } from './useStaticFilesBaseUrl.ts';

/** The person's own backgrounds, then those that everybody has. */
export const BackgroundFilePicker = observer(({ fileType }: { fileType: BackgroundKind }) => {
  const { t } = useTranslation();
  const { userSettings } = useStores().participantStore;
  const background = useEffectField<string>('background');
  const color = useEffectField<number>('backgroundColor');
  const recoveryKey = useOnlineRecoveryKey();
  const baseUrl = useStaticFilesBaseUrl();
  // Null means that the base address is not there yet, and the common backgrounds cannot be built
  // without it. An empty string would pass, hence the strict comparison.
  if (baseUrl === null) return null;

  const isImage = fileType === 'image';
  const own = (isImage ? userSettings.backgroundBlurImages : userSettings.backgroundBlurVideos) ?? [];
  // A new key changes the address, so the browser asks again for thumbnails that failed while
  // offline: a key of 3 adds "?r=3". Only the thumbnail gets it; the url is what the form stores
  // and compares, and must stay as it is.
  const retry = recoveryKey ? `?r=${recoveryKey}` : '';
  const tiles = [
    ...own.map((url) => ({ url, thumbnail: url })),
    ...getDefaultBackgroundUrls(fileType, baseUrl).map((url) => ({ url, thumbnail: getThumbnailUrl(url) + retry })),
  ];

  // The colour is emptied first, so that the chosen file is the only background left in the form.
  const choose = (url: string) => {
    color.reset();
    background.setValue(url);
  };
  const takeUploaded = (url: string) => {
    background.setValue(url);
    // The upload button is drawn for images only, so the own list here is the one of images. An
    // address already in it is not added again, since the tiles use the address as their key.
    if (!own.includes(url)) userSettings.setBackgroundBlurImages([url, ...own]);
  };

  const heading = t(isImage ? 'admin.videoEffects.pickImage' : 'admin.videoEffects.pickVideo');
  return (
    <div className={styles.picker}>
      <FigmaTypography size="label-text-medium">{heading}</FigmaTypography>
      <div className={styles.tiles}>
        {isImage && <UploadButton fileType="image" onUploadFinish={takeUploaded} />}
        {tiles.map(({ url, thumbnail }, index) => (
          <PictureTile
            key={url}
            label={`${heading} ${index + 1}`}
            picture={thumbnail}
            isCurrent={url === background.storedValue}
            onClick={() => choose(url)}
          />
        ))}
      </div>
    </div>
  );
});
