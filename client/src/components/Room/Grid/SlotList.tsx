import type { CSSProperties, Ref } from 'react';
import type { Slot } from '#modules/Grid/Slot.ts';
import { GridSlotWrapper } from './GridSlotWrapper.tsx';
import styles from './SlotList.module.css';

interface SlotListProps {
  slots: readonly Slot[];
  gridId?: string;
  /** Gets the first cell, which stands for all when they are measured. */
  firstRef?: Ref<HTMLDivElement>;
  /** Caps what a tile takes of its cell. */
  slotStyle?: CSSProperties;
  /** Cells, by their number, that don't simply follow the one before. */
  places?: ReadonlyMap<number, CSSProperties>;
}

export const SlotList = ({ slots, gridId = 'slots', firstRef, slotStyle, places }: SlotListProps) =>
  slots.map((slot, index) => (
    <div key={slot.slotId} ref={index === 0 ? firstRef : undefined} className={styles.cell} style={places?.get(index)}>
      <div className={styles.box} style={slotStyle}>
        <GridSlotWrapper slot={slot} gridId={gridId} />
      </div>
    </div>
  ));
