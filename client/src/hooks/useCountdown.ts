/*
 * Derives the time from the clock at each tick, so late ticks don't add up to an error. `start`
 * sets the start time, which makes the effect run a timer. `stop` or the end of the duration sets
 * it back to null, which clears the timer.
 */
import { useEffect, useEffectEvent, useState } from 'react';

/** Counts the time down, or up without a duration. The remaining time is null while it does not run. */
export function useCountdown(onComplete: () => void, durationMs = 0, tickMs = 1000) {
  const [startedAt, setStartedAt] = useState<number | null>(null);
  const [shownMs, setShownMs] = useState(0);

  // A new callback on each render thus doesn't restart the timer.
  const complete = useEffectEvent(onComplete);
  useEffect(() => {
    if (startedAt === null) return undefined;
    const timer = setInterval(() => {
      const elapsed = Date.now() - startedAt;
      // After 3000 ms a duration of 10000 gives 7000, and no duration gives 3000.
      const value = durationMs ? durationMs - elapsed : elapsed;
      if (value > 0) {
        setShownMs(value);
        return;
      }
      setStartedAt(null);
      // Reached only when the time has run out; `stop` doesn't call it.
      complete();
    }, tickMs);
    return () => clearInterval(timer);
  }, [startedAt, durationMs, tickMs]);

  return {
    start: () => {
      setStartedAt(Date.now());
      setShownMs(durationMs);
    },
    stop: () => setStartedAt(null),
    remaining: startedAt === null ? null : split(shownMs),
  };
}

function split(milliseconds: number) {
  // Rounding comes before the split, so 59,700 ms is 1:00 and not 0:60.
  const seconds = Math.round(milliseconds / 1000);
  return { minutes: Math.floor(seconds / 60), seconds: seconds % 60 };
}
