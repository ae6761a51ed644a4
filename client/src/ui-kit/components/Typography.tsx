/*
 * Makes the headings H1 to H3 from one factory, so they differ just in their element and its
 * class.
 */
import type { ComponentPropsWithRef } from 'react';
import { deviceDetector } from '#shared/deviceDetector.ts';
import styles from './Typography.module.css';

type HeadingProps = ComponentPropsWithRef<'h1'>;

const heading =
  (Element: 'h1' | 'h2' | 'h3') =>
  ({ className = '', ...props }: HeadingProps) => {
    const width = deviceDetector.isMobileDevice ? styles.mobile : '';
    // `className` is taken out of the props first, so a caller's class joins these instead of
    // replacing them.
    return <Element {...props} className={`${styles.heading} ${styles[Element]} ${width} ${className}`} />;
  };

/** A fixed set of headings, apart from the presets of `FigmaTypography`. */
export const Typography = { H1: heading('h1'), H2: heading('h2'), H3: heading('h3') };
