import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { EffectPath } from '#modules/Effects/EffectsForm.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { useEffectsForm } from './useEffectField.ts';
import styles from './VideoEffectsForm.module.css';

interface VideoEffectSwitchProps {
  id?: string;
  title: string;
  /** What the section sets; it is on while any of them has a value. */
  fieldName: readonly EffectPath[];
  onChange?(isOn: boolean): void;
  children: ReactNode;
  'data-stats'?: StatsId;
}

/** A section of the effects form. Its content is seen while it is on. */
export const VideoEffectSwitch = observer(
  ({ title, fieldName, onChange, children, ...switchProps }: VideoEffectSwitchProps) => {
    const form = useEffectsForm();
    const isOn = form.isOn(fieldName);

    const change = () => {
      form.switch(fieldName, !isOn);
      onChange?.(!isOn);
    };
    return (
      <section className={styles.section}>
        <Toggle
          {...switchProps}
          fullWidth
          labelPosition="left"
          label={
            <FigmaTypography size="main-text-medium" className={styles.title}>
              {title}
            </FigmaTypography>
          }
          checked={isOn}
          onChange={change}
        />
        {isOn && <div className={styles.content}>{children}</div>}
      </section>
    );
  },
);
