/*
 * A check box with its text, laid out by `ChoiceLabel`. Class and style go to the label around it,
 * while the remaining properties reach the native input.
 */
import { ChoiceLabel, type ChoiceProps } from './Choice.tsx';
import styles from './Checkbox.module.css';
import { Loader } from './Loader.tsx';

interface CheckboxProps extends ChoiceProps {
  /** Only names the elements for tests. */
  id?: string;
  /** A checked box keeps its border. */
  inverted?: boolean;
}

export const Checkbox = ({
  id,
  label,
  labelPosition,
  loading = false,
  required = false,
  inverted = false,
  className,
  style,
  ...inputProps
}: CheckboxProps) => {
  // A required box without a label still gets its star. The star is hidden from screen readers
  // because the input's `required` already tells them, and the no-break space keeps it beside the
  // last word.
  const text = (label || required) && (
    <>
      {label}
      {required && (
        <span aria-hidden className={styles.required}>
          {'\u00A0*'}
        </span>
      )}
    </>
  );
  // While loading, the input is removed, so one that is not controlled by its caller starts again
  // from its default afterwards.
  return (
    <ChoiceLabel
      data-testid={id && `${id}-checkbox-label`}
      text={text}
      position={labelPosition}
      className={className}
      style={style}
    >
      {loading ? (
        <span className={styles.loader}>
          <Loader enabled />
        </span>
      ) : (
        <input
          {...inputProps}
          type="checkbox"
          required={required}
          data-testid={id && `${id}-checkbox`}
          className={`${styles.box} ${inverted ? styles.inverted : ''}`}
        />
      )}
    </ChoiceLabel>
  );
};
