import type { ReactNode } from 'react';
import { type FieldPathByValue, useController } from 'react-hook-form';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import type { EventSettingsFormValues } from '../eventSettings.ts';
import styles from './sections.module.css';

interface SettingToggleProps {
  id: string;
  name: FieldPathByValue<EventSettingsFormValues, boolean>;
  label: string;
  /** Under the switch, each in a box of its own. */
  hints?: readonly string[];
  /** Belongs to the setting while it is on. */
  children?: ReactNode;
  'data-stats': StatsId;
}

/** A switch of the settings' form. */
export const SettingToggle = ({ name, hints = [], children, ...toggleProps }: SettingToggleProps) => {
  const { field } = useController<EventSettingsFormValues, typeof name>({ name });
  return (
    <div className={styles.setting}>
      <Toggle
        {...toggleProps}
        fullWidth
        labelPosition="left"
        ref={field.ref}
        checked={Boolean(field.value)}
        onChange={field.onChange}
        onBlur={field.onBlur}
      />
      {hints.map((hint) => (
        <Hint key={hint}>{hint}</Hint>
      ))}
      {children}
    </div>
  );
};

export const Hint = ({ children }: { children: ReactNode }) => <p className={styles.hint}>{children}</p>;
