/*
 * Draws the outer element of a tile, turning its state into class names, data attributes and, for
 * a mini tile, inline sizes. The flags in looks are matched by name with classes of the CSS
 * module, so renaming one means renaming both.
 */
import { observer } from 'mobx-react-lite';
import type { CSSProperties, ReactNode } from 'react';
import styles from './GridSlotRoot.module.css';
import { useGridSlot } from './useGridSlot.ts';

/** The frame of a tile, which shows who speaks, and puts full-screen and mini tiles in their places. */
export const GridSlotRoot = observer(
  ({ isActiveSpeaker, children }: { isActiveSpeaker: boolean; children: ReactNode }) => {
    const tile = useGridSlot();
    const { slot, parentSlot, isFullScreenSlot, isMiniSlotOnFullScreenSlot } = tile;
    // A mini tile that fills the screen itself loses the mini look: with a parentSlot and
    // isFullScreenSlot true, isMini is false and isCovering true. Both are never true at once.
    const isMini = parentSlot !== null && !isFullScreenSlot;
    const isCovering = isFullScreenSlot && !isMini;

    const looks = {
      demo: slot.isDemoSlot,
      board: slot.isDemoBoardSlot,
      dynamic: slot.isDynamicSlot,
      invite: slot.isInviteSlot,
      speaking: isActiveSpeaker && !tile.isHighlightedSlot,
      highlighted: tile.isHighlightedSlot,
      fullScreen: isCovering,
      mini: isMini,
      // The panels of the room lie over a tile that fills the screen; its mini tile keeps clear of them.
      aboveControls: isMini && isMiniSlotOnFullScreenSlot && tile.isRoomFullScreenControlsVisible,
    };
    return (
      <div
        id={`slot-${slot.slotId}`}
        data-slot-id={slot.slotId}
        data-is-slot=""
        data-is-board-slot={looks.board ? '' : undefined}
        data-is-demo-slot={looks.demo ? '' : undefined}
        data-qa-speaker={isActiveSpeaker}
        data-qa={isFullScreenSlot ? 'usual-fullscreen-enabled' : undefined}
        className={[styles.tile, ...classesOf(looks)].join(' ')}
        style={isMini ? miniStyle(tile) : undefined}
      >
        {children}
      </div>
    );
  },
);

/**
 * Over a full-screen tile the mini one also learns how much the side panel takes: a panel 320 wide
 * gives 328px, no visible panel 0px. The cast is there because CSSProperties has no custom
 * properties.
 */
function miniStyle(tile: ReturnType<typeof useGridSlot>): CSSProperties {
  const { width, height } = tile.gridComposer.currentTemplateOptions.miniSlotSize;
  const isBesidePanel = tile.isMiniSlotOnFullScreenSlot && tile.isSidePanelVisible;
  return { width, height, '--side-panel': isBesidePanel ? `${tile.sidePanelWidth + GAP}px` : '0px' } as CSSProperties;
}

const GAP = 8;

/**
 * A flag that is off, or a name without a class in the module, becomes an empty array that flatMap
 * drops, so neither 'false' nor 'undefined' gets into className.
 */
const classesOf = (looks: Record<string, boolean>) =>
  Object.entries(looks).flatMap(([name, isOn]) => (isOn && styles[name]) || []);
