import type { ReactNode } from 'react';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Frame } from '#ui-kit/components/Frame.tsx';
import styles from './ErrorPageFrame.module.css';

interface ErrorPageFrameProps {
  title?: ReactNode;
  /** Cuts the title after so many lines. */
  titleLines?: number;
  children: ReactNode;
}

/** A card in the middle of an otherwise empty page. */
export const ErrorPageFrame = ({ title, titleLines, children }: ErrorPageFrameProps) => (
  <main className={styles.page}>
    <Frame noSeparator withBackground>
      <div className={styles.content}>
        {title && (
          <FigmaTypography size="h1" className={styles.title} multilineWithEllipsis={titleLines}>
            {title}
          </FigmaTypography>
        )}
        {children}
      </div>
    </Frame>
  </main>
);
