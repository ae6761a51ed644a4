/*
 * Shows one of three screens in the place of the video: the progress of an upload, a button, or
 * the video itself. A running upload comes before the other two, whatever was on screen. The press
 * of the button waits for the caller's `onOpen` before the video element is made, and
 * `useBreakOff` is given the way back to the button.
 */
import CirclePlay from 'lucide-react/icons/circle-play';
import { useState } from 'react';
import { useBreakOff } from '#hooks/useBreakOff.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { LinearProgress } from '#ui-kit/components/LinearProgress.tsx';
import styles from './PlaybackContent.module.css';

interface PlaybackVideoPlayerProps {
  url: string | null;
  /** In percent, while another video is on its way. */
  uploadProgress: number | null;
  /** Settles when the address holds. */
  onOpen(): Promise<unknown>;
}

/** Loads the video only for who wants to see it. */
export const PlaybackVideoPlayer = ({ url, uploadProgress, onOpen }: PlaybackVideoPlayerProps) => {
  const { t } = useTranslation();
  const [isPlaying, setPlaying] = useState(false);
  const breakOff = useBreakOff(() => setPlaying(false));

  // Compared with null, since an upload starts at 0 and 0 must show the bar too.
  if (uploadProgress !== null) {
    return (
      <div className={styles.screen}>
        <PlaybackVideoProgressBar percent={uploadProgress} />
      </div>
    );
  }
  if (!isPlaying) {
    // The order matters: the video element plays as soon as it is there, so it may come only after
    // `onOpen` has resolved.
    const open = async () => {
      await onOpen();
      setPlaying(true);
    };
    return (
      <button type="button" className={styles.screen} aria-label={t('common.preview')} onClick={() => void open()}>
        <Icon of={CirclePlay} size={64} />
      </button>
    );
  }
  // While the address is null, the element has neither source nor controls.
  return (
    <div className={styles.screen}>
      {/* oxlint-disable-next-line jsx-a11y/media-has-caption -- people bring their own videos */}
      <video {...breakOff} src={url ?? undefined} autoPlay controls={Boolean(url)} />
    </div>
  );
};

const PlaybackVideoProgressBar = ({ percent }: { percent: number }) => {
  const { t } = useTranslation();
  return (
    <div className={styles.progress}>
      <div>
        <span>{t('common.videoUpload')}</span>
        <span>{percent}%</span>
      </div>
      <LinearProgress value={percent} aria-label={t('common.videoUpload')} />
    </div>
  );
};
