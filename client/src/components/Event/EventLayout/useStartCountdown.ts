/*
 * Turns a start time into text renewed each second until that time comes.
 */
import { useEffect, useState } from 'react';
import { formatElapsedTime } from '#shared/dates.ts';

/** How long it is until then, as "25:00:00"; null from that moment on. */
export function useStartCountdown(start: Date | undefined): string | null {
  const [text, setText] = useState<string | null>(null);

  useEffect(() => {
    if (!start) return;
    const update = () => {
      const isAhead = Date.now() < start.getTime();
      setText(isAhead ? formatElapsedTime(start) : null);
      if (!isAhead) clearInterval(timer);
    };
    const timer = setInterval(update, 1000);
    // Fills in the text without waiting a second; `update` may clear `timer`, so that constant
    // must exist first.
    update();
    return () => {
      clearInterval(timer);
      setText(null);
    };
  }, [start]);

  return text;
}
