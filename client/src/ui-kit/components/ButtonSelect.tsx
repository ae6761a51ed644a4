/*
 * Draws options as a row of toggle buttons and keeps the ids of the selected ones in its own
 * state. The `selected` flags of the options give the first selection; from then on a click
 * changes the state and reports the option to the caller, who need not pass anything back. A
 * different `options` array discards what was clicked and reads the flags again.
 */
import { clsx } from 'clsx';
import { type ComponentPropsWithRef, type ReactNode, useState } from 'react';
import { Badge, type BadgeProps } from './Badge.tsx';
import styles from './ButtonSelect.module.css';
import { FigmaTypography } from './FigmaTypography.tsx';
import { IconButton, type IconButtonProps } from './IconButton.tsx';

type BadgeVariant = BadgeProps['variant'];

export interface ButtonSelectOption {
  id: string;
  text?: ReactNode;
  badgeText?: ReactNode;
  badgeVariant?: BadgeVariant;
  /**
   * Empty entries are allowed so that a caller can write a condition within the list; they draw
   * nothing.
   */
  badges?: readonly ({ id: string; badgeText: ReactNode; badgeVariant?: BadgeVariant } | null | undefined | false)[];
  /** Starts selected. */
  selected?: boolean;
  disabled?: boolean;
  icon?: ReactNode;
  tooltip?: ReactNode;
  tooltipProps?: IconButtonProps['tooltipProps'];
  dataStats?: StatsId;
  dataStatsValue?: string;
}

export interface ButtonSelectProps<Option extends ButtonSelectOption = ButtonSelectOption> extends Omit<
  ComponentPropsWithRef<'div'>,
  'onChange'
> {
  /** A new list starts with its own selection; until then clicks change it here. */
  options?: readonly Option[];
  /** After every click on an option, also on the selected one. */
  onChange?(option: Option): void;
  /** After the buttons. */
  children?: ReactNode;
  disabled?: boolean;
  /** "space-equal" gives all the same width. */
  variant?: string;
  size?: IconButtonProps['size'];
  buttonVariant?: IconButtonProps['subVariant'];
  isMultiSelect?: boolean;
}

const selectedIds = (options: readonly ButtonSelectOption[] = []) =>
  options.filter((option) => option.selected).map((option) => option.id);

/** A row of buttons, of which one or, with multiple choice, several are selected. */
export function ButtonSelect<Option extends ButtonSelectOption>({
  options,
  onChange,
  children,
  disabled = false,
  variant,
  size,
  buttonVariant = 'clear',
  isMultiSelect = false,
  className = '',
  ...rowProps
}: ButtonSelectProps<Option>) {
  const [list, setList] = useState(options);
  const [selection, setSelection] = useState(() => selectedIds(options));
  // The arrays are compared by identity, so a caller that builds a new one at each render also
  // resets the selection each time. Setting state during the render makes React run the component
  // again at once, and the old selection does not reach the screen with the new options.
  if (options !== list) {
    setList(options);
    setSelection(selectedIds(options));
  }

  const select = (option: Option) => {
    // With single choice a click on the selected button leaves it selected. With multiple choice a
    // click toggles: from a and b, clicking b leaves a, while clicking c gives a, b and c.
    if (!isMultiSelect) setSelection([option.id]);
    else if (selection.includes(option.id)) setSelection(selection.filter((id) => id !== option.id));
    else setSelection([...selection, option.id]);
    // The option is passed as it came in, with its `selected` flag unchanged. With multiple choice
    // the caller has to work out from the earlier clicks whether this one selected or cleared it.
    onChange?.(option);
  };

  const look = [buttonVariant === 'clear' ? styles.framed : styles.apart, variant === 'space-equal' && styles.equal];
  return (
    <div data-testid="button-select" {...rowProps} className={clsx(styles.row, look, className)}>
      {options?.map((option) => {
        const isSelected = selection.includes(option.id);
        return (
          <IconButton
            key={option.id}
            id={option.id}
            data-stats={option.dataStats}
            data-stats-value={option.dataStatsValue}
            disabled={disabled || option.disabled}
            size={size ?? 'large'}
            icon={option.icon}
            tooltip={option.tooltip}
            tooltipProps={{
              ...option.tooltipProps,
              className: `${styles.tooltip} ${option.tooltipProps?.className ?? ''}`,
            }}
            isSelected={isSelected}
            aria-pressed={isSelected}
            {...(Boolean(option.text) && { 'aria-label': undefined })}
            subVariant={isSelected ? undefined : buttonVariant}
            onClick={() => select(option)}
          >
            {hasLabel(option) && <OptionLabel {...option} />}
          </IconButton>
        );
      })}
      {children}
    </div>
  );
}

/**
 * Decides whether the button gets any content beside its icon. A `badges` list counts by being
 * there, whatever its entries are.
 */
const hasLabel = ({ text, badgeText, badges }: ButtonSelectOption) => Boolean(text || isShown(badgeText) || badges);

/**
 * Zero is falsy but is a count worth showing, so it is let through; an empty string, null and
 * false give no badge.
 */
const isShown = (badgeText: ReactNode) => Boolean(badgeText) || badgeText === 0;

/**
 * The single badge comes before those of the list, and both turn red when no variant is given.
 */
const OptionLabel = ({ text, badgeText, badgeVariant = 'red', badges = [] }: ButtonSelectOption) => (
  <FigmaTypography size="main-text-medium" className={styles.label}>
    {text && <span className={styles.text}>{text}</span>}
    {isShown(badgeText) && <Badge variant={badgeVariant}>{badgeText}</Badge>}
    {badges.map(
      (badge) =>
        badge && (
          <Badge key={badge.id} variant={badge.badgeVariant ?? 'red'}>
            {badge.badgeText}
          </Badge>
        ),
    )}
  </FigmaTypography>
);
