import type { ChangeEvent, ReactNode } from 'react';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import styles from './SelectFileInputOption.module.css';

interface SelectFileInputOptionProps {
  text: ReactNode;
  kind: string;
  accept?: string;
  /** Opens this camera instead of the device's files. */
  capture?: 'user' | 'environment';
  icon: ReactNode;
  onChange(event: ChangeEvent<HTMLInputElement>): void;
}

/** A row of a menu that lets the person choose a file of the device. */
export const SelectFileInputOption = ({ text, kind, icon, ...inputProps }: SelectFileInputOptionProps) => {
  const id = `select-file-${kind}`;
  return (
    <MenuItem id={`menu-item-${kind}`} icon={icon} className={styles.option}>
      <label htmlFor={id} className={styles.label}>
        {text}
        <input {...inputProps} id={id} type="file" hidden />
      </label>
    </MenuItem>
  );
};
