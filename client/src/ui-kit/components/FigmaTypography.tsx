/*
 * Turns a named text style into an element that carries the font of that style. The size picks
 * both the font and, for the three headings, the tag; the other settings become inline style, and
 * whatever is left goes to the element untouched. The variant for preformatted text runs through
 * the same component.
 */
import type { CSSProperties, ElementType, ReactNode } from 'react';
import type { PolymorphicProps } from '../polymorphic.ts';
import { lineClampStyle } from '../textStyles.ts';
import { typographyFont, type TypographySize } from '../typography.ts';
import styles from './FigmaTypography.module.css';

interface TypographyProps {
  size?: TypographySize;
  color?: string;
  center?: boolean;
  /** Cuts the text after so many lines. */
  multilineWithEllipsis?: number;
  /** Leaves the smoothing of the letters to the browser. */
  noAA?: boolean;
  className?: string;
  style?: CSSProperties;
  children?: ReactNode;
}

export type FigmaTypographyProps<Element extends ElementType = 'span'> = PolymorphicProps<Element, TypographyProps>;

/** Text in one of the closed set of styles. */
export function FigmaTypography<Element extends ElementType = 'span'>(props: FigmaTypographyProps<Element>): ReactNode {
  const {
    size = 'main-text-medium',
    as,
    color,
    center,
    multilineWithEllipsis,
    noAA,
    className = '',
    style,
    ...elementProps
  } = props as FigmaTypographyProps;
  // An explicit `as` wins over the size's own tag: size `h2` with `as="h1"` gives an h1 in the h2
  // font, and `main-text-medium` alone gives a span.
  const Element: ElementType = as ?? headings[size] ?? 'span';
  const font = typographyFont(size);

  // Later spreads win, so the caller's `style` overrides colour, centring and clamp. A line count
  // of 0 adds no clamp.
  return (
    <Element
      {...elementProps}
      className={`${styles.text} ${font ? styles.preset : styles.inherit} ${noAA ? '' : styles.smooth} ${className}`}
      style={{
        ...(font && { '--font': font }),
        ...(center && { textAlign: 'center' }),
        ...(color && { color }),
        ...(multilineWithEllipsis && lineClampStyle(multilineWithEllipsis)),
        ...style,
      }}
    />
  );
}

const headings: Partial<Record<TypographySize, ElementType>> = { h1: 'h1', h2: 'h2', h3: 'h3' };

/** Shows the line breaks and runs of spaces of its text. */
export const FigmaTypographyBR = ({ text, style, ...props }: FigmaTypographyProps & { text: ReactNode }) => (
  <FigmaTypography {...props} style={{ ...style, whiteSpace: 'pre-wrap' }}>
    {text}
  </FigmaTypography>
);
