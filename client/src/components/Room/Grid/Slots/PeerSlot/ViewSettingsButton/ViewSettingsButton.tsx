/*
 * Puts a button on a tile that opens a menu of places for it. The slot goes straight through to
 * the menu, which makes the change; the button itself only reads from the room whether it may be
 * used and picks its tooltip to match.
 */
import LayoutPanelLeft from 'lucide-react/icons/layout-panel-left';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Slot } from '#modules/Grid/Slot.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { SlotButton } from '../../SlotButton.tsx';
import { ViewSettingsMenu } from './ViewSettingsMenu.tsx';

/** The way to another place for the tile. While the grid is the moderators', only they can take it. */
export const ViewSettingsButton = observer(({ id, slot }: { id: string; slot: Slot }) => {
  const { t } = useTranslation();
  const { myPeer, grid } = useStores().roomStore;
  // While the own peer is not known, it counts as no moderator, so a synced grid keeps the button
  // disabled until a moderator's peer is there.
  const isImposed = !myPeer?.isModerator && grid.viewSettings.isAutoSyncGridViewEnabled;
  return (
    <DropDownButton
      id={id}
      button={SlotButton}
      icon={<Icon of={LayoutPanelLeft} />}
      disabled={isImposed}
      tooltip={t(isImposed ? 'slotsView.slotViewDisabled' : 'slotsView.slotViewSettings')}
      tooltipProps={{ placement: 'bottom-end' }}
      keepMenuOpen="click-inside"
      closeMenuOnClickOnly
      menu={<ViewSettingsMenu slot={slot} />}
    />
  );
});
