/*
 * Draws a radio input within its label; while `loading`, a loader takes the input's place, so
 * there is nothing to click or focus until that ends.
 */
import { ChoiceLabel, type ChoiceProps } from './Choice.tsx';
import { Loader } from './Loader.tsx';
import styles from './RadioButton.module.css';

export const RadioButton = ({
  label,
  labelPosition,
  loading = false,
  className = '',
  style,
  ...inputProps
}: ChoiceProps) => (
  <ChoiceLabel text={label} position={labelPosition} className={`${styles.choice} ${className}`} style={style}>
    {loading ? (
      <span className={styles.loader}>
        <Loader />
      </span>
    ) : (
      <input {...inputProps} type="radio" className={styles.circle} />
    )}
  </ChoiceLabel>
);
