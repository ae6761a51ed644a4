/*
 * Gives the header its frame for wide and compact views, with the logo at the left and controls at
 * the right. An empty slot leaves no wrapper behind.
 */
import type { ReactNode } from 'react';
import { Logo } from '../../Logo/Logo.tsx';
import styles from './HeaderLayout.module.css';
import { Navigation } from './Navigation.tsx';

interface DesktopHeaderLayoutProps {
  leftSlot?: ReactNode;
  controlsSlot?: ReactNode;
}

/**
 * The id on the left part is what the tour's group_context_step points at. The mobile frame has no
 * such id, so there that step is shown in the middle of the window.
 */
export const DesktopHeaderLayout = ({ leftSlot, controlsSlot }: DesktopHeaderLayoutProps) => (
  <header className={`${styles.header} ${styles.desktop}`}>
    <div className={styles.row}>
      <div id="header-left-side-wrapper" className={styles.left}>
        <HeaderLogo />
        {leftSlot && <div className={styles.leftSlot}>{leftSlot}</div>}
      </div>
      {controlsSlot && <div className={styles.controls}>{controlsSlot}</div>}
    </div>
  </header>
);

export const MobileHeaderLayout = ({ controlsSlot }: { controlsSlot?: ReactNode }) => (
  <header className={`${styles.header} ${styles.mobile}`}>
    <div className={styles.row}>
      <div className={styles.left}>
        <HeaderLogo />
        <Navigation />
      </div>
      {controlsSlot && <div className={styles.controls}>{controlsSlot}</div>}
    </div>
  </header>
);

const HeaderLogo = () => <Logo isClickable className={styles.logo} data-stats="ui_rooms_header_logo" />;
