/*
 * Draws a controlled button for the sort order by start time, with an arrow down for 'asc' and an
 * arrow up otherwise. It keeps no state of its own: a click only calls onClick, and the arrow
 * turns when the parent passes another order.
 */
import ArrowDown from 'lucide-react/icons/arrow-down';
import ArrowUp from 'lucide-react/icons/arrow-up';
import { useTranslation } from '#locales/useTranslation.ts';
import type { SortOrder } from '#modules/Event/PlaybackScheduleBuilder.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';

interface SortOrderButtonProps {
  order: SortOrder;
  disabled: boolean;
  onClick(): void;
}

export const SortOrderButton = ({ order, disabled, onClick }: SortOrderButtonProps) => {
  const { t } = useTranslation();
  return (
    <IconButton
      id="sort-order"
      subVariant="link"
      text={t('events.startTime')}
      aria-label={t('events.startTime')}
      hideTextBreakPoint={MediaQuery.WIDTH_640}
      iconAtEnd={<Icon of={order === 'asc' ? ArrowDown : ArrowUp} size={20} />}
      disabled={disabled}
      onClick={onClick}
    />
  );
};
