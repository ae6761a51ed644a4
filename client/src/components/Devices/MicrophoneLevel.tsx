/*
 * Shows the input level of the current microphone as a bar whose width is the level's share of the
 * maximum, so half of it gives 50%. An effect starts the store's watch and ends it when the device
 * changes, an error appears or the bar goes away.
 */
import Mic from 'lucide-react/icons/mic';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AudioLevel } from '#shared/media.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './MicrophoneLevel.module.css';

/** How loud the chosen microphone is, as a bar. */
export const MicrophoneLevel = observer(() => {
  const { participantStore, roomStore } = useStores();
  const { deviceStore } = participantStore;
  const { currentAudioDeviceId, microphoneError, microphoneAudioLevel } = deviceStore;
  const isListening = Boolean(currentAudioDeviceId) && !microphoneError;

  // As an effect event it reads the room's state at the moment of stopping, without making the
  // watch start anew each time that state changes.
  const stop = useEffectEvent(async () => {
    // Kept from before the wait, to tell afterwards whether the store still holds the same track.
    const track = deviceStore.micAudioTrack;
    if (track && roomStore.isRoomJoined) {
      try {
        await track.disableNoiseSuppression();
      } catch (error) {
        logger.warn('Can not disable noise suppression on preview mic track', { error });
      }
      // Somebody else has begun to listen meanwhile.
      if (deviceStore.micAudioTrack !== track) return;
    }
    await deviceStore.unWatchMicAudioLevel();
  });
  useEffect(() => {
    if (!isListening) return;
    void deviceStore.watchMicAudioLevel();
    return () => void stop();
  }, [deviceStore, isListening, currentAudioDeviceId]);

  return (
    <div className={styles.level}>
      <Icon of={Mic} size={20} />
      <div className={styles.track}>
        <div
          className={styles.bar}
          data-testid="microphone-level"
          style={{ width: `${(microphoneAudioLevel / AudioLevel.MAX) * 100}%` }}
        />
      </div>
    </div>
  );
});
