/*
 * Shows the page with the sessions of one playback: a header, tabs for running, coming and
 * completed ones, a sort button and the list. It waits until the space from the address is the
 * open one, then mounts a card that loads the playback's store and disposes of it on leaving. The
 * header, tabs and list share the store's `sessionsProvider`: the controls change its source,
 * order or dates and call `load`, and the list shows the result.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useParams } from 'react-router';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SortOrder } from '#modules/Event/PlaybackScheduleBuilder.ts';
import { playbackSessionsHolder } from '#modules/Event/playbackHolders.ts';
import type { SessionsProvider, SessionsSource } from '#modules/Event/SessionsProvider.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { timeZonesStore } from '#modules/TimeZones/TimeZonesStore.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { Tab, Tabs } from '#ui-kit/components/Tabs.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { PageLayout } from '../../PageLayout/PageLayout.tsx';
import { PageTitle } from '../../PageLayout/PageTitle/PageTitle.tsx';
import { PlaybackEventSessionsList } from './PlaybackEventSessionsList.tsx';
import styles from './PlaybackSessions.module.css';
import { SessionsHeader } from './SessionsHeader.tsx';
import { SortOrderButton } from './SortOrderButton.tsx';

/** Every time that an autowebinar runs, will run or has run. */
export default observer(function PlaybackSessions() {
  const { spaceId = '', playbackId = '' } = useParams();
  const { space } = useStores().spaceStore;
  return (
    <PageLayout spaceId={spaceId}>
      {/* Another space may still be open. */}
      {space?.id === spaceId ? <PlaybackSessionsCard key={playbackId} playbackId={playbackId} /> : <Loader centered />}
    </PageLayout>
  );
});

/**
 * Rendered with the playback id as its key, so another playback mounts a new card, and the chosen
 * sort order starts over.
 */
const PlaybackSessionsCard = observer(({ playbackId }: { playbackId: string }) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  // Taken once on mount and kept through rerenders. The cleanup of the effect below disposes of it
  // through the same holder.
  const [sessions] = useState(() => playbackSessionsHolder.getInstance());
  const { playback, sessionsProvider } = sessions;
  const language = getCurrentLanguage();

  useEffect(() => {
    sessions.load(playbackId);
    return () => playbackSessionsHolder.dispose();
  }, [sessions, playbackId]);
  useEffect(() => void timeZonesStore.setActualTimeZonesList(language), [language]);
  // Watches the store and its provider as one value, in which an error of the store comes first.
  useObserved(
    () => sessions.error || sessions.sessionsProvider?.error,
    (error) => {
      // Clearing the errors below empties the observed value, and that change needs no message.
      if (!error) return;
      // Without the autowebinar there is nothing to show.
      if (sessions.error && !sessions.playback) uiStore.showErrorPage();
      else showErrorToast(t(error));
      // Both are cleared because a store error left in place would hide a later one from the
      // provider.
      sessions.resetError();
      sessions.sessionsProvider?.resetError();
    },
  );

  // Beyond this line both are set, so the header, tabs and list take them without checks.
  if (!playback || !sessionsProvider) return <Loader centered size={48} />;
  return (
    <div className={styles.page}>
      <PageTitle title={playback.name} />
      <SessionsHeader playback={playback} provider={sessionsProvider} />
      <SessionsTabs provider={sessionsProvider} />
      <PlaybackEventSessionsList
        dataProvider={sessionsProvider}
        onDownloadAnalyticsReport={(eventId, sessionId) => void sessions.downloadAnalyticsReport(eventId, sessionId)}
      />
    </div>
  );
});

const SessionsTabs = observer(({ provider }: { provider: SessionsProvider }) => {
  const { t } = useTranslation();
  // The provider is not told this first value. It gets an order from here only once the button is
  // pressed.
  const [order, setOrder] = useState<SortOrder>('asc');

  // The index is the position in `tabs`, which also renders them. The source has to be set before
  // `load`, so that the new tab's sessions are requested.
  const showSource = (index: number) => {
    provider.setSource(tabs[index]!.source);
    void provider.load();
  };
  const turnOrder = () => {
    // `order` keeps its old value until the next render, so the new one is held here for both the
    // state and the provider.
    const next = order === 'asc' ? 'desc' : 'asc';
    setOrder(next);
    provider.setSortOrder(next);
    void provider.load();
  };
  // The tabs and the sort button are disabled while the provider is busy, so neither starts
  // another load during a running one.
  return (
    <div className={styles.tabs}>
      <Tabs
        disabled={provider.isBusy}
        onTabChange={showSource}
        controls={<SortOrderButton order={order} disabled={provider.isBusy} onClick={turnOrder} />}
      >
        {tabs.map(({ id, header }) => (
          <Tab key={id} id={id} header={t(header)} />
        ))}
      </Tabs>
    </div>
  );
});

/**
 * The order here is the order on screen and must fit the index that `showSource` receives. Coming
 * sessions are read from the schedule, the other two from sources of sessions.
 */
const tabs: readonly { id: string; header: `events.${string}`; source: SessionsSource }[] = [
  { id: 'tab-running-now', header: 'events.runningNow', source: 'sessions-running' },
  { id: 'tab-not-started', header: 'events.notStarted', source: 'schedule' },
  { id: 'tab-completed', header: 'events.completed', source: 'sessions-completed' },
];
