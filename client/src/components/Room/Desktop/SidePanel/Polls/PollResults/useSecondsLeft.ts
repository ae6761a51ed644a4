import { useEffect, useState } from 'react';
import type { PollForm } from '#modules/Polls/polls.ts';

const durations: Record<string, number> = { fiveMinutes: 5 * 60_000 };

/** Until a running poll ends by itself; null for one that does not, and in the first moment. */
export function useSecondsLeft({ autoStopDuration = 'off', startedAt }: PollForm, isActive: boolean): number | null {
  const [secondsLeft, setSecondsLeft] = useState<number | null>(null);
  const duration = isActive && startedAt ? durations[autoStopDuration] : undefined;
  useEffect(() => {
    if (!duration) return undefined;
    const end = Date.parse(startedAt!) + duration;
    const timer = setInterval(() => setSecondsLeft(Math.floor((end - Date.now()) / 1000)), 500);
    return () => clearInterval(timer);
  }, [duration, startedAt]);
  return duration ? secondsLeft : null;
}
