import type { ReactNode } from 'react';
import styles from './SpaceListCard.module.css';

interface SpaceListCardProps {
  id: string;
  isAccented?: boolean;
  className?: string;
  children: ReactNode;
  [data: `data-${string}`]: string;
}

/** The frame of a room or an autowebinar among those of its space. */
export const SpaceListCard = ({ isAccented = false, className = '', ...props }: SpaceListCardProps) => (
  <article {...props} className={`${styles.card} ${isAccented ? styles.accented : ''} ${className}`} />
);
