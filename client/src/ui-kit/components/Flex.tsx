import type { ComponentPropsWithRef, CSSProperties } from 'react';
import styles from './Flex.module.css';

interface FlexProps extends ComponentPropsWithRef<'div'> {
  /** Pixels between the children. */
  gap?: number;
  flexDirection?: CSSProperties['flexDirection'];
  alignItems?: CSSProperties['alignItems'];
  fullWidth?: boolean;
  fullHeight?: boolean;
  /** Pixels, or a CSS text for single sides. */
  padding?: number | string;
  margin?: number | string;
  flexGrow?: boolean;
  flexShrink?: boolean;
}

/**
 * A flexbox whose layout stands in its properties. They become inline style: what a class of yours is to change (for a
 * narrow window, say) belongs into that class alone.
 */
export const Flex = flexWith({});

export const FlexCenter = flexWith({ alignItems: 'center' });
/** @public */
export const FlexCenterCenter = flexWith({ alignItems: 'center', justifyContent: 'center' });
/** @public */
export const FlexSpaceBetween = flexWith({ justifyContent: 'space-between' });
export const FlexCenterSpaceBetween = flexWith({ alignItems: 'center', justifyContent: 'space-between' });

/** Keeps its children apart by their margins; a given `gap` comes on top. */
export const FlexCenterColumnGap = ({ className = '', style, ...props }: FlexProps) => (
  <FlexCenter
    {...props}
    className={`${styles.columnGap} ${className}`}
    style={{ '--column-gap': `${props.gap ?? 8}px`, ...style } as CSSProperties}
  />
);

function flexWith(fixedStyle: CSSProperties) {
  return ({
    gap,
    flexDirection,
    alignItems,
    fullWidth,
    fullHeight,
    padding,
    margin,
    flexGrow,
    flexShrink,
    style,
    ...divProps
  }: FlexProps) => (
    <div
      {...divProps}
      style={{
        display: 'flex',
        gap: gap || undefined,
        flexDirection,
        alignItems,
        width: fullWidth ? '100%' : undefined,
        height: fullHeight ? '100%' : undefined,
        padding,
        margin,
        flexGrow: flexGrow ? 1 : undefined,
        flexShrink: flexShrink ? 1 : undefined,
        ...fixedStyle,
        ...style,
      }}
    />
  );
}
