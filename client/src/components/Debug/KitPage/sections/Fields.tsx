/*
 * Shows the text fields of the kit: Input, NewInput and InputPhone, in their sizes, states and
 * decorations. Most fields keep their own text from defaultValue. Those with a clear button that
 * the page handles itself are controlled by state in Fields, and the phone fields are bound to a
 * form that lives in Phones.
 */
import Search from 'lucide-react/icons/search';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ClearButton, Input } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { InputPhone } from '#ui-kit/components/InputPhone.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { Specimen } from '../Specimen.tsx';

/**
 * Both ways of clearing are here: kit-clearable and kit-digits have their state emptied by a
 * handler on this page, while kit-own and kit-area pass showClearButton without value or onClear,
 * which leaves the clearing to NewInput.
 */
const Fields = () => {
  // Starts with a text that already satisfies the mask. The mask drops whatever is not a digit, so
  // "1a2" becomes "12" and "abc" becomes an empty string. The state stays a string, which lets it
  // be empty and keep leading zeros.
  const [digits, setDigits] = useState('12');
  // The field shows this value, so its clear button works by setting the state to an empty string
  // and need not touch the DOM. Without the onChange that writes back here, typing would have no
  // effect.
  const [name, setName] = useState('Anna');
  return (
    <>
      <Specimen of="Input: large, medium, small, low">
        <Input id="kit-name" label="User name" placeholder="Enter your name" required />
        <Input id="kit-medium" label="Medium" variant="medium" defaultValue="Text" />
        <Input
          aria-label="Small"
          variant="small"
          placeholder="Search"
          startInputElement={<Icon of={Search} size={20} />}
        />
        <Input label="Low" variant="medium" heightSize="medium" placeholder="Low" />
      </Specimen>
      <Specimen of="With an error, with a hint, disabled, with a clear button">
        <Input id="kit-wrong" label="E-mail" defaultValue="anna@" hasError>
          <InputMessage>The email must be a valid</InputMessage>
        </Input>
        <Input label="Password" type="password" defaultValue="secret">
          <InputMessage isHint>6 characters or more</InputMessage>
        </Input>
        <Input label="Disabled" defaultValue="Nobody can change this" disabled />
        <Input
          id="kit-clearable"
          label="Clearable"
          value={name}
          onChange={(event) => setName(event.target.value)}
          endInputElement={<ClearButton id="kit-clear" onClick={() => setName('')} />}
        />
      </Specimen>
      <Phones />
      <Specimen of="NewInput: a mask for digits, states, a hint, controls">
        <NewInput
          id="kit-digits"
          label="Rooms"
          value={digits}
          mask={(text) => text.replace(/\D/g, '')}
          onChange={(event) => setDigits(event.target.value)}
          onClear={() => setDigits('')}
          showClearButton
          hint="Digits only"
        />
        <NewInput id="kit-own" label="Keeps its own text" variant="large" defaultValue="Text" showClearButton />
        <NewInput label="Promo code" state="success" defaultValue="SPRING" hint="Applied" />
        <NewInput label="Promo code" state="error" defaultValue="WINTER" error="No such code" />
        <NewInput label="Disabled" defaultValue="Text" disabled />
      </Specimen>
      <Specimen of="NewInput that grows">
        <NewInput
          id="kit-area"
          label="Answer"
          placeholder="Write as much as you like"
          multiline
          fullWidth
          showClearButton
        />
      </Specimen>
    </>
  );
};

/**
 * Kept apart from Fields so that the form has its own component: a change in its state renders the
 * two phone fields again and not the whole section.
 */
const Phones = () => {
  // The keys of defaultValues must match the name props below, since control finds a field by its
  // name. With the onChange mode validation runs at each change, so an error shows up while typing
  // and not only on submit. No submit handler is needed for that. One field starts empty and the
  // other with a number, so both starting points can be seen.
  const { control, formState } = useForm({ mode: 'onChange', defaultValues: { phone: '', russian: '+375291234567' } });
  // Undefined as long as the phone field has no error; Boolean then turns it into false for
  // hasError, and the InputMessage gets no content. Reading errors from formState during render is
  // also what subscribes this component to their changes, so the read must stay here.
  const message = formState.errors.phone?.message;
  return (
    <Specimen of="InputPhone">
      <InputPhone
        id="kit-phone"
        name="phone"
        control={control}
        label="Phone"
        placeholder="Enter your phone number"
        required
        hasError={Boolean(message)}
        requiredFailedMessage="The phone number is required"
        validationFailedMessage="The phone number must be a valid"
      >
        <InputMessage>{message}</InputMessage>
      </InputPhone>
      <InputPhone id="kit-phone-ru" name="russian" control={control} label="Телефон" currentLanguage="ru-RU">
        <InputMessage />
      </InputPhone>
    </Specimen>
  );
};

export default Fields;
