import type { ReactNode } from 'react';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './RightPanel.module.css';

interface RightPanelMessageProps {
  text: string;
  hint?: string;
  /** What the person can do about it. */
  children?: ReactNode;
}

export const RightPanelMessage = ({ text, hint, children }: RightPanelMessageProps) => (
  <div className={styles.message}>
    <FigmaTypography size="h3">{text}</FigmaTypography>
    {hint && <FigmaTypography className={styles.hint}>{hint}</FigmaTypography>}
    {children}
  </div>
);
