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
    devices: findDevices(participantStore),
    isDenoiserOn: effectsSDK.isDenosierEnabled,
  }));
  const [isBusy, setBusy] = useState(false);
  const isClosing = useRef(false);

  useEffect(() => {
    uiStore.setIsDevicesSettingsDialogMounted(true);
    return () => uiStore.setIsDevicesSettingsDialogMounted(false);
  }, [uiStore]);

  const isDenoiserChanged = effectsSDK.isDenosierEnabled !== found.isDenoiserOn;
  const isChanged =
    isDenoiserChanged || deviceKinds.some((kind) => findFormer(participantStore, kind, found.devices) !== undefined);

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
      await restoreDevices(participantStore, found.devices);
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

interface FoundDevices {
  used: ChosenDevices;
  /** What is stored for the next time. */
  choices: Record<DeviceKind, string | null>;
  /** Others stand in for these choices, which are unplugged. */
  missing: DeviceKind[];
}

function findDevices(participantStore: ParticipantStore): FoundDevices {
  const used = chosenDevices(participantStore);
  const [microphone, camera, audiooutput] = deviceKinds.map(getChoice) as [string | null, string | null, string | null];
  const choices = { microphone, camera, audiooutput };
  const isMissing = (kind: DeviceKind) =>
    used[kind] !== undefined && choices[kind] !== null && !participantStore.deviceStore.isListed(kind, choices[kind]);
  return { used, choices, missing: deviceKinds.filter(isMissing) };
}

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

/** The device to go back to. Where nothing was chosen, or it is still in use, there is none. */
function findFormer(participantStore: ParticipantStore, kind: DeviceKind, found: FoundDevices): string | undefined {
  const { deviceStore } = participantStore;
  const choice = found.choices[kind];
  const isChoiceBack = found.missing.includes(kind) && deviceStore.isListed(kind, choice);
  const former = isChoiceBack ? choice! : found.used[kind];
  // A speaker stays chosen while it is unplugged.
  const isThere = kind === 'audiooutput' || deviceStore.isListed(kind, former);
  return isThere && former !== chosenDevices(participantStore)[kind] ? former : undefined;
}

/** What holds for the next time comes back too: the devices that were found may only have stood in for it. */
async function restoreDevices(participantStore: ParticipantStore, found: FoundDevices) {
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
    if (found.used[kind] === undefined) continue;
    const former = findFormer(participantStore, kind, found);
    if (former !== undefined) await take[kind](former);
    rememberChoice(kind, found.choices[kind]);
  }
}
