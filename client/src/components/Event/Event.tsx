import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useParams } from 'react-router';
import { usePageFullScreen } from '#hooks/usePageFullScreen.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { SpaceRole } from '#shared/roles.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { ZIndex } from '#ui-kit/constants.ts';
import { useDelayedLoader } from '#ui-kit/hooks/useDelayedLoader.ts';
import { useReactionsAnimator } from '../Room/reactions/useReactionsAnimator.ts';
import { useConnectionStatsHotkey } from '../Room/useConnectionStatsHotkey.ts';
import { usePipHotkey } from '../Room/usePipHotkey.ts';
import { UnsupportedBrowser } from '../App/UnsupportedBrowser/UnsupportedBrowser.tsx';
import styles from './Event.module.css';
import { EventLayout } from './EventLayout/EventLayout.tsx';
import { SidePanel } from './SidePanel/SidePanel.tsx';
import { useEventData } from './useEventData.ts';
import { useEventExit } from './useEventExit.ts';
import { useEventPlaybackMetrics, useRecordingPlaybackMetric } from './useEventPlaybackMetrics.ts';

/** A recorded event, as its viewers watch it together, or as those preview it who prepare it. */
export default function Event({ isPreview = false }: EventProps) {
  const { eventId, playbackId, eventAlias } = useParams();
  // Another event begins as if the page had just opened.
  return <EventPage key={eventId ?? playbackId ?? eventAlias} isPreview={isPreview} />;
}

interface EventProps {
  isPreview?: boolean;
}

const EventPage = observer(({ isPreview = false }: EventProps) => {
  const { eventId, playbackId, spaceId, eventAlias: alias } = useParams();
  const { isEventInfoFetched, isTimelineFetched } = useStores().eventStore;
  useForgottenRoom();
  useConnectionStatsHotkey();
  usePipHotkey();
  usePageFullScreen();
  useEventPlaybackMetrics({ enabled: !isPreview });
  const { isLoaderVisible } = useDelayedLoader();
  useEventData({ id: eventId ?? playbackId, alias, isPreview, spaceId });
  useReactionsAnimator();
  useRecordingPlaybackMetric(!isPreview);
  useEventExit({ isPreview, spaceId });
  useModeration();

  return (
    <main className={styles.page}>
      <UnsupportedBrowser>
        <EventLayout>
          <SidePanel />
        </EventLayout>
        {isLoaderVisible && !isEventInfoFetched && !isTimelineFetched && (
          <div className={styles.loader} style={{ zIndex: ZIndex.MAX }}>
            <Loader size={80} />
          </div>
        )}
      </UnsupportedBrowser>
    </main>
  );
});

/**
 * The bar under an event is that of a call: what is still known of an earlier one would stand there too. A leave under way
 * needs to know its room until it is done.
 */
function useForgottenRoom() {
  const { roomStore, uiStore } = useStores();
  useEffect(
    () =>
      when(
        () => !uiStore.isLeavingRoom,
        () => roomStore.forgetRoom(),
      ),
    [roomStore, uiStore],
  );
}

/** Who leads the space of the event may pause and seek, whatever the person may do in the space of an earlier page. */
function useModeration() {
  const { eventStore, participantStore, spaceStore } = useStores();
  // Until the event's own space is loaded, that of an earlier page stands there.
  const mayModerate = spaceStore.isSpaceAdmin && spaceStore.space?.id === eventStore.spaceId;
  useEffect(() => {
    participantStore.setCanModerateSpace(mayModerate ? SpaceRole.Moderator : SpaceRole.User);
  }, [mayModerate, participantStore]);
}
