/*
 * Lays out the participants' tiles in an area of fixed size within the sharing panel. The effect
 * gives the composer that size and, where big slots have pages of their own, turns to those.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { SlotViewType } from '#modules/Grid/slotViews.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { SHARING_GRID_ID } from '../../../Room/Grid/gridSlotContext.ts';
import { GridView } from '../../../Room/Grid/GridView.tsx';
import styles from './ScreenSharingPanel.module.css';

/** Tiles are laid out for this size: a demonstration and the people have pages of their own then. */
const bounds = { width: 560, height: 480 };

export const ParticipantsGridPanel = observer(() => {
  const { gridComposer, slots } = useStores().roomStore.grid;
  const { pagination } = slots;
  const { bigSlotsNumber } = gridComposer.slots;

  useEffect(() => {
    gridComposer.setBounds(bounds.width, bounds.height);
    // Read after setBounds, so that the options are those for the size just given.
    const hasPages = gridComposer.currentTemplateOptions.hybridPagination;
    if (hasPages && bigSlotsNumber > 0) pagination.setPaginatedSlotsViewType(SlotViewType.Big);
  }, [gridComposer, bigSlotsNumber, pagination]);

  // Comes after the effect, which therefore runs even while the page is empty.
  if (!pagination.page.hasSlots) return null;
  return (
    <div className={styles.grid}>
      <GridView id={SHARING_GRID_ID} bounds={bounds} />
    </div>
  );
});
