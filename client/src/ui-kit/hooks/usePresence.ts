import { useEffect, useState } from 'react';

/** Keeps what was hidden on the page while it leaves: "in" while visible, "out" for `exitMs` after that, then null. */
export function usePresence(isVisible: boolean, exitMs: number): 'in' | 'out' | null {
  const [wasVisible, setWasVisible] = useState(isVisible);
  const [isLeaving, setLeaving] = useState(false);
  if (isVisible !== wasVisible) {
    setWasVisible(isVisible);
    setLeaving(!isVisible);
  }

  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(() => setLeaving(false), exitMs);
    return () => clearTimeout(timer);
  }, [isLeaving, exitMs]);

  if (isVisible) return 'in';
  return isLeaving ? 'out' : null;
}
