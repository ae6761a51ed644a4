/*
 * Returns a memoised callback that passes the username to the participant store, sets the flags of
 * a test viewer and then asks the event store to join. Errors thrown within the try block are
 * logged and turned into a text in the event store, so a caller has nothing to catch and reads the
 * result from the store.
 */
import { useCallback } from 'react';
import { getErrorText } from '#modules/Api/apiErrors.ts';
import type { EventStore } from '#modules/Event/EventStore.ts';
import type { ParticipantStore } from '#modules/Participant/ParticipantStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';

/** Joins the event of the page. It never rejects: the page shows what went wrong. */
export function useEventJoinHandler() {
  const { eventStore, participantStore, userStore } = useStores();
  return useCallback(
    async (username: string) => {
      if (username) void participantStore.updateUsername(username);
      // Names such as D-1234 are our own test viewers.
      const isDrone = /^D-.{4}$/.test(username);
      if (isDrone) {
        participantStore.setIsDrone(true);
        participantStore.setIsNoChat(true);
      }
      const { spaceId } = eventStore;
      const context = { username, isDrone, spaceId, case: 'useEventJoinHandler:joinEvent' };
      logger.info('Join event', { ...context, state: 'starting', image: userStore.image });
      try {
        refuseUnknown(eventStore, participantStore);
        await eventStore.joinParticipant(participantStore);
        // A resolved promise alone is no success: the store's own flag decides whether one is
        // logged.
        if (eventStore.isEventJoined) logger.info('Joined event', { ...context, state: 'success' });
      } catch (error) {
        logger.error('Event: Failed to join event', { error, case: context.case });
        eventStore.setJoinError(getErrorText(error));
      }
    },
    [eventStore, participantStore, userStore],
  );
}

/**
 * Throws at the first value that is missing, null or empty. It runs inside the caller's try block,
 * so the reason reaches the same catch as a failed join, and joinParticipant isn't called.
 */
function refuseUnknown({ isEventInfoFetched, id, spaceId }: EventStore, { clientUniqueId }: ParticipantStore) {
  if (!clientUniqueId) throw new Error('ClientUniqueId info is not defined');
  if (!isEventInfoFetched) throw new Error('Event info is not loaded');
  if (!id) throw new Error('Event id is unknown');
  if (!spaceId) throw new Error('Event spaceId is unknown');
}
