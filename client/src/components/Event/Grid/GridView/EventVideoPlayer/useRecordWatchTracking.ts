/*
 * Ties a watch tracker to the video element that a component hands over through the returned ref
 * callback. The tracker is created with the first element, detached when the element goes away and
 * used again for the next one. Who watches what is looked up in the stores through a function, so
 * the tracker can ask again as they fill.
 */
import { useCallback, useEffect, useRef } from 'react';
import type { RecordWatchIdentity } from '#modules/Event/RecordWatch/recordWatch.ts';
import { RecordWatchTracker } from '#modules/Event/RecordWatch/RecordWatchTracker.ts';
import type { RootStore } from '#modules/Root/RootStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Reports what is watched in the video element that it is given. For components that observe. */
export function useRecordWatchTracking() {
  const { eventStore, rootStore } = useStores();
  const tracker = useRef<RecordWatchTracker>(null);

  const setVideoElement = useCallback(
    (element: HTMLVideoElement | null) => {
      if (element) {
        tracker.current ??= new RecordWatchTracker({ getIdentity: () => getIdentity(rootStore) });
        tracker.current.attach(element);
      } else tracker.current?.detach();
    },
    [rootStore],
  );

  const { isKinescopeVideo } = eventStore;
  // The Kinescope player hands over no element, so this log entry is the only trace of such a
  // viewing here.
  useEffect(() => {
    if (!isKinescopeVideo) return;
    logger.info('RecordWatchTracking: unsupported video source, tracking is disabled', {
      case: 'recordWatch.unsupportedSource',
      source: eventStore.joinResult?.source,
      recordId: eventStore.timeline?.recordId,
    });
  }, [eventStore, isKinescopeVideo]);
  return { setVideoElement };
}

/** Null while it is not known who watches what; of a preview nothing is reported. */
function getIdentity({ eventStore, metrics }: RootStore): RecordWatchIdentity | null {
  const { joinResult, playbackEvent, spaceId } = eventStore;
  const { recordId, accountId, project, id: playbackEventSessionId } = joinResult ?? {};
  // participantId is taken out by name so that the spread below does not carry it into the report.
  const { clientUniqueId, participantId: _, ...person } = metrics.getUserInfo();
  // One missing id is enough for null; an empty string counts as missing too.
  if (!recordId || !spaceId || !clientUniqueId || !project || !accountId) return null;
  const record = { accountId, project, recordId, spaceId, clientUniqueId };
  return { ...record, ...person, playbackEventId: playbackEvent?.id, playbackEventSessionId };
}
