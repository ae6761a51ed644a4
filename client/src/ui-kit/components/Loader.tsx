import LoaderCircle from 'lucide-react/icons/loader-circle';
import { useDelayedLoader } from '../hooks/useDelayedLoader.ts';
import { Icon } from './Icon.tsx';
import styles from './Loader.module.css';

interface LoaderProps {
  /** Shows it at once. Otherwise it waits a moment, so that short waits stay free of a flashing spinner. */
  enabled?: boolean;
  centered?: boolean;
  size?: number;
}

export const Loader = ({ enabled = false, centered = false, size = 24 }: LoaderProps) => {
  const { isLoaderVisible } = useDelayedLoader();
  return (
    <div
      className={`${styles.loader} ${centered ? styles.centered : ''}`}
      style={{ width: size, height: size, opacity: enabled || isLoaderVisible ? 1 : 0 }}
    >
      <LoaderIcon size={size} />
    </div>
  );
};

/** An arc that turns. */
export const LoaderIcon = ({ size }: { size?: number }) => (
  <Icon of={LoaderCircle} size={size} className={styles.arc} />
);
