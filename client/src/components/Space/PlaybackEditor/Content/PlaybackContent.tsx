import styles from './PlaybackContent.module.css';
import { PlaybackTimeline } from './PlaybackTimeline.tsx';
import { PlaybackVideo } from './PlaybackVideo.tsx';

/** The video, and what people wrote and what was announced beside it. */
export const PlaybackContent = () => (
  <div className={styles.content}>
    <PlaybackVideo />
    <PlaybackTimeline />
  </div>
);
