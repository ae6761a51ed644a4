import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { useTimeout } from './useTimer.ts';

type Stage = 'idle' | 'delay' | 'visible';

/**
 * Shows a loader only for waits longer than the delay: call `resetLoader` when a load starts and `cancelLoader` when it
 * ends. `isDelayActive` lets a screen hide stale content before the loader comes.
 */
export function useDelayedLoader(delay = 200, startNow = true) {
  const [stage, setStage] = useState<Stage>(startNow ? 'delay' : 'idle');
  const [start, stop] = useTimeout(
    useCallback(() => setStage('visible'), []),
    delay,
  );

  const resetLoader = useCallback(() => {
    setStage('delay');
    start();
  }, [start]);

  const cancelLoader = useCallback(() => {
    setStage('idle');
    stop();
  }, [stop]);

  const startWhenShown = useEffectEvent(() => {
    if (startNow) start();
  });
  useEffect(() => startWhenShown(), []);

  return { isLoaderVisible: stage === 'visible', isDelayActive: stage === 'delay', resetLoader, cancelLoader };
}
