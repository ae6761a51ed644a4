import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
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

  const place = useRef<HTMLSpanElement>(null);
  // A voice changes many times a second: drawing the component anew each time would be a third of an idle call's work,
  // and the water is still on its way to the last level.
  useEffect(() => {
    if (!isListening) return;
    return autorun(
      () => {
        const level = clamp(deviceStore.microphoneAudioLevel / AudioLevel.MAX, 0, 1);
        place.current?.style.setProperty('--microphone-level', `${level}`);
        place.current?.style.setProperty('--microphone-level-wave-duration-ms', `${getWaveDuration(level)}ms`);
      },
      { delay: riseMs },
    );
  }, [deviceStore, isListening]);

  if (!isListening) return null;
  return (
    <span ref={place} className={styles.level}>
      <span className={styles.water} />
    </span>
  );
});

/** How long the water takes to a new level. */
const riseMs = 120;

/** A louder voice makes quicker waves. */
const getWaveDuration = (level: number) => Math.round(1500 - level ** 1.35 * 350);
