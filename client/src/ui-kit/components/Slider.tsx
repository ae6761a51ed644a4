import {
  type ChangeEvent,
  type ComponentPropsWithRef,
  type ReactNode,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react';
import styles from './Slider.module.css';

interface SliderProps extends Omit<ComponentPropsWithRef<'input'>, 'type'> {
  /** The input gets this id with "-slider" behind it. */
  id?: string;
  label?: ReactNode;
  min: number;
  max: number;
  /** Without it the slider keeps its own. */
  value?: number;
  /** A row with both ends of the range under the track. */
  showMinMax?: boolean;
  [data: `data-${string}`]: unknown;
}

export const Slider = ({
  ref,
  id,
  label,
  min,
  max,
  value,
  showMinMax = false,
  onChange,
  className = '',
  ...inputProps
}: SliderProps) => {
  const range = useRef<HTMLInputElement>(null);
  // Before the first fill: a form may write its value through the reference.
  useImperativeHandle(ref, () => range.current!, []);

  const fill = (current: number) =>
    range.current!.style.setProperty('--fill', `${max > min ? ((current - min) / (max - min)) * 100 : 0}%`);
  useLayoutEffect(() => fill(value ?? range.current!.valueAsNumber));

  return (
    <label data-testid={id && `${id}-slider-root`} className={styles.root}>
      {label && (
        <span id={id && `${id}-slider-label`} className={styles.label}>
          {label}
        </span>
      )}
      <input
        {...inputProps}
        ref={range}
        type="range"
        id={id && `${id}-slider`}
        data-testid={id && `${id}-slider`}
        min={min}
        max={max}
        value={value}
        className={`${styles.range} ${className}`}
        onChange={(event: ChangeEvent<HTMLInputElement>) => {
          const moved = event.target.valueAsNumber;
          onChange?.(event);
          fill(moved);
        }}
      />
      {showMinMax && (
        <span className={styles.ends} aria-hidden>
          <span>{min}</span>
          <span>{max}</span>
        </span>
      )}
    </label>
  );
};
