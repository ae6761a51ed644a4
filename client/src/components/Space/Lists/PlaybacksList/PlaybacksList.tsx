import { useTranslation } from '../../../../locales/useTranslation.ts';
import type { Playback } from '../../../../modules/Api/families/PlaybacksApi.ts';
import { FigmaTypography } from '../../../../ui-kit/components/FigmaTypography.tsx';
import { Loader } from '../../../../ui-kit/components/Loader.tsx';
import { ListEnd } from '../../../ListEnd/ListEnd.tsx';
import styles from '../RoomsList/RoomsList.module.css';
import { PlaybackCard } from './PlaybackCard.tsx';

interface PlaybacksListProps {
  playbacks: readonly Playback[];
  /** Before that nobody knows whether there are any. */
  isFetched: boolean;
  onEndReached(): void;
}

export const PlaybacksList = ({ playbacks, isFetched, onEndReached }: PlaybacksListProps) => {
  const { t } = useTranslation();
  if (!isFetched) {
    return (
      <div className={styles.message}>
        <Loader size={48} />
      </div>
    );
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
