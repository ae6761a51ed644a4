/*
 * Shows the screens or windows that can be shared as a grid of buttons with picture and name. The
 * choice belongs to the parent: a click reports the id through onSelect, and the id that comes
 * back as selectedId marks the button as pressed. A source without a picture gets an icon in its
 * place, and the image has an empty alt because the name stands below it.
 */
import Monitor from 'lucide-react/icons/monitor';
import type { CaptureSource } from '#bridge/types.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import styles from './ScreensharingDialog.module.css';

interface ScreenSourcesProps {
  sources: readonly CaptureSource[];
  /**
   * Null while nothing is chosen, and then no button is pressed.
   */
  selectedId: string | null;
  /** Over every picture. */
  hint?: string;
  onSelect(id: string): void;
}

export const ScreenSources = ({ sources, selectedId, hint, onSelect }: ScreenSourcesProps) => (
  <div className={styles.sources}>
    {sources.map(({ id, name, thumbnailUrl }) => (
      <Tooltip key={id} title={name} className={styles.place}>
        <button type="button" aria-pressed={id === selectedId} className={styles.source} onClick={() => onSelect(id)}>
          <span className={styles.thumbnail}>
            {thumbnailUrl ? <img src={thumbnailUrl} alt="" /> : <Icon of={Monitor} size={64} />}
            {hint && <span className={styles.hint}>{hint}</span>}
          </span>
          <FigmaTypography size="label-text-medium" className={styles.name}>
            {name}
          </FigmaTypography>
        </button>
      </Tooltip>
    ))}
  </div>
);
