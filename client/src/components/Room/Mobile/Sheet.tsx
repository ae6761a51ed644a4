import type { ComponentPropsWithoutRef } from 'react';
import { ZIndex } from '#ui-kit/constants.ts';
import styles from './Sheet.module.css';

/** Stands over the lower half of the page, or over all of it. Hidden, it keeps its size. */
export const Sheet = ({ isWholePage, ...props }: ComponentPropsWithoutRef<'section'> & { isWholePage: boolean }) => (
  <section
    {...props}
    className={`${styles.sheet} ${isWholePage ? styles.wholePage : ''}`}
    // A banner would lie over the buttons that make it smaller or close it.
    style={{ zIndex: isWholePage ? ZIndex.DIALOG : ZIndex.OVERLAY }}
  />
);
