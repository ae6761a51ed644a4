/*
 * Holds the rows of the grid view menu that change how participants are shown, and the one that
 * shares the grid. They all work on one store object, taken from the UI store: a row reads its
 * flag there and calls the matching toggle method. As the rows are observers, the changed flag
 * renders them again, with no local copy to keep in step. Which of them appear is decided by the
 * menu around them.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import styles from './GridViewMenu.module.css';
import { GridViewMenuItemWithToggle } from './GridViewMenuItemWithToggle.tsx';

/**
 * The start of the translation keys. With '.raisedHand' added here and '.text' or '.hint' added by
 * the row, the label is found at room.gridViewMenu.participantsView.items.raisedHand.text.
 */
const texts = 'room.gridViewMenu.participantsView.items';
/**
 * Calls a hook, so it must run at the top of a component. It returns the store object and not the
 * flags, so that the flags are read inside the observers and tracked there.
 */
const useMenu = () => useStores().uiStore.uiGridViewMenu;

/**
 * Two settings in one: the checkbox depends on the switch and is on the page only while the switch
 * is on. Turning the switch off here calls nothing that changes the checkbox's own flag.
 */
export const DynamicSlot = observer(() => {
  const { t } = useTranslation();
  const menu = useMenu();
  return (
    <>
      <GridViewMenuItemWithToggle
        id="dynamic-slot"
        l10nKey={`${texts}.dynamicSlot`}
        statsId="ui_room_grid_settings_dynamic_slot"
        checked={menu.isShowDynamicSlot}
        onClick={() => menu.toggleToggleDynamicSlot()}
      />
      {menu.isShowDynamicSlot && (
        <li className={styles.dependent} data-stats="ui_room_grid_settings_dynamic_slot_with_pagination">
          <Checkbox
            id="dynamic-slot-pagination"
            label={t(`${texts}.dynamicSlotPaginationDependence`)}
            checked={menu.isDynamicSlotShownOnlyWithPagination}
            onChange={() => menu.toggleToggleDynamicSlotOnlyWithPaginatedSlots()}
          />
        </li>
      )}
    </>
  );
});

export const RaisedHand = observer(() => {
  const menu = useMenu();
  const toggle = () => {
    logger.debug('Toggle raised hand');
    menu.toggleToggleRaisedHand();
  };
  return (
    <GridViewMenuItemWithToggle
      id="raised-hand"
      l10nKey={`${texts}.raisedHand`}
      statsId="ui_room_grid_settings_raised_hand"
      checked={menu.isShowRaisedHand}
      onClick={toggle}
    />
  );
});

export const Speakers = observer(() => {
  const menu = useMenu();
  const toggle = () => {
    logger.debug('Toggle speakers');
    menu.toggleToggleSpeakers();
  };
  return (
    <GridViewMenuItemWithToggle
      id="speakers"
      l10nKey={`${texts}.speakers`}
      statsId="ui_room_grid_settings_speakers"
      checked={menu.isShowSpeakers}
      onClick={toggle}
    />
  );
});

/**
 * The flag behind this switch is about showing names by hover, which its id and translation key do
 * not tell.
 */
export const PeerNames = observer(() => {
  const menu = useMenu();
  const toggle = () => {
    logger.debug('Toggle peer names in slots');
    menu.toggleShowPeerNamesByHover();
  };
  return (
    <GridViewMenuItemWithToggle
      id="peer-names"
      l10nKey={`${texts}.peerNames`}
      statsId="ui_room_grid_settings_peer_names"
      checked={menu.isShowPeerNamesByHover}
      onClick={toggle}
    />
  );
});

/**
 * Like the dynamic slot, this row does not check for webinars itself; the menu leaves it out
 * there.
 */
export const MaxPeers = observer(() => {
  const menu = useMenu();
  const toggle = () => {
    logger.debug('Toggle max peers');
    menu.toggleMaxPeers();
  };
  return (
    <GridViewMenuItemWithToggle
      id="max-peers"
      l10nKey={`${texts}.maxPeers`}
      statsId="ui_room_grid_settings_max_peers"
      checked={menu.isShowMaxPeers}
      onClick={toggle}
    />
  );
});

/** Makes this grid everybody's. */
export const SyncGridViewSettingsCheckbox = observer(({ disabled }: { disabled: boolean }) => {
  // The switch shows the menu store's flag, while the menu decides what to hide by the grid's view
  // settings. The caller disables the row during a cloud recording and while a sync is running.
  const menu = useMenu();
  return (
    <GridViewMenuItemWithToggle
      id="sync-grid-view"
      l10nKey={`${texts}.syncGridViewSettings`}
      statsId="ui_room_grid_settings_sync"
      checked={menu.isAutoSyncGridView}
      disabled={disabled}
      onClick={() => menu.toggleAutoSyncGridView()}
    />
  );
});
