/*
 * Draws the menu below a room selector: the rooms that fit, then the present room with a way out
 * of it, then a random choice. It keeps no state and moves nobody itself. Clicked and random rooms
 * both leave through onSelect, while leaving a room has its own callback and then an onSelect
 * without a room.
 */
import Shuffle from 'lucide-react/icons/shuffle';
import Trash2 from 'lucide-react/icons/trash-2';
import { useTranslation } from '#locales/useTranslation.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuDivider } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import type { RoomOption } from '../RoomOption.ts';
import styles from './RoomSelector.module.css';

interface DropdownContentProps {
  placeholder: string;
  /**
   * Missing when the person is in none of the listed rooms; the section of the present room is
   * then left out.
   */
  selectedRoom?: RoomOption;
  /**
   * Already narrowed by the caller. The selected room is not taken out, so it may stand both here
   * and in its own section.
   */
  options: readonly RoomOption[];
  /** Without a room when none is to be chosen. */
  onSelect(option?: RoomOption): void;
  /**
   * Returns undefined when there is nothing to draw from, which onSelect accepts as no choice.
   */
  onAutoSelectRoom(): RoomOption | undefined;
  onRemoveFromRoom(): void;
}

/** The rooms to choose from, the way out of the present one, and the choice by chance. */
export const DropdownContent = ({
  placeholder,
  selectedRoom,
  options,
  onSelect,
  onAutoSelectRoom,
  onRemoveFromRoom,
}: DropdownContentProps) => {
  const { t } = useTranslation();
  // Two steps: the first moves the person out, the second, without a room, only has the menu
  // closed. Without the second the menu would stay open after the removal.
  const remove = () => {
    onRemoveFromRoom();
    onSelect();
  };
  // The placeholder stands in only when there are neither rooms to offer nor a present one. Badges
  // go by the number of people: 0 gives the plain variant, 1 or more a green one.
  return (
    <Menu className={styles.menu}>
      {!options.length && !selectedRoom && <MenuItem disabled>{placeholder}</MenuItem>}
      {options.length > 0 && (
        <li>
          <Menu subMenu className={styles.rooms}>
            {options.map((option) => (
              <MenuItem
                key={option.value}
                data-testid="room-selector-menu-item"
                data-value={option.value}
                data-stats="ui_room_sessions_move_user"
                className={styles.room}
                onClick={() => onSelect(option)}
              >
                {option.label}
                <Badge variant={option.participantCount ? 'secondaryGreen' : 'secondary'}>
                  {option.participantCount}
                </Badge>
              </MenuItem>
            ))}
          </Menu>
        </li>
      )}
      <MenuDivider />
      {selectedRoom && (
        <>
          <MenuItem data-testid="room-selector-menu-selected-item" isSelected checkMark className={styles.room}>
            {selectedRoom.label}
            <Badge variant={selectedRoom.participantCount ? 'green' : 'secondary'}>
              {selectedRoom.participantCount}
            </Badge>
          </MenuItem>
          <MenuItem
            id="remove-from-room"
            data-stats="ui_room_sessions_remove_user"
            variant="red"
            icon={<Icon of={Trash2} />}
            onClick={remove}
          >
            {t('breakoutRooms.removeFromRoom')}
          </MenuItem>
          <MenuDivider />
        </>
      )}
      <MenuItem
        id="room-auto-select"
        data-stats="ui_room_sessions_move_user"
        noWrap={false}
        icon={<Icon of={Shuffle} />}
        onClick={() => onSelect(onAutoSelectRoom())}
      >
        {t('breakoutRooms.autoSelectRoom')}
      </MenuItem>
    </Menu>
  );
};
