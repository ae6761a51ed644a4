/*
 * Sets the grid classes of the room page and hands the width of the side panel to the stylesheet
 * as a custom property. The remaining props go to the div, but className is set after them and
 * replaces one from the caller.
 */
import { clsx } from 'clsx';
import type { ComponentPropsWithoutRef, CSSProperties } from 'react';
import styles from './RoomLayoutRoot.module.css';

interface RoomLayoutRootProps extends ComponentPropsWithoutRef<'div'> {
  isSlotFullScreenOpened: boolean;
  isDemoBoardSlotFullScreen: boolean;
  isSidePanelVisible: boolean;
  isHidden?: boolean;
  gap: number;
  currentSidePanelWidth: number;
}

/** Divides the page of a room into the areas "header", "grid", "controls" and, for the side panel, "users". */
export const RoomLayoutRoot = ({
  isSlotFullScreenOpened,
  isDemoBoardSlotFullScreen,
  isSidePanelVisible,
  isHidden = false,
  gap,
  currentSidePanelWidth,
  style,
  ...divProps
}: RoomLayoutRootProps) => {
  // A full-screen demo board keeps the usual panel class; another full-screen tile switches to the
  // second one.
  const isPanelFromTop = isSlotFullScreenOpened && !isDemoBoardSlotFullScreen;
  const classes = [styles.root, isSidePanelVisible && (isPanelFromTop ? styles.panelFromTop : styles.panel)];
  // A panel of 320 with a gap of 8 gives 328px. The caller's style comes later and can override
  // it.
  return (
    <div
      {...divProps}
      hidden={isHidden}
      className={clsx(classes)}
      style={{ '--side-panel': `${currentSidePanelWidth + gap}px`, ...style } as CSSProperties}
    />
  );
};
