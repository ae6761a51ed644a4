/*
 * Shows how many people of a group are drawing and opens a menu to stop them or erase what they
 * drew. The list of drawers is worked out on each render from the group's peers and
 * roomStore.remoteDrawing. The button gives the menu the count and two callbacks, so
 * RemoteDrawingMenu itself knows nothing of peers or drawings.
 */
import Eraser from 'lucide-react/icons/eraser';
import Pencil from 'lucide-react/icons/pencil';
import PencilOff from 'lucide-react/icons/pencil-off';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuSection } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import type { ParticipantsGroupType } from '../participantsGroups.ts';
import styles from './GroupControls.module.css';
import { getGroupPeers } from './groupPeers.ts';

/** Those of the group who draw on what the viewer shares. */
export const RemoteDrawingMenuButton = observer(({ groupType }: { groupType: ParticipantsGroupType }) => {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  const { remoteDrawing } = roomStore;
  // The viewer is left out, so neither the count nor the two actions concern their own drawing.
  // With four peers in the group, of whom the viewer and two others draw, this gives two ids.
  const drawers = getGroupPeers(roomStore, groupType)
    .filter(({ isMe, peerId }) => !isMe && remoteDrawing.isDrawingActive({ drawerId: peerId }))
    .map(({ peerId }) => peerId);
  const count = drawers.length;
  // The button goes away with the last drawer, and the menu with it, being one of its props.
  if (!count) return null;

  // Shown on the button as a hint with the count in a badge. Screen readers get the same through
  // aria-label and aria-description.
  const tooltip = (
    <span className={styles.tooltip}>
      {t('userList.group.remoteDrawing.hint')}
      <Badge>{t('userList.group.remoteDrawing.badge', { count })}</Badge>
    </span>
  );
  // Both callbacks use the list of this render, so they act on exactly the people whom the count
  // shows. They start one request per drawer and wait for none of them.
  return (
    <DropDownButton
      id="group-remote-drawing"
      size="small"
      subVariant="clear"
      icon={<Icon of={Pencil} />}
      aria-label={t('userList.group.remoteDrawing.hint')}
      aria-description={String(count)}
      tooltip={tooltip}
      tooltipProps={{ tooltipContainerProps: { style: { width: 184 } } }}
      menu={
        <RemoteDrawingMenu
          count={count}
          onStopDrawing={() => drawers.forEach((drawerId) => void remoteDrawing.finishDrawing(drawerId))}
          onClearDrawing={() =>
            drawers.forEach((drawerId) => void remoteDrawing.deleteDrawerPaths({ drawerId, notThis: false }))
          }
        />
      }
    >
      <Badge variant="accent">{count}</Badge>
    </DropDownButton>
  );
});

interface RemoteDrawingMenuProps extends NewPopupProps {
  /**
   * At least 1, as the button and its menu aren't drawn for an empty list.
   */
  count: number;
  /**
   * Ends the drawing of each listed person through finishDrawing; it asks for no paths to be
   * deleted.
   */
  onStopDrawing(): void;
  /**
   * Deletes the paths of each listed person; it doesn't call finishDrawing, so the two items stay
   * separate actions.
   */
  onClearDrawing(): void;
}

const RemoteDrawingMenu = observer(
  ({ count, onStopDrawing, onClearDrawing, ...popupProps }: RemoteDrawingMenuProps) => {
    const { t } = useTranslation();
    // The compact view lets the popup decide the width; otherwise the menu is at least 320 pixels
    // wide.
    const { isMobileDeviceOrCompactView: isCompact } = useStores().uiStore;
    const title = t('userList.group.remoteDrawing.menuTitle');
    // popupProps stand after the defaults, so what the opener passes wins over them.
    return (
      <NewPopup alignment="left-bottom" staysPut isCompact={isCompact} title={title} showSwipeIndicator {...popupProps}>
        <Menu isCompact={isCompact} style={{ minWidth: isCompact ? undefined : 320 }}>
          <MenuSection title={title} subtitle={t('userList.group.remoteDrawing.menuSubtitle', { count })}>
            <MenuItem id="finish-drawings" variant="red" icon={<Icon of={PencilOff} />} onClick={onStopDrawing}>
              {t('userList.group.remoteDrawing.finishDrawing')}
            </MenuItem>
            <MenuItem id="erase-drawings" variant="red" icon={<Icon of={Eraser} />} onClick={onClearDrawing}>
              {t('userList.group.remoteDrawing.eraseDrawing')}
            </MenuItem>
          </MenuSection>
        </Menu>
      </NewPopup>
    );
  },
);
