/*
 * Offers a password input with a visibility toggle and, built on it, a variant bound to a form.
 * The bound one takes its value and message from the same hooks as the plain text field and adds
 * the Caps Lock notice in front of the message. Visibility is local state of the inner input, so
 * the form knows nothing of it.
 */
import Eye from 'lucide-react/icons/eye';
import EyeOff from 'lucide-react/icons/eye-off';
import { type KeyboardEvent, useState } from 'react';
import type { FieldValues } from 'react-hook-form';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Input, type InputProps } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import { type FormInputProps, useTextField } from './FormInput.tsx';
import styles from './FormInput.module.css';
import { useFormField } from './useFormField.ts';

/** A field for a new password: it can show what is typed, and tells when Caps Lock is on. */
export function PasswordFormInput<Fields extends FieldValues>({
  form,
  name,
  rules,
  ...inputProps
}: Omit<FormInputProps<Fields>, 'isQuietFor'>) {
  const { t } = useTranslation();
  const field = useTextField(form, name, rules);
  const { message, isHint, hasError, focusHandlers } = useFormField(form.control, name);
  const [isCapsLockOn, setCapsLockOn] = useState(false);

  // Browsers tell the state of Caps Lock only with an event, so the notice can first appear when a
  // key is released in this field.
  const readCapsLock = (event: KeyboardEvent) => {
    const isOn = event.getModifierState('CapsLock');
    // Without this return every released key would clear the field's error, not only a change of
    // Caps Lock.
    if (isOn === isCapsLockOn) return;
    setCapsLockOn(isOn);
    form.clearErrors(name);
  };
  return (
    <PasswordInput
      {...inputProps}
      {...field}
      hasError={hasError}
      onKeyUp={readCapsLock}
      onFocus={focusHandlers.onFocus}
      onBlur={() => {
        // Both calls are needed: the first ends the focus, the second lets the form mark the field
        // as touched.
        focusHandlers.onBlur();
        field.onBlur();
      }}
    >
      <InputMessage isHint={isHint} className={styles.message}>
        {isCapsLockOn && (
          <span className={styles.capsLock}>
            {t('auth.capsLockIsOn')}
            {message && t('auth.and')}
          </span>
        )}
        {message}
      </InputMessage>
    </PasswordInput>
  );
}

/** Starts hidden; the eye beside it shows the text. */
export const PasswordInput = (inputProps: InputProps) => {
  const { t } = useTranslation();
  const [isShown, setShown] = useState(false);
  // The type comes after the spread props, so a caller's own type cannot override the toggle.
  return (
    <Input
      fullWidth
      className={styles.field}
      {...inputProps}
      type={isShown ? 'text' : 'password'}
      afterInputElement={
        <IconButton
          id="toggle-password"
          size="large"
          icon={<Icon of={isShown ? EyeOff : Eye} />}
          aria-label={t('auth.showPassword')}
          aria-pressed={isShown}
          disabled={inputProps.disabled}
          onClick={() => setShown(!isShown)}
        />
      }
    />
  );
};
