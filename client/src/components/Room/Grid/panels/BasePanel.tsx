/*
 * Draws an icon, a name, an optional warning and an optional button that leads to a tile. It keeps
 * no state and knows no peer: the panels that use it choose the participant and pass in the texts
 * and the handler.
 */
import LocateFixed from 'lucide-react/icons/locate-fixed';
import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { HiddenFromRecorder } from '../../../Common/Visibility/Visibility.tsx';
import styles from './BasePanel.module.css';

interface BasePanelProps {
  icon: ReactNode;
  /**
   * Callers pass an empty string when there is nobody to name; the panel and its icon are drawn
   * all the same.
   */
  title: string;
  /**
   * Undefined and an empty string both leave the second line out.
   */
  warning?: string;
  /**
   * When false, the button isn't rendered at all, rather than disabled.
   */
  isGoToButtonVisible: boolean;
  onGoToButtonClick(): void;
}

/** One participant who is named beside the tiles. */
export const BasePanel = ({ icon, title, warning, isGoToButtonVisible, onGoToButtonClick }: BasePanelProps) => {
  const { t } = useTranslation();
  return (
    <div className={styles.panel}>
      <div className={styles.icon}>{icon}</div>
      <div className={styles.texts}>
        <FigmaTypography size="main-text-bold" className={styles.line}>
          {title}
        </FigmaTypography>
        {warning && (
          <FigmaTypography size="label-text-medium" className={`${styles.line} ${styles.warning}`}>
            {warning}
          </FigmaTypography>
        )}
      </div>
      {isGoToButtonVisible && (
        <HiddenFromRecorder>
          <IconButton
            id="go-to-peer"
            size="small"
            subVariant="clear"
            icon={<Icon of={LocateFixed} />}
            tooltip={t('room.gridPanels.goToPeer')}
            tooltipProps={{ placement: 'top' }}
            onClick={onGoToButtonClick}
          />
        </HiddenFromRecorder>
      )}
    </div>
  );
};
