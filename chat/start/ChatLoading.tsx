import { Loader } from '#ui-kit/components/Loader.tsx';
import { LoadingStatus } from '../components/LoadingStatus.tsx';
import styles from './ChatLoading.module.css';

/** Fills the chat until there is something to show. */
export const ChatLoading = ({ textKey }: { textKey?: 'loadingSettings' | 'loadingSocket' | 'loadingInitial' }) => (
  <output className={styles.loading}>
    <Loader enabled />
    {textKey && <LoadingStatus textKey={textKey} />}
  </output>
);
