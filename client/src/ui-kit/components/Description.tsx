/*
 * Renders text through `FigmaTypography`, bold by default; a caller's `size` replaces that, while
 * its `className` is added after the note's own classes.
 */
import styles from './Description.module.css';
import { FigmaTypography, type FigmaTypographyProps } from './FigmaTypography.tsx';

export interface DescriptionProps extends FigmaTypographyProps {
  /**
   * Names a class in the stylesheet; a variant with no class there adds nothing.
   */
  variant?: 'default' | 'success' | 'warning' | 'clear';
}

/** A note among the rows of a menu. */
export const Description = ({ variant = 'default', className = '', ...textProps }: DescriptionProps) => (
  <FigmaTypography
    size="main-text-bold"
    {...textProps}
    className={`${styles.description} ${styles[variant] ?? ''} ${className}`}
  />
);
