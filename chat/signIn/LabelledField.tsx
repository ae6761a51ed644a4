import type { ComponentProps } from 'react';
import { ChatTextField } from '../theme/ChatTextField.tsx';
import styles from './forms.module.css';

/** A text field under its name. */
export const LabelledField = ({ label, ...fieldProps }: { label: string } & ComponentProps<typeof ChatTextField>) => (
  <label className={styles.label}>
    {label}
    <ChatTextField fullWidth {...fieldProps} />
  </label>
);
