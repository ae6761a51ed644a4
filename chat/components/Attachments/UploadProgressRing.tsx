/*
 * Draws progress as one SVG circle whose single dash is as long as the circumference. The offset
 * hides the part not yet reached, and the rotation moves the start from the right to the top.
 */
import type { ReactNode } from 'react';
import styles from './UploadProgressRing.module.css';

interface UploadProgressRingProps {
  /** In per cent. */
  value: number;
  /** In pixels. */
  size: number;
  icon: ReactNode;
  /** Of the line. */
  width?: number;
  color: string;
}

/** An arc around an icon that grows clockwise from the top. */
export const UploadProgressRing = ({ value, size, icon, width = 2, color }: UploadProgressRingProps) => {
  // Three line widths leave a gap of one between line and edge. Size 36 and width 2 give a
  // diameter of 30 and a circumference of 94; at 25 per cent the offset is 94 - 24 = 70.
  const diameter = size - 3 * width;
  const circumference = Math.round(Math.PI * diameter);
  return (
    <span className={styles.ring} style={{ width: size, height: size, color }}>
      <svg width={size} height={size} aria-hidden>
        <circle
          cx={size / 2}
          cy={size / 2}
          r={Math.round(diameter / 2)}
          fill="none"
          stroke="currentColor"
          strokeWidth={width}
          strokeDasharray={circumference}
          strokeDashoffset={circumference - Math.round((circumference * value) / 100)}
          transform={`rotate(-90 ${size / 2} ${size / 2})`}
        />
      </svg>
      {icon}
    </span>
  );
};
