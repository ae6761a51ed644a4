/*
 * Gives a component one value of the effects form by its path, in two copies: the actual and the
 * stored one. `setValue` and `reset` write both, while `register` reads and writes only the actual
 * one.
 */
import type { ChangeEvent } from 'react';
import { type EffectPath, type EffectsForm, valueAt } from '#modules/Effects/EffectsForm.ts';
import { createStrictContext } from '#shared/createStrictContext.ts';

export const [useEffectsForm, EffectsFormContext] = createStrictContext<EffectsForm>();

/** One value of the effects form around the component, which must observe. */
export function useEffectField<Value>(path: EffectPath) {
  const form = useEffectsForm();
  // The type is the caller's word: nothing checks that the value at the path is a `Value`.
  const actualValue = valueAt(form.actualEffects, path) as Value | undefined;
  const setActualValue = (value: Value | undefined) => form.setActual(path, value);
  const setStoredValue = (value: Value | undefined) => form.setStored(path, value);
  const setValue = (value: Value | undefined) => {
    setActualValue(value);
    setStoredValue(value);
  };
  return {
    actualValue,
    storedValue: valueAt(form.storedEffects, path) as Value | undefined,
    setActualValue,
    setValue,
    reset: () => setValue(undefined),
    /** Binds an input for text to what is shown. */
    register: () => ({
      value: String(actualValue ?? ''),
      // An input gives back text, so this suits string fields: a 5 would return as '5'.
      onChange: ({ target }: ChangeEvent<HTMLInputElement>) => setActualValue(target.value as Value),
    }),
  };
}
