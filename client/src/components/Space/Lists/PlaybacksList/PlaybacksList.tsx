import { useTranslation } from '#locales/useTranslation.ts';
import type { Playback } from '#modules/Api/families/PlaybacksApi.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { ListEnd } from '../../../Common/ListEnd/ListEnd.tsx';
import styles from '../RoomsList/RoomsList.module.css';
import { PlaybackCard } from './PlaybackCard.tsx';

interface PlaybacksListProps {
  playbacks: readonly Playback[];
  /** Before that nobody knows whether there are any. */
  isFetched: boolean;
  /** Stands in place of the loader when the first page did not come. */
  failure: string | null;
  onEndReached(): void;
}

export const PlaybacksList = ({ playbacks, isFetched, failure, onEndReached }: PlaybacksListProps) => {
  const { t } = useTranslation();
  if (!isFetched) {
    return <div className={styles.message}>{failure ?? <Loader size={48} />}</div>;
  }
  return (
    <div id="playbacks-list" className={styles.list} data-testid="playbacks-list">
      {playbacks.map((playback) => (
        <div key={playback.id} className={styles.item}>
          <PlaybackCard playback={playback} />
        </div>
      ))}
      {!playbacks.length && (
        <FigmaTypography center className={styles.message}>
          {t('common.nothingFound')}
        </FigmaTypography>
      )}
      <ListEnd count={playbacks.length} onReached={onEndReached} />
    </div>
  );
};
