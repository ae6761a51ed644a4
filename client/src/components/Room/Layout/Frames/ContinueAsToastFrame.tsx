import type { ComponentPropsWithoutRef } from 'react';
import { deviceDetector } from '#shared/deviceDetector.ts';
import styles from './ContinueAsToastFrame.module.css';

/** The content of the toast that asks whether to go on as a speaker or as a moderator. */
export const ContinueAsToastContent = (props: ComponentPropsWithoutRef<'div'>) => (
  <div {...props} className={styles.content} />
);

export const ContinueAsToastButtons = (props: ComponentPropsWithoutRef<'div'>) => (
  <div {...props} className={`${styles.buttons} ${deviceDetector.isMobileDevice ? styles.stacked : ''}`} />
);
