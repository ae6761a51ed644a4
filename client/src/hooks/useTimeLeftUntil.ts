/*
 * Counts down to a moment by reading the clock every 100 ms, so a late tick delays the display but
 * adds no drift.
 */
import { useEffect, useEffectEvent, useState } from 'react';

/** The minutes and seconds until a moment, in two digits each; hours are left out. */
export function useTimeLeftUntil(endTime: Date | number, onEnd?: () => void) {
  // As a number, the same moment in a new Date object does not restart the interval.
  const end = endTime.valueOf();
  const [time, setTime] = useState('00:00');

  // Reads the latest onEnd without making it a dependency of the effect.
  const finish = useEffectEvent(() => onEnd?.());
  useEffect(() => {
    const timer = setInterval(() => {
      const left = Math.max(0, end - Date.now());
      setTime(formatLeft(left));
      if (left > 0) return;
      clearInterval(timer);
      finish();
    }, 100);
    return () => clearInterval(timer);
  }, [end]);

  const [minutes, seconds] = time.split(':') as [string, string];
  return { minutes, seconds };
}

/**
 * Whole hours drop out: 3,725,000 ms is 3725 s, 62 minutes and 5 seconds, which gives "02:05".
 */
function formatLeft(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000);
  return [Math.floor(seconds / 60) % 60, seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
}
