/*
 * Draws one specimen each for Checkbox, RadioButton and Toggle, with their states side by side:
 * plain, ticked, disabled, disabled while ticked, and loading. Nothing is held in React state
 * here: initial ticks come from defaultChecked, so what happens after a click is left to the
 * controls themselves.
 */
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { RadioButton } from '#ui-kit/components/RadioButton.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { Specimen } from '../Specimen.tsx';

/**
 * The radio buttons come in pairs under one name, kit-radio and kit-disabled, and one button of
 * each pair starts ticked. A new button needs the name of the group it is to join.
 */
const Choices = () => (
  <>
    <Specimen of="Checkbox">
      <Checkbox id="kit-agree" label="I agree" required />
      <Checkbox label="Checked" defaultChecked />
      <Checkbox label="Inverted" defaultChecked inverted />
      <Checkbox label="Disabled" disabled />
      <Checkbox label="Disabled" disabled defaultChecked />
      <Checkbox label="Text first" labelPosition="left" />
      <Checkbox label="Loading" loading />
    </Specimen>
    <Specimen of="RadioButton">
      <RadioButton name="kit-radio" label="Everybody" defaultChecked />
      <RadioButton name="kit-radio" label="Moderators" />
      <RadioButton name="kit-disabled" label="Disabled" disabled />
      <RadioButton name="kit-disabled" label="Disabled" disabled defaultChecked />
      <RadioButton label="Loading" loading />
    </Specimen>
    <Specimen of="Toggle">
      <Toggle id="kit-toggle" label="Waiting room" />
      <Toggle label="On" defaultChecked />
      <Toggle label="Disabled" disabled />
      <Toggle label="Disabled" disabled defaultChecked />
      <Toggle label="Loading" loading />
      <div style={{ width: 280 }}>
        <Toggle label="Noise suppression" labelPosition="left" fullWidth />
      </div>
    </Specimen>
  </>
);

export default Choices;
