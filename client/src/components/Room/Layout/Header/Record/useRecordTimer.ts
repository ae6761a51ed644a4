import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { useObserved } from '#hooks/useObserved.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { formatDuration } from '#shared/dates.ts';
import { useTimer } from '#ui-kit/hooks/useTimer.ts';

/** How long the recording is: what the service last said, and the time since then. */
export function useRecordTimer(shouldLoad: boolean): string {
  const { recordStore, roomStore } = useStores();
  const { cloudRoomRecorder: recorder } = recordStore;
  const [now, setNow] = useState(Date.now);
  const [start, stop] = useTimer(
    useCallback(() => setNow(Date.now()), []),
    TICK_MS,
  );

  const load = useEffectEvent(() => {
    const { id: roomId, spaceId } = roomStore;
    if (shouldLoad && roomId && spaceId) void recorder.loadCurrentRecord({ roomId, spaceId }, true);
  });
  useEffect(() => load(), []);

  useObserved(
    () => recordStore.isRecording,
    () => {
      if (recorder.isRecording) start();
      else stop();
    },
    { atOnce: true },
  );
  const sinceUpdate = recorder.isRecording ? Math.max(now - recorder.lastStatusUpdateAt, 0) : 0;
  return formatRecordTime(recorder.startedAt, recorder.duration, sinceUpdate);
}

const TICK_MS = 1000;

/** "00:05:09". Until the service tells a length the time since the start has to do. */
export function formatRecordTime(startedAt?: number, duration = 0, ticks = 0): string {
  if (!startedAt) return formatDuration(0);
  return formatDuration(duration < 100 ? Math.max(Date.now() - startedAt, 0) : duration + ticks);
}
