import { useEffect, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';

/** How far the effects kit has loaded what it needs for the preview, in percent. For components that observe. */
export function useEffectsModelsLoading() {
  const { cameraPreviewTrack } = useStores().participantStore;
  const [progress, setProgress] = useState(100);

  useEffect(() => {
    if (!cameraPreviewTrack) return;
    const timer = setInterval(() => {
      const { modelsLoadProgress = 1 } = cameraPreviewTrack;
      setProgress(modelsLoadProgress * 100);
      if (modelsLoadProgress >= 1) clearInterval(timer);
    }, 100);
    return () => clearInterval(timer);
  }, [cameraPreviewTrack]);

  return { isReady: progress >= 100, progress };
}
