/*
 * Shows the ways to pick from a list: InputSelect with a drop-down drawn here, Select in several
 * forms, a select that loads its options in pages, and one inside a dialog. Chosen options are
 * held in Selects and passed back as values. Controls that show the same thing share a state, so a
 * time zone chosen in one changes in the other two, and the microphone is common to the page and
 * the dialog.
 */
import Mic from 'lucide-react/icons/mic';
import { useState } from 'react';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { InputSelect, type InputSelectDropdown } from '#ui-kit/components/InputSelect.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Select } from '#ui-kit/components/Select.tsx';
import { SelectAsyncPaginate } from '#ui-kit/components/SelectAsyncPaginate.tsx';
import type { SelectOption } from '#ui-kit/components/SelectOptions.tsx';
import { Specimen } from '../Specimen.tsx';

/**
 * One icon element is enough for all the microphones, since React can render the same element in
 * many places.
 */
const mic = <Icon of={Mic} size={20} />;
/**
 * Each entry has its own purpose: the second label is too long for its box, and the third option
 * is disabled and so shows a row that cannot be picked. The first is also the fixed value of the
 * disabled select, so its place matters.
 */
const microphones: SelectOption[] = [
  { value: 'default', label: 'Default', icon: mic },
  { value: 'headset', label: 'Headset with a name that is longer than any box it could ever stand in', icon: mic },
  { value: 'gone', label: 'Unplugged', icon: mic, isDisabled: true },
  { value: 'studio', label: 'Studio', icon: mic },
];
/**
 * Covers -12 to 12 in whole hours. Index 0 gives "UTC-12", where the minus comes from the number
 * itself; index 12 gives "UTC+0" and index 24 gives "UTC+12", where the plus has to be added.
 */
const zones = Array.from({ length: 25 }, (_, index) => ({
  value: index - 12,
  label: `UTC${index < 12 ? '' : '+'}${index - 12}`,
}));

/**
 * The options already loaded serve as the offset, so no page number is kept. The search is applied
 * before the cut, which means the offset counts matches and not rooms. It respects case: "Room 5"
 * finds Room 5 and Room 50.
 */
const loadRooms = async (search: string, loaded: readonly SelectOption[]) => {
  // A delay in place of a real request, long enough for the loading state to be seen. It comes on
  // top of the debounceTimeout of 200 given to the select.
  await new Promise((resolve) => setTimeout(resolve, 300));
  const found = Array.from({ length: 50 }, (_, index) => ({ value: index, label: `Room ${index + 1}` })).filter(
    (room) => room.label.includes(search),
  );
  // With all 50 rooms the calls return 20, 20 and 10 options: after 0 loaded, 20 < 50 promises
  // more, after 20 so does 40 < 50, and after 40 the test 60 < 50 ends it. The comparison is
  // strict, so exactly 20 matches do not lead to an extra empty page.
  return { options: found.slice(loaded.length, loaded.length + 20), hasMore: loaded.length + 20 < found.length };
};

/**
 * InputSelect supplies the options to draw and the callback that takes the chosen one. A row has
 * to pass the whole option, not its value, for the choice to reach onSelectOption. The height is
 * limited so that 25 zones do not make a menu of full length.
 */
const showZones = ({ options, selectOptionCallback }: InputSelectDropdown<SelectOption>) => (
  <Menu style={{ maxHeight: 200 }}>
    {options.map((option) => (
      <MenuItem key={option.value} onClick={() => selectOptionCallback(option)}>
        {option.label}
      </MenuItem>
    ))}
  </Menu>
);

const Selects = () => {
  // Null stands for no choice yet, so both microphone selects start empty.
  const [microphone, setMicrophone] = useState<SelectOption | null>(null);
  // Index 15 is the option with value 3, labelled "UTC+3". Starting from an element of the list
  // gives the three zone controls a selection at once.
  const [zone, setZone] = useState<SelectOption | undefined>(zones[15]);
  // Holds the whole option and not just its value, so the label of the chosen room is at hand even
  // when the loaded pages no longer contain it.
  const [room, setRoom] = useState<SelectOption | null>(null);
  const [isDialogShown, setDialogShown] = useState(false);

  // A function that returns an element, not a component: a component defined inside Selects would
  // be a new type on each render, and React would mount the select anew each time. The id is a
  // parameter because the select appears twice on the page and ids must not repeat.
  const microphoneSelect = (id: string) => (
    <Select id={id} label="Microphone" options={microphones} value={microphone} onChange={setMicrophone} />
  );
  // The dialog stands beside the specimens and is hidden by a prop. Its select uses the same state
  // as the first one, so opening the dialog shows the microphone already chosen on the page.
  return (
    <>
      <Specimen of="InputSelect: its options can be typed, its drop-down is drawn by the caller">
        <div style={{ width: 200 }}>
          <InputSelect<SelectOption>
            id="kit-typed-zone"
            aria-label="Time zone"
            options={zones}
            selected={zone}
            onSelectOption={setZone}
            dropdownContent={showZones}
          />
        </div>
      </Specimen>
      <Specimen of="Select: plain, searchable, small, with an error, disabled">
        <div style={{ width: 280 }}>{microphoneSelect('kit-microphone')}</div>
        <div style={{ width: 280 }}>
          <Select id="kit-zone" label="Time zone" options={zones} value={zone} onChange={setZone} isSearchable />
        </div>
        <div style={{ width: 160 }}>
          <Select id="kit-small" label="Small" variant="small" options={zones} value={zone} onChange={setZone} />
        </div>
        <div style={{ width: 200 }}>
          <Select id="kit-select-error" label="Wrong" options={microphones} errorText="Choose one" />
        </div>
        <div style={{ width: 200 }}>
          <Select id="kit-select-disabled" label="Disabled" options={microphones} value={microphones[0]} isDisabled />
        </div>
      </Specimen>
      <Specimen of="Options loaded page by page, and a select in a dialog">
        <div style={{ width: 280 }}>
          <SelectAsyncPaginate
            id="kit-rooms"
            label="Room"
            loadOptions={loadRooms}
            value={room}
            onChange={setRoom}
            isSearchable
            debounceTimeout={200}
          />
        </div>
        <IconButton id="kit-select-dialog" text="In a dialog" onClick={() => setDialogShown(true)} />
      </Specimen>
      <Dialog isHidden={!isDialogShown} title="Devices" onClose={() => setDialogShown(false)}>
        {microphoneSelect('kit-dialog-microphone')}
      </Dialog>
    </>
  );
};

export default Selects;
