import { ChoiceLabel, type ChoiceProps } from './Choice.tsx';
import { Loader } from './Loader.tsx';
import styles from './Toggle.module.css';

interface ToggleProps extends ChoiceProps {
  /** The input gets this id with "-toggle" behind it, the label with "-toggle-label". */
  id?: string;
  /** Switch and text stand at the two ends of the row. */
  fullWidth?: boolean;
}

/** A switch: on or off, at once. */
export const Toggle = ({
  id,
  label,
  labelPosition,
  fullWidth = false,
  loading = false,
  className = '',
  ...inputProps
}: ToggleProps) => (
  <ChoiceLabel
    id={id && `${id}-toggle-label`}
    // The dash before "label" is a long one, and checks look for it so.
    data-testid={id && `${id}-toggle–label`}
    text={label}
    position={labelPosition}
    className={`${fullWidth ? styles.fullWidth : ''} ${className}`}
  >
    {loading ? (
      <span className={styles.loader}>
        <Loader size={24} />
      </span>
    ) : (
      <input
        // oxlint-disable-next-line jsx-a11y/role-has-required-aria-props -- the check box tells its state itself
        role="switch"
        {...inputProps}
        type="checkbox"
        id={id && `${id}-toggle`}
        data-testid={id && `${id}-toggle`}
        className={styles.track}
      />
    )}
  </ChoiceLabel>
);
