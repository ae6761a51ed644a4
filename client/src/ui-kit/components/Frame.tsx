import type { ReactNode } from 'react';
import { useTheme } from '../AppliedTheme.tsx';
import { FigmaTypography } from './FigmaTypography.tsx';
import styles from './Frame.module.css';

interface FrameProps {
  /** Without it there is no logo either. */
  title?: ReactNode;
  beforeTitle?: ReactNode;
  centerTitle?: boolean;
  /** Cuts the title after so many lines. */
  titleLines?: number;
  logo?: ReactNode;
  beforeSeparator?: ReactNode;
  noSeparator?: boolean;
  children?: ReactNode;
  /** Shows the brand's picture behind the card. */
  withBackground?: boolean;
  /** The card is as wide as what is in it. */
  autoWidth?: boolean;
  noFrameBorder?: boolean;
}

/** The card in the middle of a page that stands outside a call; on a small screen a plain column. */
export const Frame = ({
  title,
  beforeTitle,
  centerTitle = true,
  titleLines,
  logo,
  beforeSeparator,
  noSeparator = false,
  children,
  withBackground = false,
  autoWidth = false,
  noFrameBorder = false,
}: FrameProps) => {
  const { PageBack } = useTheme();
  const picture = withBackground && PageBack ? `url("${PageBack}")` : undefined;

  return (
    <div className={styles.wrapper} style={{ backgroundImage: picture }}>
      <div className={styles.column}>
        <div className={`${styles.card} ${autoWidth ? styles.autoWidth : ''} ${noFrameBorder ? styles.plain : ''}`}>
          {title && (
            <div className={styles.titleRow}>
              <div className={styles.title}>
                {beforeTitle}
                <FigmaTypography
                  size="h2"
                  as="h1"
                  center={centerTitle}
                  multilineWithEllipsis={titleLines}
                  className={styles.titleText}
                >
                  {title}
                </FigmaTypography>
              </div>
              {logo ? <div className={styles.logo}>{logo}</div> : <span />}
            </div>
          )}
          {beforeSeparator}
          {!noSeparator && <hr className={styles.separator} />}
          {children}
        </div>
      </div>
    </div>
  );
};
