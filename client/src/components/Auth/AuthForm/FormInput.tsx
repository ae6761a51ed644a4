/*
 * Connects the text input of the UI kit to react-hook-form. The controller supplies the value and
 * handlers, useFormField decides whether a message shows as a hint or an error, and the input gets
 * both together with a button that clears it. The field hook and the clear button are exported for
 * inputs that are put together differently.
 */
import {
  type FieldPath,
  type FieldPathValue,
  type FieldValues,
  useController,
  type UseControllerProps,
  type UseFormReturn,
  type ValidationRule,
} from 'react-hook-form';
import { ClearButton, Input, type InputProps } from '#ui-kit/components/Input.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import styles from './FormInput.module.css';
import { useFormField } from './useFormField.ts';

export interface FormInputProps<Fields extends FieldValues> extends Omit<InputProps, 'form' | 'name'> {
  form: UseFormReturn<Fields>;
  name: FieldPath<Fields>;
  rules: TextRules;
  /** What is wrong with the field stays unsaid while its text is like this. */
  isQuietFor?(text: string): boolean;
}

interface TextRules {
  /**
   * This message is not shown at the field, because useFormField drops errors of the type
   * "required"; the rule still blocks sending.
   */
  required: string;
  minLength?: ValidationRule<number>;
  maxLength?: ValidationRule<number>;
  validate?(text: string): string | true;
}

/** A text field of the account forms. */
export function FormInput<Fields extends FieldValues>({
  form,
  name,
  rules,
  isQuietFor,
  ...inputProps
}: FormInputProps<Fields>) {
  const field = useTextField(form, name, rules);
  // The quiet check runs on the current text at each render. Without isQuietFor the argument is
  // undefined and falls back to false.
  const { message, isHint, hasError, focusHandlers } = useFormField(form.control, name, isQuietFor?.(field.value));
  return (
    <Input
      fullWidth
      className={styles.field}
      {...inputProps}
      {...field}
      hasError={hasError}
      endInputElement={getFormInputClearButton(name, form)}
      onFocus={focusHandlers.onFocus}
      onBlur={() => {
        // This handler replaces the one spread from the field, so it has to call both. The first
        // ends the focus; the second marks the field as touched, without which its message would
        // stay a hint.
        focusHandlers.onBlur();
        field.onBlur();
      }}
    >
      <InputMessage isHint={isHint} className={styles.message}>
        {message}
      </InputMessage>
    </Input>
  );
}

/** The text of the form's field and what the element reports. */
export function useTextField<Fields extends FieldValues>(
  { control }: UseFormReturn<Fields>,
  name: FieldPath<Fields>,
  rules: TextRules,
) {
  const { field } = useController({ control, name, rules: rules as UseControllerProps<Fields>['rules'] });
  return { ...field, value: field.value as string };
}

/** Nothing for an empty field. */
export function getFormInputClearButton<Fields extends FieldValues>(
  name: FieldPath<Fields>,
  { getValues, setValue, setFocus }: Pick<UseFormReturn<Fields>, 'getValues' | 'setValue' | 'setFocus'>,
) {
  if (!getValues(name)) return undefined;
  const clear = () => {
    // The button bypasses the input's change handler, so validation and the dirty mark are
    // requested here.
    setValue(name, '' as FieldPathValue<Fields, typeof name>, { shouldValidate: true, shouldDirty: true });
    // The button disappears with the text, so the focus is put back into the field.
    setFocus(name);
  };
  return <ClearButton id={`${name}-clear`} onClick={clear} />;
}
