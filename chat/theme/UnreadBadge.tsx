import type { CSSProperties } from 'react';
import styles from './UnreadBadge.module.css';

/**
 * How many messages are unread, at the upper right corner of the positioned element around it; nothing for none. It
 * blinks once when it comes.
 */
export const UnreadBadge = ({ count, style }: { count: number; style?: CSSProperties }) => {
  if (count <= 0) return null;
  const further = Math.min(count, 99) > 9 ? 1 : 0;
  return (
    <span className={styles.badge} style={{ right: `calc(-20px - ${further}ch)`, ...style }}>
      {count > 99 ? '99+' : count}
    </span>
  );
};
