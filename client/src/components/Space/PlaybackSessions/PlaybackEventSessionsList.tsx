import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SessionsProvider } from '#modules/Event/SessionsProvider.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { ListEnd } from '../../Common/ListEnd/ListEnd.tsx';
import { PlaybackEventSessionsListItem } from './PlaybackEventSessionsListItem.tsx';
import styles from './PlaybackSessions.module.css';

interface PlaybackEventSessionsListProps {
  dataProvider: SessionsProvider;
  onDownloadAnalyticsReport(playbackEventId: string, sessionId: string): void;
}

export const PlaybackEventSessionsList = observer((props: PlaybackEventSessionsListProps) => {
  const { t } = useTranslation();
  const { items, isBusy, hasMoreItems } = props.dataProvider;
  if (!items.length) {
    return (
      <div className={styles.message}>
        {isBusy ? <Loader size={48} /> : <FigmaTypography>{t('common.nothingFound')}</FigmaTypography>}
      </div>
    );
  }
  return (
    <div className={styles.list} data-testid="sessions">
      {items.map((session) => (
        <div key={session.id} className={styles.item}>
          <PlaybackEventSessionsListItem
            session={session}
            onDownloadAnalyticsReport={props.onDownloadAnalyticsReport}
          />
        </div>
      ))}
      {hasMoreItems && <ListEnd count={items.length} onReached={() => void props.dataProvider.loadMore()} />}
    </div>
  );
});
