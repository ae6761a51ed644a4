/*
 * Shows menus opened by buttons: rows that close or stay open, nested menus, single choice, split
 * buttons, alignments, sheets and a popup near the window's corner. A button gets its popup as an
 * element in its menu or indicatorMenu prop, and the popup holds the Menu with its rows. Two such
 * elements are built once at module level and used by several buttons. Menus itself keeps only
 * what the first two buttons print: how often one closed and what was chosen in the other.
 */
import Camera from 'lucide-react/icons/camera';
import Grid from 'lucide-react/icons/grid-2x2';
import Languages from 'lucide-react/icons/languages';
import Mic from 'lucide-react/icons/mic';
import Phone from 'lucide-react/icons/phone';
import Trash from 'lucide-react/icons/trash-2';
import { useState } from 'react';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu, MenuDivider, MenuSection } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import type { PopupAlignment } from '#ui-kit/popupPosition.ts';
import { Specimen } from '../Specimen.tsx';

/**
 * Each name is a React key, and in the single-choice menu also the data-value of its row, so the
 * names must differ.
 */
const languages = ['English', 'Русский', 'Deutsch'];

/**
 * Used in three places: as the submenu of a row, as the menu of the link button and as the menu of
 * the button in the scrolling box. A change to its alignment or offsets shows in all of them. The
 * tick stays on the first language because the selection depends on the index and not on state.
 */
const languageMenu = (
  <Popup alignment="right-bottom" alignmentOptions={{ xOffset: 10, yOffset: 10 }}>
    <Menu isChildMenu>
      {languages.map((language, index) => (
        <MenuItem key={language} checkMark isSelected={index === 0}>
          {language}
        </MenuItem>
      ))}
    </Menu>
  </Popup>
);

/**
 * Shared by the three split buttons, so the two camera buttons open a list of microphones as well.
 * It has no state behind it: the built-in microphone stays marked whichever row is clicked.
 */
const deviceMenu = (
  <Popup alignment="top-center" alignmentOptions={{ yOffset: -4 }}>
    <Menu>
      <MenuSection title="Microphone" subtitle="Others hear you through it">
        <MenuItem icon={<Icon of={Mic} />} isSelected>
          Built-in microphone
        </MenuItem>
        <MenuItem icon={<Icon of={Mic} />}>Headset</MenuItem>
      </MenuSection>
    </Menu>
  </Popup>
);

/**
 * Each entry becomes a button with a popup of that alignment. The last one is not a valid
 * alignment; the cast gets it past the compiler so that the page shows what the popup does with a
 * value it does not know. The annotation still checks the other entries.
 */
const alignments: PopupAlignment[] = [
  'right',
  'left-bottom',
  'bottom-right',
  'top-right',
  'top-center',
  'left-top',
  'left-center',
  'center-bottom',
  'right-bottom',
  'left-bottom-button',
  'unknown alignment' as PopupAlignment,
];

/**
 * The first menu mixes rows that differ in what a click does: a plain row, one that contains a
 * checkbox and one that opens a submenu. The second passes keepMenuOpen "click-inside", so a
 * choice can be changed without opening the menu again. The button in the scrolling box sits in
 * content 240 high inside a box of 96, which leaves enough to scroll for its popup to be seen
 * following it.
 */
const Menus = () => {
  // Counts the calls of onClose and is printed on the button itself, so a click that left the menu
  // open can be told from one that closed it. The updater form keeps the count right even if two
  // closings come before a render.
  const [closings, setClosings] = useState(0);
  // onSelect hands over a list, from which the first entry is taken. If the list is empty that
  // entry is undefined, and the text falls back to "nothing", the same word as at the start.
  const [choice, setChoice] = useState('nothing');
  // The corner button is fixed near the right and bottom edges, where a popup has little room. Its
  // Popup names no alignment, so the default placement is what gets tested there.
  return (
    <>
      <Specimen of="Tick boxes and a nested menu stay open, a plain row closes">
        <DropDownButton
          id="kit-menu"
          text={`Closed ${closings} times`}
          onClose={() => setClosings((count) => count + 1)}
          menu={
            <Popup alignment="left-bottom">
              <Menu>
                <MenuSection title="View" subtitle="How the call looks for you">
                  <MenuItem id="kit-plain" icon={<Icon of={Grid} />}>
                    A plain row
                  </MenuItem>
                  <MenuItem id="kit-tick" icon={<Icon of={Camera} />}>
                    <Checkbox label="People without video" labelPosition="left" />
                  </MenuItem>
                  <MenuItem id="kit-nested" icon={<Icon of={Languages} />} menu={languageMenu}>
                    Language
                  </MenuItem>
                </MenuSection>
                <MenuDivider />
                <MenuItem id="kit-explained" toolTipText="Why it is so">
                  An explained row
                </MenuItem>
                <MenuItem disabled icon={<Icon of={Phone} />}>
                  Disabled
                </MenuItem>
                <MenuItem variant="red" icon={<Icon of={Trash} />}>
                  Delete
                </MenuItem>
                <MenuDivider />
              </Menu>
            </Popup>
          }
        />
        <DropDownButton
          id="kit-choice"
          text={`Chosen: ${choice}`}
          variant="primary"
          keepMenuOpen="click-inside"
          menu={
            <Popup alignment="left-bottom">
              <Menu select="single" onSelect={([chosen]) => setChoice(chosen?.value ?? 'nothing')}>
                {languages.map((language) => (
                  <MenuItem key={language} data-value={language}>
                    {language}
                  </MenuItem>
                ))}
              </Menu>
            </Popup>
          }
        />
        <DropDownButton subVariant="link" text="A link" showIndicator menu={languageMenu} />
      </Specimen>
      <Specimen of="Split button">
        <ToolbarDropDownButton icon={<Icon of={Mic} />} tooltip="Microphone" indicatorMenu={deviceMenu} />
        <ToolbarDropDownButton
          icon={<Icon of={Camera} />}
          variant="mute"
          isSelected
          text="Camera"
          indicatorMenu={deviceMenu}
        />
        <ToolbarDropDownButton icon={<Icon of={Camera} />} aria-label="Camera" disabled indicatorMenu={deviceMenu} />
      </Specimen>
      <Specimen of="Alignments">
        {alignments.map((alignment) => (
          <DropDownButton
            key={alignment}
            size="small"
            text={alignment}
            menu={
              <Popup alignment={alignment}>
                <Menu>
                  <MenuItem>First row</MenuItem>
                  <MenuItem>Second row</MenuItem>
                </Menu>
              </Popup>
            }
          />
        ))}
      </Specimen>
      <Specimen of="A sheet on small screens; follows its button while the box scrolls">
        <DropDownButton
          id="kit-compact"
          text="As a sheet"
          menu={
            <NewPopup isCompact title="View" showSwipeIndicator>
              <Menu isCompact>
                <MenuItem icon={<Icon of={Grid} />}>Grid</MenuItem>
                <MenuItem icon={<Icon of={Camera} />}>Speaker</MenuItem>
              </Menu>
            </NewPopup>
          }
        />
        <div id="kit-scroll" style={{ width: 260, height: 96, overflow: 'auto' }}>
          <div style={{ height: 240, paddingTop: 40 }}>
            <DropDownButton id="kit-scrolled" text="Scroll me" withBackdrop={false} menu={languageMenu} />
          </div>
        </div>
      </Specimen>
      {/* Above the application's button for the support chat. */}
      <div style={{ position: 'fixed', right: 8, bottom: 80 }}>
        <DropDownButton
          id="kit-corner"
          text="Corner"
          variant="primary"
          menu={
            <Popup>
              <Menu>
                <MenuItem>Stays inside the window</MenuItem>
                <MenuItem>Second row</MenuItem>
              </Menu>
            </Popup>
          }
        />
      </div>
    </>
  );
};

export default Menus;
