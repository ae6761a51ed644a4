import type { ReactNode } from 'react';
import styles from './SnackbarContainers.module.css';

/** Holds the containers at the left edge, the first one uppermost: none of their toasts may cover another's. */
export const SnackbarColumn = ({ isPanelsShown, children }: { isPanelsShown: boolean; children: ReactNode }) => (
  <div className={`${styles.column} ${isPanelsShown ? styles.withPanels : ''}`}>{children}</div>
);
