import { useState } from 'react';
import { type Control, type FieldError, type FieldPath, type FieldValues, get, useFormState } from 'react-hook-form';

/**
 * How a field of the account forms shows what is wrong with it: while somebody types, or before they have been there,
 * as a hint, afterwards as an error. That a field is still empty only keeps the form from being sent.
 */
export function useFormField<Fields extends FieldValues>(
  control: Control<Fields>,
  name: FieldPath<Fields>,
  /** Nothing is said while this holds. */
  isQuiet = false,
) {
  const [isFocused, setFocused] = useState(false);
  const { errors, touchedFields } = useFormState({ control, name });
  const error = get(errors, name) as FieldError | undefined;
  const isTouched = Boolean(get(touchedFields, name));

  const message = !isQuiet && error?.type !== 'required' ? error?.message : undefined;
  const isHint = isFocused || !isTouched;
  return {
    message,
    isHint,
    hasError: Boolean(message) && !isHint,
    focusHandlers: { onFocus: () => setFocused(true), onBlur: () => setFocused(false) },
  };
}
