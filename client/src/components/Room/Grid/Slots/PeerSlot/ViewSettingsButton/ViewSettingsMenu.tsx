/*
 * Shows a popup with the places a tile can take and applies the one that is picked. The grid's
 * slot settings say where the tile stands now, which places are offered and which are barred; a
 * pick is written back to the same settings, and then the popup is closed.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import { SlotViewType } from '#modules/Grid/slotViews.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MenuDivider, MenuHeader } from '#ui-kit/components/Menu.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { SlotPreview } from './SlotPreview.tsx';
import styles from './ViewSettingsMenu.module.css';

/** Where the tile may stand. */
export const ViewSettingsMenu = observer(({ slot, ...popupProps }: Omit<NewPopupProps, 'slot'> & { slot: Slot }) => {
  const { isCompact } = useStores().uiStore;
  // The caller's props come after the defaults, so an alignment or a double click handler passed
  // in replaces the one given here.
  return (
    <NewPopup
      alignment="left-bottom"
      isCompact={isCompact}
      showSwipeIndicator
      onDoubleClick={(event) => event.stopPropagation()}
      {...popupProps}
    >
      <Places slot={slot} isCompact={isCompact} onChosen={() => popupProps.onClose?.()} />
    </NewPopup>
  );
});

interface PlacesProps {
  slot: Slot;
  isCompact: boolean;
  onChosen(): void;
}

const Places = observer(({ slot, isCompact, onChosen }: PlacesProps) => {
  const { t } = useTranslation();
  const { settings } = useStores().roomStore.grid.slots;
  const { slotViewSettings, selectableSlots, disabledSlots } = settings.getSlotViewMenuSettings(slot);
  const { slotViewType, slotPinned } = slotViewSettings;
  const isSmall = slotViewType === SlotViewType.Small;

  // Both the previews and the button below end here. The place is set first, then the popup is
  // asked to close.
  const choose = (view: SlotViewType) => {
    settings.setSlotViewSettings(slot, view);
    onChosen();
  };
  // For a tile that stands at Mini, the Mini preview gets selected as true and Big gets false. A
  // barred place is still drawn, but disabled.
  const stateOf = (variant: SlotViewType) => ({
    variant,
    selected: variant === slotViewType,
    disabled: disabledSlots.includes(variant),
    onSelect: choose,
  });

  // Big is drawn in each case, the others only if they are selectable. MiniSecondary is nested in
  // BigSecondary, so it needs both to be selectable.
  return (
    <ul className={`${styles.menu} ${isCompact ? styles.compact : ''}`}>
      <MenuHeader title={t('slotsView.title')} />
      <li className={styles.places}>
        <SlotPreview {...stateOf(SlotViewType.Big)} title={t('slotsView.mainSlot')}>
          {selectableSlots.includes(SlotViewType.Mini) && (
            <SlotPreview {...stateOf(SlotViewType.Mini)} title={t('slotsView.miniSlot')} titleAtBottom />
          )}
        </SlotPreview>
        {selectableSlots.includes(SlotViewType.BigSecondary) && (
          <SlotPreview {...stateOf(SlotViewType.BigSecondary)} title={t('slotsView.mainSlot2')}>
            {selectableSlots.includes(SlotViewType.MiniSecondary) && (
              <SlotPreview {...stateOf(SlotViewType.MiniSecondary)} title={t('slotsView.miniSlot2')} titleAtBottom />
            )}
          </SlotPreview>
        )}
      </li>
      <MenuDivider />
      <li>
        <IconButton
          id="make-small"
          size="small"
          fullWidth
          disabled={isSmall || disabledSlots.includes(SlotViewType.Small)}
          text={t(smallTextKey(isSmall, slotPinned))}
          onClick={() => choose(SlotViewType.Small)}
        />
      </li>
    </ul>
  );
});

function smallTextKey(isSmall: boolean, isPinned: boolean) {
  // Being small comes before being pinned: a small tile that is also pinned reads as already
  // small, and the unpinning text is left for pinned tiles elsewhere.
  if (isSmall) return 'slotsView.slotAlreadySmall';
  return isPinned ? 'slotsView.unpinAndMakeSmall' : 'slotsView.makeSmall';
}
