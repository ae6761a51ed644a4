/*
 * Draws a track with a bar as wide as the given percentage, and tells assistive technology the
 * same value as a whole number.
 */
import type { ComponentPropsWithRef } from 'react';
import { colors } from '../palettes.ts';
import styles from './LinearProgress.module.css';

interface LinearProgressProps extends ComponentPropsWithRef<'div'> {
  /** In percent. */
  value?: number;
  /** Any other name means success. */
  color?: string;
}

export const LinearProgress = ({ value = 0, color = '', className = '', ...trackProps }: LinearProgressProps) => {
  // Negative values and NaN fail the comparison and become 0, which draws no bar; 150 becomes 100.
  const percent = value > 0 ? Math.min(value, 100) : 0;
  return (
    <div
      // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- browsers draw their own bar into the tag
      role="progressbar"
      aria-valuenow={Math.round(percent)}
      aria-valuemin={0}
      aria-valuemax={100}
      {...trackProps}
      className={`${styles.track} ${className}`}
    >
      {percent > 0 && (
        <div
          className={styles.bar}
          style={{ width: `${percent}%`, background: barColors.get(color) ?? colors.successBase }}
        />
      )}
    </div>
  );
};

/**
 * Read only while drawing, when the module has finished loading, so it may stand below the
 * component.
 */
const barColors = new Map([
  ['error', colors.errorBase],
  ['warn', colors.warningBase],
  ['info', colors.accent03],
]);
