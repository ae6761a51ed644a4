import { type ComponentPropsWithoutRef, type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { useTheme } from '../AppliedTheme.tsx';
import { ThemeId } from '../constants.ts';
import { darkPalette, lightPalette } from '../palettes.ts';
import styles from './ColorPicker.module.css';

interface ColorPickerProps extends Omit<ComponentPropsWithoutRef<'input'>, 'type' | 'value' | 'onSelect'> {
  /** Drawn over the colour. */
  icon?: ReactNode;
  /** "#rrggbb": the colour that the platform's dialog starts with. */
  value?: string;
  /** Once for each chosen colour; `reset` shows the start colour again. */
  onSelect?(color: string, reset: () => void): void;
}

export const ColorPicker = ({ icon, value, onSelect, className = '', ...inputProps }: ColorPickerProps) => {
  const theme = useTheme();
  const startColor = value ?? (theme.name === ThemeId.light ? lightPalette : darkPalette).accent01;
  const input = useRef<HTMLInputElement>(null);

  const reset = useEffectEvent(() => {
    if (input.current) input.current.value = startColor;
  });
  const report = useEffectEvent(() => onSelect?.(input.current!.value, reset));

  useEffect(() => {
    const element = input.current!;
    reset();
    // The browser's own event: React reports every move within the dialog.
    const onCommit = () => report();
    element.addEventListener('change', onCommit);
    return () => element.removeEventListener('change', onCommit);
  }, []);

  return (
    <span className={`${styles.picker} ${className}`}>
      <input {...inputProps} ref={input} type="color" className={styles.input} />
      {icon && <span className={styles.icon}>{icon}</span>}
    </span>
  );
};
