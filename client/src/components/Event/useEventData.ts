import { useEffect, useEffectEvent } from 'react';
import { useVenue } from '#hooks/useVenue.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { eventVenue } from '#modules/Ui/venue.ts';

interface EventAddress {
  /** The page is the chat in a window of its own, which the page of the event drives. */
  isChatPopup?: boolean;
  /** Of the event, or of the show that is previewed. */
  id?: string;
  alias?: string;
  isPreview?: boolean;
  spaceId?: string;
}

/** Loads the event of the page's address and runs its replay. For components that observe. */
export function useEventData({ isChatPopup = false, id, alias, isPreview = false, spaceId }: EventAddress) {
  const { authStore, eventStore, paymentStore, uiStore } = useStores();
  const { isEventInfoFetched, isEventJoined, spaceId: eventSpaceId } = eventStore;
  const { isAuthenticated } = authStore;
  useVenue(eventVenue);

  // The order counts: what is loaded depends on what the first ones set.
  const reset = useEffectEvent(() => {
    if (id) eventStore.resetStore();
  });
  useEffect(() => reset(), []);
  useEffect(() => eventStore.setIsPreview(isPreview), [eventStore, isPreview]);
  useEffect(() => eventStore.setIsJoinByAlias(Boolean(alias)), [eventStore, alias]);
  useEffect(() => {
    if (isAuthenticated && (id || alias)) void eventStore.fetchInfo({ id, alias }, spaceId);
  }, [eventStore, isAuthenticated, id, alias, spaceId]);

  useEffect(() => {
    if (!isEventInfoFetched) return;
    // The chat asks for it again.
    eventStore.fetchSpaceInfo().catch((error: unknown) => logger.error('Event: failed to load space', { error }));
    const timeline = eventStore.isPreview
      ? eventStore.fetchPlaybackTimeline()
      : eventStore.fetchPlaybackEventTimeline();
    timeline.catch((error: unknown) => {
      logger.error('Event: failed to load timeline', { error });
      // Nobody can join without it.
      uiStore.showErrorPage();
    });
  }, [eventStore, uiStore, isEventInfoFetched]);

  useEffect(() => {
    if (isEventJoined) eventStore.startEventLoop();
  }, [eventStore, isEventJoined]);
  useEffect(
    () => () => {
      eventStore.stopEventLoop();
      eventStore.setIsSlotFullScreen(false);
      // By an event in the store other pages would take themselves for its page.
      eventStore.resetStore();
    },
    [eventStore],
  );

  useEffect(() => {
    if (!isChatPopup && eventSpaceId) void paymentStore.setCurrentPlanBySpace(eventSpaceId);
  }, [paymentStore, isChatPopup, eventSpaceId]);
  const isWhiteLabel = Boolean(paymentStore.currentPlan?.features.whiteLabel);
  useEffect(() => {
    if (!isChatPopup) eventStore.setIsWhiteLabel(isWhiteLabel);
  }, [eventStore, isChatPopup, isWhiteLabel]);
}
