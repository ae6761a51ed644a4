import { useChatTexts } from '../texts/ChatTexts.tsx';
import type { ChatTextKey } from '../texts/en.ts';
import styles from './LoadingStatus.module.css';

/** Says under a spinner what it stands for. */
export const LoadingStatus = ({ textKey }: { textKey: ChatTextKey }) => (
  <span className={styles.text}>{useChatTexts().t(textKey)}</span>
);
