import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { type DeviceKind, getChoice, rememberChoice } from '#modules/Devices/deviceChoices.ts';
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
    choices: new Map(deviceKinds.map((kind) => [kind, getChoice(kind)])),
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

const deviceKinds = ['microphone', 'camera', 'audiooutput'] as const;
type ChosenDevices = Record<DeviceKind, string | undefined>;

function chosenDevices({ deviceStore }: ParticipantStore): ChosenDevices {
  const { currentAudioOutputDeviceId: speaker, availableAudioOutputDevices } = deviceStore;
  // The system's own speaker is a choice only where there are others.
  const isSpeakerChosen = speaker || availableAudioOutputDevices.length > 1;
  return {
    microphone: deviceStore.currentAudioDeviceId,
    camera: deviceStore.currentVideoDeviceId,
    audiooutput: isSpeakerChosen ? speaker : undefined,
  };
}

/** Where nothing was chosen, there is nothing to go back to. */
const isOther = (found: string | undefined, chosen: string | undefined) => found !== undefined && found !== chosen;

/** What holds for the next time comes back too: the devices that were found may only have stood in for it. */
async function restoreDevices(
  participantStore: ParticipantStore,
  { devices, choices }: { devices: ChosenDevices; choices: ReadonlyMap<DeviceKind, string | null> },
) {
  const { deviceStore } = participantStore;
  const take = {
    microphone: deviceStore.setCurrentAudioDevice,
    camera: async (deviceId: string) => {
      await participantStore.untilCameraIsSettled();
      await deviceStore.setCurrentVideoDevice(deviceId);
    },
    audiooutput: deviceStore.setCurrentAudioOutputDevice,
  };
  for (const kind of deviceKinds) {
    const found = devices[kind];
    if (found === undefined) continue;
    if (found !== chosenDevices(participantStore)[kind]) await take[kind](found);
    rememberChoice(kind, choices.get(kind) ?? null);
  }
}
