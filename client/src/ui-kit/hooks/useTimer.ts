import { useCallback, useEffect, useRef } from 'react';

type Timer = ReturnType<typeof setTimeout>;

/**
 * One timer of a component: how to start it (again), how to stop it, and a reference to its handle, null while none runs. It runs
 * with the callback and delay of the drawing that started it and stops when the component goes.
 */
export function useTimer(callback: () => void, delay: number, kind: 'interval' | 'timeout' = 'interval') {
  const timer = useRef<Timer | null>(null);

  const stop = useCallback(() => {
    // Browsers keep both kinds of timers in one list.
    if (timer.current !== null) clearTimeout(timer.current);
    timer.current = null;
  }, []);

  const start = useCallback(() => {
    stop();
    timer.current = kind === 'interval' ? setInterval(callback, delay) : setTimeout(callback, delay);
  }, [stop, callback, delay, kind]);

  useEffect(() => stop, [stop]);

  return [start, stop, timer] as const;
}

export const useTimeout = (callback: () => void, delay: number) => useTimer(callback, delay, 'timeout');
