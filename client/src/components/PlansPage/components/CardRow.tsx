/*
 * Sets plan cards side by side, with an extra class for snapping on mobile devices.
 */
import type { ReactNode } from 'react';
import { deviceDetector } from '#shared/deviceDetector.ts';
import styles from './PlansList.module.css';

export const CardRow = ({ children }: { children: ReactNode }) => (
  <div className={`${styles.cards} ${deviceDetector.isMobileDevice ? styles.snapping : ''}`}>{children}</div>
);
