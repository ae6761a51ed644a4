/*
 * Shows the sessions held by a `SessionsProvider` in a list that loads more at its end and can be
 * retried after a failure. It keeps nothing itself: the source, order and dates are set on the
 * same provider by the tabs and the date range.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SessionsProvider } from '#modules/Event/SessionsProvider.ts';
import { ListContainer } from '../Lists/ListContainer.tsx';
import { PlaybackEventSessionsListItem } from './PlaybackEventSessionsListItem.tsx';

interface PlaybackEventSessionsListProps {
  dataProvider: SessionsProvider;
  onDownloadAnalyticsReport(playbackEventId: string, sessionId: string): void;
}

export const PlaybackEventSessionsList = observer((props: PlaybackEventSessionsListProps) => {
  const { dataProvider, onDownloadAnalyticsReport } = props;
  const { t } = useTranslation();
  // Loading and failure are passed to the list only while there are no items, so sessions that the
  // provider still holds are not reported as loading or failed.
  const { items, isBusy, isFailed } = dataProvider;
  return (
    <ListContainer
      id="sessions"
      items={items}
      isLoading={!items.length && isBusy}
      failure={!items.length && isFailed ? t('events.failedToFetchSessions') : null}
      onRetry={() => void dataProvider.load()}
      onEndReached={() => dataProvider.loadMore()}
    >
      {(session) => (
        <PlaybackEventSessionsListItem
          key={session.id}
          session={session}
          onDownloadAnalyticsReport={onDownloadAnalyticsReport}
        />
      )}
    </ListContainer>
  );
});
