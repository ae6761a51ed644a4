/*
 * Puts an options button on a tile and opens the menu of participant rows from it. The button
 * decides only whether there is a menu at all; the rows inside read the same grid slot and choose
 * themselves.
 */
import EllipsisVertical from 'lucide-react/icons/ellipsis-vertical';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { Popup, type PopupProps } from '#ui-kit/components/Popup.tsx';
import { useGridSlot } from '../../../useGridSlot.ts';
import { SlotButton } from '../../SlotButton.tsx';
import { PeerSettingsMenuItems } from './Menu/PeerSettingsMenuItems.tsx';

/** What moderators do with the tile's participant, and everybody with the own file. */
export const PeerSettingsButton = observer(() => {
  const { t } = useTranslation();
  const { myPeer } = useStores().roomStore;
  const { slot } = useGridSlot();
  const isOwnFile = slot.isPeerSlot() && slot.isCustomVideoSlot && slot.peer.isMe;
  // Moderators get the button on the tiles where this component is drawn, others only on the tile
  // of their own file. An absent myPeer counts as no moderator.
  if (!myPeer?.isModerator && !isOwnFile) return null;
  return (
    <DropDownButton
      id={`peer-settings-${slot.slotId}`}
      button={SlotButton}
      icon={<Icon of={EllipsisVertical} />}
      tooltip={t('common.options')}
      menu={<PeerSettings />}
    />
  );
});

/**
 * The props are spread after the alignment, so an alignment passed in wins over "left-bottom".
 */
const PeerSettings = (props: PopupProps) => (
  <Popup alignment="left-bottom" {...props}>
    <Menu>
      <PeerSettingsMenuItems />
    </Menu>
  </Popup>
);
