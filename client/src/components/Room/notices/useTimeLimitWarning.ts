import { useEffect } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { showTimeLimitWarning } from '../../Toasts/TimeLimitWarning/showTimeLimitWarning.tsx';
import { dismissNamedToast, showNamedToast } from './namedToasts.ts';

const notice = 'toast_call_time_limit';

/** Counts the last minutes of a call that may not go on for ever. */
export function useTimeLimitWarning() {
  const { callLimit } = useStores().roomStore.calls;
  useObserved(
    () => callLimit.warning,
    (warning) => (warning ? showNamedToast(notice, () => showTimeLimitWarning(warning)) : dismissNamedToast(notice)),
    { atOnce: true },
  );
  useEffect(() => () => dismissNamedToast(notice), []);
}
