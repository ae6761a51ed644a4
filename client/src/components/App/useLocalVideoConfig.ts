import { useEffect } from 'react';
import { useFeatureValue } from '#hooks/useFeatureFlag.ts';
import { useLocalFeatureToggle } from '#hooks/useLocalFeatureToggle.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { VIDEO_CONFIG_STORAGE_KEY } from '#shared/constants.ts';
import { getLocalStorageItem, setLocalStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { LocalFeatureToggles } from '#shared/ui.ts';
import type { VideoConfig } from '#modules/VideoConfig/VideoConfigStore.ts';

/** How this client's video is encoded: by the service's flags, or as a developer has written it into local storage. */
export function useLocalVideoConfig() {
  const { roomStore, participantStore } = useStores();
  const { videoConfigStore } = participantStore;
  const isLocal = useLocalFeatureToggle(LocalFeatureToggles.LocalVideoConfig);
  const mediaConfig = useFeatureValue('mediaConfig');
  const codec = useFeatureValue('preferredVideoCodec');

  useEffect(() => setSessionStorageItem('mediaConfig', mediaConfig), [mediaConfig]);

  useEffect(() => {
    if (codec === 'vp8' || codec === 'vp9') videoConfigStore.setPreferredCodec(codec);
  }, [codec, videoConfigStore]);

  useEffect(() => {
    const { type } = roomStore;
    // Something for the developer to start from.
    if (isLocal && !getStoredConfig() && type)
      setLocalStorageItem(VIDEO_CONFIG_STORAGE_KEY, videoConfigStore.getVideoConfig(type));
  }, [isLocal, roomStore, videoConfigStore]);

  useEffect(() => {
    const { type } = roomStore;
    if (!type) return;
    const stored = isLocal ? getStoredConfig() : null;
    if (stored) console.log("You're working with local storage video config", stored);
    videoConfigStore.setVideoConfig(stored ?? videoConfigStore.getVideoConfig(type));
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- the store reads the flag where it was put above
  }, [isLocal, mediaConfig, roomStore, videoConfigStore]);
}

/** Read anew each time: the developer edits it while the page lives. */
const getStoredConfig = () => getLocalStorageItem<VideoConfig>(VIDEO_CONFIG_STORAGE_KEY);
