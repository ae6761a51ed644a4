import Play from 'lucide-react/icons/play';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { t } from '#locales/i18n.ts';
import { audioElementPool } from '#modules/MediaElements/AudioElementPool.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackLabel } from '#shared/media.ts';
import { AudioTrack } from './AudioTrack.tsx';
import styles from './ParticipantsAudio.module.css';

interface ParticipantsAudioProps {
  isRecorder?: boolean;
  /** The page already waits for another press. */
  isStartAwaited?: boolean;
}

/**
 * Plays everybody else's sound. When the browser plays nothing before a click, a cover over the whole room asks for
 * one, and that click starts every voice.
 */
export const ParticipantsAudio = observer(function ParticipantsAudio(props: ParticipantsAudioProps) {
  const { isRecorder = false, isStartAwaited = false } = props;
  const { roomStore } = useStores();
  const blocked = useRef(new Map<string, () => Promise<void>>());
  const [isCovered, setIsCovered] = useState(false);

  const rememberBlocked = useCallback((trackId: string, play: () => Promise<void>) => {
    blocked.current.set(trackId, play);
    setIsCovered(true);
  }, []);

  const playBlocked = () => {
    const plays = [...blocked.current.values()];
    blocked.current.clear();
    setIsCovered(false);
    // A voice that stays blocked brings the cover back.
    for (const play of plays) void play();
  };
  const press = () => {
    playBlocked();
    // Whoever came in without a press makes the first one here.
    audioElementPool.startSpares();
  };

  const start = useEffectEvent(playBlocked);
  useEffect(() => {
    if (!isStartAwaited) start();
  }, [isStartAwaited]);

  return (
    <>
      {roomStore.roomAudioTracks.map(({ track, label, peerStore }) => (
        <AudioTrack
          key={track.id}
          track={track}
          peer={peerStore}
          isSharedAudio={label === TrackLabel.ScreenAudio}
          includeExtraMeta={isRecorder}
          onPlaybackBlocked={rememberBlocked}
        />
      ))}
      {isCovered && !isStartAwaited && (
        <button className={styles.cover} aria-label={t('common.turnOnSound')} onClickCapture={press}>
          <Play className={styles.symbol} aria-hidden />
        </button>
      )}
    </>
  );
});
