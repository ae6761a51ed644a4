import { useEffect, useState } from 'react';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import styles from './DelayedFallbackMessage.module.css';

/** What a part that loads on demand shows meanwhile: nothing at first, so that quick loads don't flicker. */
export const DelayedFallbackMessage = ({ loaderSize = 48, timeoutInMs = 300 }) => {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLong(true), timeoutInMs);
    return () => clearTimeout(timer);
  }, [timeoutInMs]);

  if (!isLong) return null;
  return (
    <div className={styles.box}>
      <LoaderIcon size={loaderSize} />
    </div>
  );
};
