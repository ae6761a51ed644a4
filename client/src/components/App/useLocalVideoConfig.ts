import { useEffect, useState } from 'react';
import { useFeatureValue } from '../../hooks/useFeatureFlag.ts';
import { useLocalFeatureToggle } from '../../hooks/useLocalFeatureToggle.ts';
import { useStores } from '../../modules/Root/StoresContext.ts';
import { VIDEO_CONFIG_STORAGE_KEY } from '../../modules/Shared/constants.ts';
import { getLocalStorageItem, setLocalStorageItem, setSessionStorageItem } from '../../modules/Shared/storage.ts';
import { LocalFeatureToggles } from '../../modules/Shared/ui.ts';
import type { VideoConfig } from '../../modules/VideoConfig/VideoConfigStore.ts';

/** How this client's video is encoded: by the service's flags, or as a developer has written it into local storage. */
export function useLocalVideoConfig() {
  const { roomStore, participantStore } = useStores();
  const { videoConfigStore } = participantStore;
  const isLocal = useLocalFeatureToggle(LocalFeatureToggles.LocalVideoConfig);
  const [stored] = useState(() => getLocalStorageItem<VideoConfig>(VIDEO_CONFIG_STORAGE_KEY));
  const mediaConfig = useFeatureValue('mediaConfig');
  const codec = useFeatureValue('preferredVideoCodec');

  useEffect(() => setSessionStorageItem('mediaConfig', mediaConfig), [mediaConfig]);

  useEffect(() => {
    if (codec === 'vp8' || codec === 'vp9') videoConfigStore.setPreferredCodec(codec);
  }, [codec, videoConfigStore]);

  useEffect(() => {
    const { type } = roomStore;
    // Something for the developer to start from.
    if (isLocal && !stored && type)
      setLocalStorageItem(VIDEO_CONFIG_STORAGE_KEY, videoConfigStore.getVideoConfig(type));
  }, [isLocal, stored, roomStore, videoConfigStore]);

  useEffect(() => {
    const { type } = roomStore;
    if (!type) return;
    if (isLocal && stored) console.log("You're working with local storage video config", stored);
    videoConfigStore.setVideoConfig(isLocal && stored ? stored : videoConfigStore.getVideoConfig(type));
  }, [isLocal, mediaConfig, stored, roomStore, videoConfigStore]);
}
