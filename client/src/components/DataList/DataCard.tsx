/*
 * Lays out a title over a subtitle, followed by a block for buttons. It keeps no state, and the
 * block for the buttons is drawn even when there are none.
 */
import type { ReactNode } from 'react';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './DataList.module.css';

interface DataCardProps {
  title: ReactNode;
  subtitle?: ReactNode;
  buttons?: ReactNode;
}

/** A row of a `DataList`. */
export const DataCard = ({ title, subtitle, buttons }: DataCardProps) => (
  <div className={styles.card}>
    <div className={styles.texts}>
      <FigmaTypography size="main-text-bold">{title}</FigmaTypography>
      <FigmaTypography color="var(--zk-secondaryBase)">{subtitle}</FigmaTypography>
    </div>
    <div className={styles.buttons}>{buttons}</div>
  </div>
);
