/*
 * Draws the purely decorative hand, which screen readers skip.
 */
import Hand from 'lucide-react/icons/hand';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './UsersButton.module.css';

export const WavingHandIcon = () => <Icon of={Hand} className={styles.wavingHand} aria-hidden />;
