import { useCallback, useEffect, useState } from 'react';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';

const HIDE_AFTER_MS = 5000;

/** Where nothing hovers, a tap shows the controls over the video for a while. */
export function useSlotControls() {
  const [isSlotControlsVisible, setVisible] = useState(false);
  const toggleSlotControls = useCallback(() => setVisible((wasVisible) => !wasVisible), []);
  const [start, stop] = useTimeout(
    useCallback(() => setVisible(false), []),
    HIDE_AFTER_MS,
  );
  useEffect(() => {
    if (isSlotControlsVisible) start();
    return stop;
  }, [isSlotControlsVisible, start, stop]);
  return { toggleSlotControls, isSlotControlsVisible };
}
