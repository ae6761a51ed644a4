/*
 * Draws one selectable place of a grid layout as a titled card with a button over it. The parent
 * owns the selection: a click reports the variant through onSelect, and the new state comes back
 * as props. Places nested inside arrive as children and are set beside the button, because a
 * button may not contain another.
 */
import MousePointerClick from 'lucide-react/icons/mouse-pointer-click';
import type { MouseEvent, ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { isMiniViewType, type SlotViewType } from '#modules/Grid/slotViews.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './SlotPreview.module.css';

interface SlotPreviewProps {
  variant: SlotViewType;
  title: string;
  selected: boolean;
  /** Moderators gave this place to another tile. */
  disabled: boolean;
  /**
   * Replaces the translated default hint, which shows just on places that are neither selected nor
   * disabled.
   */
  hoverText?: string;
  titleAtBottom?: boolean;
  onSelect(variant: SlotViewType): void;
  /** Places inside this one. */
  children?: ReactNode;
}

/** A place in the grid, drawn small, to be chosen with a click. */
export const SlotPreview = (props: SlotPreviewProps) => {
  const { t } = useTranslation();
  const { variant, title, selected, disabled, titleAtBottom = false, onSelect, children } = props;
  // Keeps the click from handlers further up, such as those around a nested preview. A place that
  // is already selected reports nothing.
  const choose = (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    if (!selected) onSelect(variant);
  };
  // Selected wins over disabled in the styling. A place that is both still has a disabled button
  // and shows the note about the moderator.
  const state = selected ? styles.selected : disabled && styles.disabled;
  return (
    <div
      className={[styles.preview, isMiniViewType(variant) && styles.mini, titleAtBottom && styles.titleBelow, state]
        .filter(Boolean)
        .join(' ')}
    >
      <span className={styles.title}>{title}</span>
      <div className={styles.card}>
        <button
          type="button"
          id={`slot-preview-${variant}`}
          className={styles.place}
          aria-label={title}
          aria-pressed={selected}
          disabled={disabled}
          onClick={choose}
          onDoubleClick={(event) => event.stopPropagation()}
        >
          {disabled && <span className={styles.pinned}>{t('slotsView.pinnedByModerator')}</span>}
          {!disabled && !selected && (
            <span className={styles.hint}>
              <Icon of={MousePointerClick} size={20} />
              {props.hoverText ?? t('slotsView.selectView')}
            </span>
          )}
        </button>
        {children}
      </div>
    </div>
  );
};
