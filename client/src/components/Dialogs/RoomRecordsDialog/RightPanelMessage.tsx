/*
 * Draws a centred-panel style message from a heading and, when one is given, a smaller hint below
 * it.
 */
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './RightPanel.module.css';

export const RightPanelMessage = ({ text, hint }: { text: string; hint?: string }) => (
  <div className={styles.message}>
    <FigmaTypography size="h3">{text}</FigmaTypography>
    {hint && <FigmaTypography className={styles.hint}>{hint}</FigmaTypography>}
  </div>
);
