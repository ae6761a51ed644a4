import type { ComponentPropsWithoutRef } from 'react';
import styles from './OnAirFrame.module.css';

interface FrameProps extends ComponentPropsWithoutRef<'div'> {
  showCompactView: boolean;
}

/** The place of the banner that tells that a meeting is on air. */
export const OnAirRootHolder = ({ showCompactView, ...divProps }: FrameProps) => (
  <div {...divProps} className={`${styles.holder} ${showCompactView ? styles.betweenPanels : ''}`} />
);

/** The banner itself, with a picture that keeps its size. */
export const OnAirRoot = ({ showCompactView, ...divProps }: FrameProps) => (
  <div {...divProps} className={`${styles.card} ${showCompactView ? styles.compact : ''}`} />
);
