/*
 * Draws the kit's button in its colours, states, sizes and shapes, one row of specimens for each
 * theme. Two rows are made from the same list of variants, the rest are written out. Nearly all
 * specimens are fixed and have no click handler; the one piece of state belongs to the button that
 * switches between muted and speaking. `KitPage` finds the module by its folder and draws its
 * default export without props.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import Hand from 'lucide-react/icons/hand';
import MessageSquare from 'lucide-react/icons/message-square';
import Mic from 'lucide-react/icons/mic';
import MicOff from 'lucide-react/icons/mic-off';
import Phone from 'lucide-react/icons/phone';
import Settings from 'lucide-react/icons/settings';
import { useState } from 'react';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { type ButtonVariant, IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { Specimen } from '../Specimen.tsx';

/**
 * Feeds the rows of colour sets and of selected buttons. Each name serves as React key and label,
 * and in the first row as part of the id, `primary-red` giving `kit-primary-red`, so it may stand
 * here only once. The type rejects a wrong name but doesn't notice a missing one: a new variant
 * has to be added by hand.
 */
const variants: ButtonVariant[] = ['primary', 'secondary', 'red', 'green', 'primary-red', 'primary-green', 'mute'];

/**
 * One element for many buttons: React elements are immutable, so the same one can stand in several
 * places.
 */
const mic = <Icon of={Mic} />;

/**
 * The section's id comes from the file's name, and the link specimen points at `#Buttons`:
 * renaming the file means changing that address too.
 */
const Buttons = () => {
  // Starts muted. A click flips icon, text and selection together, so the specimen shows one
  // variant both selected and not.
  const [isMuted, setMuted] = useState(true);
  // The cast in the first row passes a variant outside the type on purpose, to show how the button
  // takes an unknown name. Specimens with neither text nor tooltip have an `aria-label` for a
  // name. The counters show one digit and three, 7 and 128.
  return (
    <>
      <Specimen of="Colour sets">
        {variants.map((variant) => (
          <IconButton key={variant} id={`kit-${variant}`} variant={variant} icon={mic} text={variant} />
        ))}
        <IconButton
          id="kit-unknown"
          variant={'unknown' as ButtonVariant}
          icon={mic}
          text="unknown"
          data-stats="ui_room_help"
        />
      </Specimen>
      <Specimen of="Selected">
        {variants.map((variant) => (
          <IconButton key={variant} variant={variant} icon={mic} aria-label={variant} isSelected />
        ))}
        <IconButton
          variant="mute"
          icon={<Icon of={isMuted ? MicOff : Mic} />}
          text={isMuted ? 'Muted' : 'Speaking'}
          isSelected={isMuted}
          onClick={() => setMuted(!isMuted)}
        />
      </Specimen>
      <Specimen of="Disabled and loading">
        <IconButton variant="primary" text="Disabled" icon={mic} disabled />
        <IconButton icon={mic} aria-label="Disabled" disabled />
        <IconButton subVariant="link" text="Disabled link" disabled />
        <IconButton variant="primary" text="Loading" icon={mic} loading />
        <IconButton text="Loading and disabled" loading disabled />
      </Specimen>
      <Specimen of="Sizes: large, small, tiny">
        <IconButton size="large" icon={mic} text="Large" />
        <IconButton size="large" icon={mic} aria-label="Large" />
        <IconButton size="small" icon={mic} text="Small" />
        <IconButton size="small" icon={mic} aria-label="Small" />
        <IconButton size="tiny" icon={<Icon of={ChevronDown} size={16} />} aria-label="Tiny" />
      </Specimen>
      <Specimen of="Shapes: clear, link, indicator">
        <IconButton subVariant="clear" icon={<Icon of={Settings} />} text="Clear" />
        <IconButton subVariant="link" text="Link" as="a" href="#Buttons" />
        <div style={{ height: 48 }}>
          <IconButton subVariant="indicator" icon={<Icon of={ChevronDown} size={16} />} aria-label="More" />
        </div>
        <div style={{ height: 48 }}>
          <IconButton subVariant="indicator" icon={<Icon of={ChevronDown} size={16} />} aria-label="More" isSelected />
        </div>
      </Specimen>
      <Specimen of="Counter, indicator, tooltip, label hidden in a narrow window">
        <IconButton icon={<Icon of={MessageSquare} />} tooltip="Chat" counterValue={7} />
        <IconButton icon={<Icon of={MessageSquare} />} tooltip="Chat" counterValue={128} />
        <IconButton icon={<Icon of={Hand} />} tooltip="Raise hand" indicator />
        <IconButton
          variant="primary-red"
          icon={<Icon of={Phone} />}
          text="Leave"
          hideTextBreakPoint={MediaQuery.WIDTH_640}
        />
        <IconButton icon={<Icon of={Settings} />} text="Outlined under the pointer" outerBorderOnHover />
      </Specimen>
      <Specimen of="Full width">
        <IconButton variant="primary" text="Join the meeting" fullWidth />
      </Specimen>
    </>
  );
};

/**
 * The page's glob imports only `default`, so a named export alone would leave the section without
 * a component.
 */
export default Buttons;
