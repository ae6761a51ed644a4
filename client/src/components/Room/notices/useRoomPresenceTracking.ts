/*
 * Reports a visit to the room to the metrics and the quality reporter. Mounting reports the
 * navigation, joining starts the metrics and the one-minute timer, and unmounting stops the
 * metrics.
 */
import { useEffect, useEffectEvent } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getQueryParam } from '#shared/urlQueryService.ts';
import { qosReporter } from '#modules/Telemetry/QosReporter.ts';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';
import { useObserved } from '#hooks/useObserved.ts';

/** Counts who enters the room, who is still there a minute later, and moderators who leave. */
export function useRoomPresenceTracking(roomAlias: string) {
  const { participantStore, rootStore, roomStore } = useStores();
  const { metrics } = rootStore;

  const arrive = useEffectEvent(() => {
    if (roomAlias) qosReporter.reportRoomNavigation(roomAlias);
  });
  useEffect(() => arrive(), []);
  useObserved(
    () => roomStore.isRoomReJoining,
    (isRejoining) => isRejoining && qosReporter.reportRoomReJoinAttempt(),
  );

  // The session tag is read from the address when the minute is over, not on joining. A missing
  // tag is sent as an empty string.
  const [startPresence] = useTimeout(
    () => metrics.marketing.trackRoomPresence(roomAlias, getQueryParam('sessionTag') ?? ''),
    60_000,
  );

  useObserved(
    () => roomStore.isRoomJoined,
    (isJoined) => {
      if (!isJoined || !roomStore.roomAlias) return;
      metrics.start();
      // A rejoin is not counted as another entry, though it does start the metrics and the timer.
      if (!roomStore.isRoomReJoining) metrics.marketing.trackEnterRoom(roomStore.roomAlias);
      startPresence();
    },
    { atOnce: true },
  );
  // The call id counts only once the room is joined. A different id while joined is reported as
  // another join.
  useObserved(
    () => (roomStore.isRoomJoined ? roomStore.calls.callId : undefined),
    (callId) => callId && metrics.trackJoinRoom(),
    { atOnce: true },
  );

  // An effect event reads the alias and the role as they are on leaving. A plain closure in the
  // effect below would keep those of the first render.
  const leave = useEffectEvent(() => {
    if (roomStore.roomAlias && participantStore.canModerateRoom) {
      metrics.marketing.trackModeratorLeavesRoom(roomStore.roomAlias);
    }
    metrics.stop();
  });
  useEffect(() => () => leave(), []);
}
