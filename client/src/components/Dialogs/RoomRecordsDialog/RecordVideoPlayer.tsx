/*
 * Shows one recording, either in the embedded platform player or in a plain video element fed from
 * a stored file. For a file, a press on the button fetches an address into state, which starts
 * playback and swaps the button for the video controls. When useBreakOff calls back, the address
 * is cleared and the button returns, so the next press fetches a new one.
 */
import CirclePlay from 'lucide-react/icons/circle-play';
import { useEffect, useRef, useState } from 'react';
import { useBreakOff } from '#hooks/useBreakOff.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomRecord, RoomRecordsStore } from '#modules/Record/RoomRecordsStore.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { KinescopePlayer } from '../../KinescopePlayer/KinescopePlayer.tsx';
import styles from './RightPanel.module.css';

interface RecordVideoPlayerProps {
  record: RoomRecord;
  cloudRecords: RoomRecordsStore;
}

/** Plays the record where it lies: on the video platform or in the service's files. */
export const RecordVideoPlayer = ({ record, cloudRecords }: RecordVideoPlayerProps) =>
  record.kinescopeEmbedLink ? (
    <div className={styles.player}>
      <KinescopePlayer iframeOnly url={record.kinescopeEmbedLink} place="room-record-dialog" />
    </div>
  ) : (
    <FilePlayer key={record.id} record={record} cloudRecords={cloudRecords} />
  );

/** Asks for the file only when somebody wants to see it. */
const FilePlayer = ({ record, cloudRecords }: RecordVideoPlayerProps) => {
  const { t } = useTranslation();
  // Undefined covers a file not yet asked for, a failed request and a lost address alike: the
  // button is shown and the controls are hidden.
  const [url, setUrl] = useState<string>();
  const video = useRef<HTMLVideoElement>(null);
  const breakOff = useBreakOff(() => setUrl(undefined));

  useEffect(() => {
    // Kept in a variable, because React has already emptied the ref when the cleanup runs on
    // unmount.
    const element = video.current!;
    return () => {
      // A video that has left the page would go on loading and sounding.
      element.pause();
      // Taking the attribute away is not enough by itself: load() makes the element let go of the
      // old file, so it has to come after.
      element.removeAttribute('src');
      element.load();
    };
  }, []);

  const play = async () => {
    const address = await cloudRecords.getDownloadRecordUrl(record);
    if (address) {
      setUrl(address);
      return;
    }
    // The state is left alone here, so the button stays and can be pressed again.
    const context = { case: 'RecordVideoPlayer', recordId: record.id, roomId: record.roomId };
    logger.error('Record: Failed to get record download url', context);
  };
  return (
    <div className={styles.player}>
      {/* oxlint-disable-next-line jsx-a11y/media-has-caption -- subtitles are a file to download */}
      <video
        {...breakOff}
        ref={video}
        src={url}
        autoPlay
        playsInline
        controls={Boolean(url)}
        className={styles.video}
      />
      {!url && (
        <button
          type="button"
          className={styles.play}
          aria-label={`${t('records.video')}: ${record.name}`}
          onClick={() => void play()}
        >
          <Icon of={CirclePlay} size={72} strokeWidth={1.25} />
        </button>
      )}
    </div>
  );
};
