import type { ReactNode } from 'react';
import styles from './EmitReactionWrapper.module.css';

/** From here the reactions of that name fly up. */
export const EmitReactionWrapper = ({
  reactionAnchorName,
  children,
}: {
  reactionAnchorName: string;
  children: ReactNode;
}) => (
  <span id={`${reactionAnchorName}-reaction`} className={styles.anchor}>
    {children}
  </span>
);
