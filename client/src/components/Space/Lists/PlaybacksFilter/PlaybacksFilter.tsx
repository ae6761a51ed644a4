/*
 * Puts the heading, the search and, for those allowed, the create button above the playbacks. Only
 * the name can be filtered by.
 */
import { useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { PlaybacksFilters } from '#modules/Event/PlaybacksModule.ts';
import { CardsFilter, FilterHeading } from '../../../CardsFilter/CardsFilter.tsx';
import { CreatePlaybackButton } from '../../Buttons/CreatePlaybackButton.tsx';

interface PlaybacksFilterProps {
  totalPlaybacksCount: number;
  canCreatePlaybacks: boolean;
  onFiltersChange(filters: PlaybacksFilters): void;
}

export const PlaybacksFilter = (props: PlaybacksFilterProps) => {
  const { totalPlaybacksCount, canCreatePlaybacks, onFiltersChange } = props;
  const { t } = useTranslation();
  // The last text reported. A ref is enough, since nothing drawn here depends on it.
  const name = useRef('');
  const search = (text: string) => {
    if (text === name.current) return;
    name.current = text;
    // A repeated "abc" is not reported again, and a cleared search sends a filter without a name.
    onFiltersChange(text ? { name: text } : {});
  };
  return (
    <CardsFilter id="playbacks-filter" buttons={canCreatePlaybacks && <CreatePlaybackButton />} onSearch={search}>
      <FilterHeading
        title={t('admin.playbacks.playbacks')}
        count={totalPlaybacksCount}
        description={t('admin.playbacks.playbacksDescription')}
      />
    </CardsFilter>
  );
};
