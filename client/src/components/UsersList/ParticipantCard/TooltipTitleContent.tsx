import type { ReactNode } from 'react';
import styles from './TooltipTitleContent.module.css';

/** The title of a tooltip with the key that does the same beside it. */
export const TooltipTitleContent = ({ text, hotKey }: { text: ReactNode; hotKey?: ReactNode }) => (
  <span className={styles.title}>
    {text}
    {hotKey && <HotKeyText>{hotKey}</HotKeyText>}
  </span>
);

export const HotKeyText = ({ children }: { children: ReactNode }) => <kbd className={styles.hotKey}>{children}</kbd>;
