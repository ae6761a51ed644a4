import type { ComponentPropsWithoutRef } from 'react';
import styles from './GridHolder.module.css';

interface GridHolderProps extends ComponentPropsWithoutRef<'div'> {
  isSlotFullScreenOpened: boolean;
  isDemoBoardSlotFullScreen: boolean;
  isTopPanelDisplayed: boolean;
}

/** The place of the tiles on the page of a room, with the ground that they stand on. */
export const GridHolder = ({
  isSlotFullScreenOpened,
  isDemoBoardSlotFullScreen,
  isTopPanelDisplayed,
  ...divProps
}: GridHolderProps) => (
  <div
    {...divProps}
    className={[
      styles.holder,
      isTopPanelDisplayed && styles.belowTopPanel,
      isSlotFullScreenOpened && isDemoBoardSlotFullScreen && styles.underBoard,
    ]
      .filter(Boolean)
      .join(' ')}
  />
);
