import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getChoice, rememberChoice } from '#modules/Devices/deviceChoices.ts';
import type { ParticipantStore } from '#modules/Participant/ParticipantStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { showSuccessToast } from '#ui-kit/toasts.tsx';
import { Devices } from './Devices.tsx';
import styles from './DevicesSettingsDialog.module.css';

/** Choices take effect at once. Whoever closes the dialog without saving gets the devices back that it found. */
export const DevicesSettingsDialog = observer(({ onClose }: { onClose(): void }) => {
  const { t } = useTranslation();
  const { participantStore, roomStore, uiStore } = useStores();
  const { effectsSDK } = roomStore;
  const [found] = useState(() => ({
    devices: chosenDevices(participantStore),
    choices: rememberedChoices(),
    isDenoiserOn: effectsSDK.isDenosierEnabled,
  }));
  const [isBusy, setBusy] = useState(false);
  const isClosing = useRef(false);

  useEffect(() => {
    uiStore.setIsDevicesSettingsDialogMounted(true);
    return () => uiStore.setIsDevicesSettingsDialogMounted(false);
  }, [uiStore]);

  const chosen = chosenDevices(participantStore);
  const isDenoiserChanged = effectsSDK.isDenosierEnabled !== found.isDenoiserOn;
  const isChanged = isDenoiserChanged || deviceKinds.some((kind) => isOther(found.devices[kind], chosen[kind]));

  const save = () => {
    isClosing.current = true;
    setBusy(true);
    onClose();
    if (isChanged) showSuccessToast(t('common.saveSuccess'));
  };

  const cancel = async () => {
    // A click beside the dialog asks twice.
    if (isClosing.current) return;
    isClosing.current = true;
    setBusy(true);
    try {
      await restoreDevices(participantStore, found);
      if (effectsSDK.isDenosierEnabled !== found.isDenoiserOn) effectsSDK.setDenoiserState(found.isDenoiserOn);
    } catch (error) {
      logger.error('Devices: Error reverting devices', { error });
    }
    setBusy(false);
    onClose();
  };

  return (
    <Dialog
      title={t('common.settings')}
      isCompact={uiStore.isCompact}
      className={uiStore.isCompact ? styles.page : ''}
      contentClassName={styles.panel}
      onClose={() => void cancel()}
    >
      <Devices onCancel={() => void cancel()} onSave={save} isBusy={isBusy} isSaveDisabled={isBusy || !isChanged} />
    </Dialog>
  );
});

const deviceKinds = ['microphone', 'camera', 'speaker'] as const;
type ChosenDevices = Record<(typeof deviceKinds)[number], string>;

function chosenDevices({ deviceStore }: ParticipantStore): ChosenDevices {
  return {
    microphone: deviceStore.currentAudioDeviceId ?? '',
    camera: deviceStore.currentVideoDeviceId ?? '',
    speaker: deviceStore.currentAudioOutputDeviceId ?? '',
  };
}

/** Where nothing was chosen, there is nothing to go back to. */
const isOther = (found: string, chosen: string) => found !== '' && found !== chosen;

/** What holds for the next time, which may be unplugged now. */
const rememberedChoices = () => ({
  microphone: getChoice('microphone'),
  camera: getChoice('camera'),
  speaker: getChoice('audiooutput'),
});

async function restoreDevices(
  participantStore: ParticipantStore,
  { devices, choices }: { devices: ChosenDevices; choices: ReturnType<typeof rememberedChoices> },
) {
  const { deviceStore } = participantStore;
  const isChanged = (kind: keyof ChosenDevices) => isOther(devices[kind], chosenDevices(participantStore)[kind]);

  if (isChanged('microphone')) {
    await deviceStore.setCurrentAudioDevice(devices.microphone);
    rememberChoice('microphone', choices.microphone);
  }
  if (isChanged('camera')) {
    await participantStore.untilCameraIsSettled();
    await deviceStore.setCurrentVideoDevice(devices.camera);
    rememberChoice('camera', choices.camera);
  }
  if (isChanged('speaker')) {
    deviceStore.setCurrentAudioOutputDevice(devices.speaker);
    rememberChoice('audiooutput', choices.speaker);
  }
}
