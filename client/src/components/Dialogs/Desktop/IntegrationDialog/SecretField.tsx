import { NewInput, type NewInputProps } from '#ui-kit/components/NewInput.tsx';

/** Stands for a secret that exists and can't be seen any more. */
export const HIDDEN_SECRET = '*'.repeat(20);

/** A field to copy from: a click selects all of it. */
export const SecretField = (props: NewInputProps) => (
  <NewInput {...props} fullWidth readOnly spellCheck={false} onClick={(event) => event.currentTarget.select()} />
);
