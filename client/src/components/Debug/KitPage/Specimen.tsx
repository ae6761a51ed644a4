import type { ReactNode } from 'react';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './Specimen.module.css';

/** A row of the kit page: what is shown, and below it the pieces side by side. */
export const Specimen = ({ of: name, children }: { of: string; children: ReactNode }) => (
  <div className={styles.specimen}>
    <FigmaTypography size="label-text-medium" className={styles.name}>
      {name}
    </FigmaTypography>
    <div className={styles.pieces}>{children}</div>
  </div>
);
