import { useEffect, useState } from 'react';
import type { PollForm } from '#modules/Polls/polls.ts';

const durations: Record<string, number> = { fiveMinutes: 5 * 60_000 };

/** The service ends a poll within a moment. One that still runs after so many more seconds shows that this clock is wrong. */
const GRACE_SECONDS = 10;

/** Until a running poll ends by itself; null for one that does not, in the first moment, and where nobody can tell. */
export function useSecondsLeft({ autoStopDuration = 'off', startedAt }: PollForm, isActive: boolean): number | null {
  const [secondsLeft, setSecondsLeft] = useState<number | null>(null);
  const duration = isActive && startedAt ? durations[autoStopDuration] : undefined;
  useEffect(() => {
    if (!duration) return undefined;
    const end = Date.parse(startedAt!) + duration;
    const timer = setInterval(() => setSecondsLeft(Math.floor((end - Date.now()) / 1000)), 500);
    return () => clearInterval(timer);
  }, [duration, startedAt]);
  return duration && secondsLeft !== null && secondsLeft > -GRACE_SECONDS ? secondsLeft : null;
}
