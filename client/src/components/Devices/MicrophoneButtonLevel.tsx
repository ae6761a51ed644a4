import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AudioLevel } from '#shared/media.ts';
import { clamp } from '#shared/records.ts';
import styles from './MicrophoneButtonLevel.module.css';

interface MicrophoneButtonLevelProps {
  isActive: boolean;
  isDisabled?: boolean;
}

/** Fills the button that it stands in with the voice, like water with waves. */
export const MicrophoneButtonLevel = observer(({ isActive, isDisabled = false }: MicrophoneButtonLevelProps) => {
  const { participantStore, uiStore } = useStores();
  const { deviceStore } = participantStore;
  const { currentAudioDeviceId, microphoneError } = deviceStore;
  const { isDevicesSettingsDialogMounted } = uiStore;
  const isListening = isActive && !isDisabled && !microphoneError;

  // There is one watch for all who show the level. The settings dialog ends it when it closes, so it starts again here.
  useEffect(() => {
    if (!isListening || !currentAudioDeviceId) return;
    void deviceStore.watchMicAudioLevel();
    return () => void deviceStore.unWatchMicAudioLevel();
  }, [deviceStore, isListening, currentAudioDeviceId, isDevicesSettingsDialogMounted]);

  if (!isListening) return null;
  const level = clamp(deviceStore.microphoneAudioLevel / AudioLevel.MAX, 0, 1);
  return (
    <span
      className={styles.level}
      style={
        {
          '--microphone-level': level,
          '--microphone-level-wave-duration-ms': `${getWaveDuration(level)}ms`,
        } as CSSProperties
      }
    >
      <span className={styles.water} />
    </span>
  );
});

/** A louder voice makes quicker waves. */
const getWaveDuration = (level: number) => Math.round(1500 - level ** 1.35 * 350);
