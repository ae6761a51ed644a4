import { useEffect, useEffectEvent } from 'react';
import { getLocalStorageItem } from '#shared/storage.ts';

/** Runs at once and then as often as developers want their figures, while it is enabled. */
export function useStatsPolling(refresh: () => void, isEnabled = true) {
  const run = useEffectEvent(refresh);
  const intervalMs = getStatsIntervalMs();
  useEffect(() => {
    if (!isEnabled) return;
    run();
    const timer = setInterval(() => run(), intervalMs);
    return () => clearInterval(timer);
  }, [isEnabled, intervalMs]);
}

export function getStatsIntervalMs(): number {
  const chosen = getLocalStorageItem('qosPrintConnectionScoresInterval');
  return typeof chosen === 'number' && Number.isFinite(chosen) && chosen > 0 ? chosen : 1000;
}
