/*
 * Hands the playbacks to the shared list and draws each one as a card.
 */
import type { Playback } from '#modules/Api/families/PlaybacksApi.ts';
import { ListContainer } from '../ListContainer.tsx';
import { PlaybackCard } from './PlaybackCard.tsx';

interface PlaybacksListProps {
  playbacks: readonly Playback[];
  isLoading: boolean;
  /** Why the first page did not come. */
  failure: string | null;
  onRetry(): void;
  onEndReached(): Promise<unknown>;
}

/**
 * The rest of the props, which cover loading, failure, retrying and paging, go to the list
 * unchanged.
 */
export const PlaybacksList = ({ playbacks, ...props }: PlaybacksListProps) => (
  <ListContainer id="playbacks-list" items={playbacks} {...props}>
    {(playback) => <PlaybackCard key={playback.id} playback={playback} />}
  </ListContainer>
);
