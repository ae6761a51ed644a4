import { useEffect } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { dismissToast } from '#ui-kit/toasts.tsx';
import { showTimeLimitWarning, TIME_LIMIT_TOAST } from '../../Toasts/TimeLimitWarning/showTimeLimitWarning.tsx';

/** Counts the last minutes of a call that may not go on for ever. */
export function useTimeLimitWarning() {
  const { callLimit } = useStores().roomStore.calls;
  useObserved(
    () => callLimit.warning,
    (warning) => (warning ? showTimeLimitWarning(warning) : dismissToast(TIME_LIMIT_TOAST)),
    { atOnce: true },
  );
  useEffect(() => () => dismissToast(TIME_LIMIT_TOAST), []);
}
