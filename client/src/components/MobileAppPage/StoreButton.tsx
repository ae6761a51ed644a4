/*
 * Draws a link to an application store that opens in a new tab: an icon beside a translated
 * phrase, in which the slot function sets the store's name in larger type.
 */
import type { ReactNode } from 'react';
import { MarkedText } from '#locales/MarkedText.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './MobileAppPage.module.css';

export const StoreButton = ({ href, storeName, icon }: { href: string; storeName: string; icon: ReactNode }) => (
  <a href={href} target="_blank" rel="noreferrer" className={styles.store}>
    {icon}
    <span>
      <MarkedText text="appPage.storeButton" values={{ Store: storeName }} slot={inLarge} />
    </span>
  </a>
);

/**
 * Declared after its use, which works because `StoreButton` reads it when it renders, not when the
 * module loads.
 */
const inLarge = (name: string) => (
  <FigmaTypography size="h3" as="span" className={styles.storeName}>
    {name}
  </FigmaTypography>
);
