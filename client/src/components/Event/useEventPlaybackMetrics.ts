/*
 * Reports two things about an event: the time spent watching it and the fact that it was opened.
 * Both hooks wait until the event's info is fetched, and the first waits for the join as well.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Measures how long somebody watches. For components that observe. */
export function useEventPlaybackMetrics({ enabled }: { enabled: boolean }) {
  const { eventStore, rootStore } = useStores();
  const { metrics } = rootStore;
  const isWatching = enabled && eventStore.isEventInfoFetched && eventStore.isEventJoined;
  useEffect(() => {
    if (!isWatching) return;
    metrics.trackJoinEvent();
    metrics.start();
  }, [metrics, isWatching]);
  // Kept apart from the effect above: it stops the metrics on unmount, not whenever isWatching
  // changes.
  useEffect(() => () => metrics.stop(), [metrics]);
}

/** Counts each event once that was opened, and by whom. For components that observe. */
export function useRecordingPlaybackMetric(isEnabled: boolean) {
  const { authStore, eventStore, rootStore, spaceStore, userStore } = useStores();
  const countedId = useRef('');
  // Reads the role and plan at the moment of counting, so a later change of either doesn't trigger
  // another count.
  const count = useEffectEvent((id: string) => {
    // The ref outlives re-renders, so a repeated run for the same id ends here.
    if (countedId.current === id) return;
    countedId.current = id;
    const { isUser } = authStore;
    const role = spaceStore.isSpaceOwner ? 'owner' : 'non_owner';
    try {
      rootStore.metrics.marketing.trackRecordingPlayback(
        isUser ? 'authorized' : 'guest',
        isUser ? role : undefined,
        (isUser && userStore.planAlias) || undefined,
      );
    } catch (error) {
      logger.error('Event: Failed to track playback metrics', { error });
    }
  });
  const openedId = isEnabled && eventStore.isEventInfoFetched ? eventStore.id : '';
  useEffect(() => {
    if (openedId) count(openedId);
  }, [openedId]);
}
