/*
 * Combines a numeric input with a menu of rooms and reports the chosen room by its id. A room can
 * come from a click, from the random choice or from a typed number with Enter, and all three end
 * in onSelectRoom. The selected room is derived from the id that the parent passes, so the display
 * changes only when the parent's data does.
 */
import DoorClosed from 'lucide-react/icons/door-closed';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { InputSelect, type InputSelectDropdown } from '#ui-kit/components/InputSelect.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import { colors } from '#ui-kit/palettes.ts';
import type { RoomOption } from '../RoomOption.ts';
import { DropdownContent } from './DropdownContent.tsx';
import styles from './RoomSelector.module.css';

interface RoomSelectorProps {
  placeholder: string;
  selectedRoomId?: string;
  roomOptions: readonly RoomOption[];
  onSelectRoom(roomId: string): void;
  onAutoSelectRoom(): RoomOption | undefined;
  onRemoveFromRoom(): void;
}

/** The breakout room of somebody: chosen from a list, or by typing its number. */
export const RoomSelector = ({
  placeholder,
  selectedRoomId,
  roomOptions,
  onSelectRoom,
  onAutoSelectRoom,
  onRemoveFromRoom,
}: RoomSelectorProps) => {
  const { t } = useTranslation();
  // Undefined without an id and also for an id that is not among the options; the placeholder and
  // the error colour are used in both cases.
  const selected = roomOptions.find(({ value }) => value === selectedRoomId);
  const hint = t(selected ? 'breakoutRooms.enterParticipantRoomName_new' : 'breakoutRooms.enterParticipantRoomName');

  const selectByNumber = (text: string) => {
    // Compares the whole label, so a typed 3 finds the room labelled 3 plus the translated suffix,
    // but not 13. Labels must be built with this same suffix, or Enter finds nothing.
    const option = roomOptions.find(({ label }) => label === `${text} ${t('breakoutRooms.postfixRoom')}`);
    // A number without a room is ignored, and the person stays where they are.
    if (option) onSelectRoom(option.value);
  };
  // A picked option goes through the input's own callback, which leads to onSelectOption and on to
  // onSelectRoom. No option means that there is nothing to select, so the list is just closed.
  const showRooms = ({ inputValue, selectOptionCallback, close }: InputSelectDropdown<RoomOption>) => (
    <DropdownContent
      placeholder={placeholder}
      selectedRoom={selected}
      options={narrow(roomOptions, inputValue)}
      onSelect={(option) => (option ? selectOptionCallback(option) : close())}
      onAutoSelectRoom={onAutoSelectRoom}
      onRemoveFromRoom={onRemoveFromRoom}
    />
  );
  // The mask lets digits through and nothing else: "a12" becomes "12". The input's own filter is
  // turned off because narrow has already done that work for the menu.
  return (
    <Tooltip title={hint} placement="top">
      <InputSelect
        id="breakout-room-selector"
        className={styles.selector}
        aria-label={hint}
        placeholder={selected ? undefined : placeholder}
        options={roomOptions}
        selected={selected}
        shouldFilter={false}
        inputMode="numeric"
        mask={(text) => text.replace(/\D/g, '')}
        startInputElement={<Icon of={DoorClosed} size={16} color={selected ? colors.successBase : colors.errorBase} />}
        onInputFocus={(_, setText) => setText('')}
        onPressEnter={selectByNumber}
        onSelectOption={({ value }) => onSelectRoom(value)}
        dropdownContent={showRooms}
        // The row moves while others come and go. Covered, the list is not scrolled away from below the rooms.
        popupProps={{ staysPut: true, withBackdrop: true }}
      />
    </Tooltip>
  );
};

/** All of them when the text fits none. */
function narrow(options: readonly RoomOption[], text: string) {
  // Matches anywhere in the label, unlike Enter: 1 keeps rooms 1, 10 and 21. An empty text is part
  // of each label and keeps them all.
  const found = options.filter(({ label }) => label.includes(text));
  return found.length ? found : options;
}
