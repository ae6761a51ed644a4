import { clsx } from 'clsx';
import type { CSSProperties, ElementType, ReactNode } from 'react';
import { useMediaQuery } from '../hooks/useMediaQuery.ts';
import { MediaQuery } from '../constants.ts';
import type { PolymorphicProps } from '../polymorphic.ts';
import { typographyFont, type TypographySize } from '../typography.ts';
import variants from './ButtonVariant.module.css';
import { FigmaTypography } from './FigmaTypography.tsx';
import styles from './IconButton.module.css';
import { LoaderIcon } from './Loader.tsx';
import { Tooltip, type TooltipProps } from './Tooltip.tsx';

/** The name of a button's colour set. */
export type ButtonVariant =
  | 'primary'
  | 'red'
  | 'green'
  | 'secondary'
  | 'primary-red'
  | 'primary-green'
  | 'mute'
  | 'primary-selected'
  | 'secondary-selected'
  | 'red-selected'
  | 'primary-red-selected'
  | 'mute-selected';

interface ButtonProps {
  /** The element gets this id with "-icon-button" behind it: tours and styles find it by that. */
  id?: string;
  text?: ReactNode;
  hideText?: boolean;
  /** Hides the label while the query matches. */
  hideTextBreakPoint?: MediaQuery;
  icon?: ReactNode;
  iconAtEnd?: ReactNode;
  children?: ReactNode;
  /** A loader takes the icon's place. The button stays enabled. */
  loading?: boolean;
  variant?: ButtonVariant;
  subVariant?: 'clear' | 'link' | 'menuItem' | 'indicator';
  size?: 'large' | 'medium' | 'small' | 'tiny';
  fullWidth?: boolean;
  isSelected?: boolean;
  textSize?: TypographySize;
  textColor?: string;
  iconColor?: string;
  iconColorHover?: string;
  /** Colour of text and icon while disabled. */
  iconColorDisabled?: string;
  /** Background while disabled. */
  disabledColor?: string;
  backgroundColorDisabled?: string;
  outerBorderOnHover?: boolean;
  /** Number in a badge at the corner, or a text such as "99+"; none for 0. */
  counterValue?: number | string;
  /** A pulsing dot at the corner. */
  indicator?: boolean;
  /** A button without a size and shape of its own is small while the query matches. */
  autoSmallBreakPoint?: MediaQuery;
  tooltip?: ReactNode;
  tooltipDisabled?: boolean;
  tooltipProps?: Partial<TooltipProps>;
  onTooltipOpen?(): void;
  onTooltipClosed?(): void;
  className?: string;
  style?: CSSProperties;
}

export type IconButtonProps<Element extends ElementType = 'button'> = PolymorphicProps<Element, ButtonProps>;

/**
 * The kit's one button: an icon, a label or both. Where no label is seen, its text or the tooltip's names the button to
 * screen readers; give an `aria-label` when neither is plain text.
 */
export function IconButton<Element extends ElementType = 'button'>(props: IconButtonProps<Element>): ReactNode {
  const {
    id,
    text,
    hideText = false,
    hideTextBreakPoint,
    icon,
    iconAtEnd,
    children,
    loading = false,
    variant = 'secondary',
    subVariant,
    size,
    fullWidth = false,
    isSelected = false,
    textSize = subVariant === 'link' ? 'main-link' : 'main-text-medium',
    textColor,
    iconColor,
    iconColorHover,
    iconColorDisabled,
    disabledColor,
    backgroundColorDisabled,
    outerBorderOnHover = false,
    counterValue,
    indicator = false,
    autoSmallBreakPoint,
    tooltip,
    tooltipDisabled,
    tooltipProps,
    onTooltipOpen,
    onTooltipClosed,
    as,
    type = 'button',
    className = '',
    style,
    ...elementProps
  } = props as IconButtonProps;

  const isTextHiddenByWidth = useMediaQuery(hideTextBreakPoint ?? never);
  const isNarrow = useMediaQuery(autoSmallBreakPoint ?? MediaQuery.WIDTH_640);

  const hasLabel = Boolean(text) && !hideText && !isTextHiddenByWidth;
  const isSelectedLook = isSelected && (!subVariant || subVariant === 'indicator');
  const metrics = size ?? (isNarrow && !subVariant && 'small');
  const Element: ElementType = as ?? 'button';
  const font = typographyFont(textSize);
  const isNamedByContent = hasLabel || typeof children === 'string';
  const name = elementProps['aria-label'] ?? (isNamedByContent ? undefined : plainText(text, tooltip));

  const button = (
    <Element
      type={as ? undefined : type}
      aria-label={name}
      // Such a name is read in place of all that the button shows.
      aria-description={name && counterValue ? String(counterValue) : undefined}
      {...elementProps}
      id={id && `${id}-icon-button`}
      data-testid={id}
      className={clsx(
        styles.button,
        colorSet(isSelectedLook ? `${variant}-selected` : variant),
        metrics && styles[metrics],
        subVariant && styles[subVariant],
        isSelectedLook && styles.selected,
        fullWidth && styles.fullWidth,
        outerBorderOnHover && styles.outerBorderOnHover,
        className,
      )}
      style={
        {
          '--font': font ?? 'initial',
          ...(textColor && { '--text': textColor, '--hover-text': textColor, '--pressed-text': textColor }),
          ...(iconColor && { '--icon': iconColor, '--hover-icon': iconColor, '--pressed-icon': iconColor }),
          ...(iconColorHover && !isSelectedLook && { '--hover-icon': iconColorHover }),
          '--disabled-content': iconColorDisabled,
          '--disabled-button': disabledColor ?? (subVariant === 'indicator' ? undefined : backgroundColorDisabled),
          ...style,
        } as CSSProperties
      }
    >
      {loading ? <LoaderIcon /> : icon}
      {hasLabel && (
        <FigmaTypography size={textSize} className={styles.label}>
          {text}
        </FigmaTypography>
      )}
      {children}
      {iconAtEnd}
      {Boolean(counterValue) && (
        <FigmaTypography
          size="label-text-bold"
          className={clsx(styles.counter, autoSmallBreakPoint && isNarrow && styles.counterFurtherOut)}
        >
          {counterValue}
        </FigmaTypography>
      )}
      {indicator && <span className={styles.dot} />}
    </Element>
  );

  if (!tooltip) return button;
  return (
    <Tooltip
      id={id && `${id}-button-tooltip`}
      {...tooltipProps}
      title={tooltip}
      disabled={tooltipDisabled}
      onOpen={onTooltipOpen}
      onClose={onTooltipClosed}
    >
      {button}
    </Tooltip>
  );
}

const never = '@media not all';

const colorSet = (name: string) => variants[name] ?? variants.secondary;

const plainText = (...texts: ReactNode[]) => texts.find((text) => typeof text === 'string');
