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
    devices: deviceKinds.map((kind) => findDevice(participantStore, kind)),
    isDenoiserOn: effectsSDK.isDenosierEnabled,
  }));
  const [isBusy, setBusy] = useState(false);
  const isClosing = useRef(false);

  useEffect(() => {
    uiStore.setIsDevicesSettingsDialogMounted(true);
    return () => uiStore.setIsDevicesSettingsDialogMounted(false);
  }, [uiStore]);

  const isDenoiserChanged = effectsSDK.isDenosierEnabled !== found.isDenoiserOn;
  const isChanged = isDenoiserChanged || found.devices.some((device) => isChosenAnew(participantStore, device));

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
      for (const device of found.devices) await restoreDevice(participantStore, device);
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

interface FoundDevice {
  kind: DeviceKind;
  usedId: string | undefined;
  /** What is stored for the next time. */
  choice: string | null;
  /** Another device stands in for it. */
  isMissing: boolean;
}

function findDevice(participantStore: ParticipantStore, kind: DeviceKind): FoundDevice {
  const choice = getChoice(kind);
  const isMissing = !participantStore.deviceStore.isListed(kind, choice);
  return { kind, usedId: findUsedId(participantStore, kind), choice, isMissing };
}

function findUsedId({ deviceStore }: ParticipantStore, kind: DeviceKind): string | undefined {
  const { currentAudioOutputDeviceId: speaker, availableAudioOutputDevices } = deviceStore;
  return {
    microphone: deviceStore.currentAudioDeviceId,
    camera: deviceStore.currentVideoDeviceId,
    // The system's own speaker is a choice only where there are others.
    audiooutput: speaker || availableAudioOutputDevices.length > 1 ? speaker : undefined,
  }[kind];
}

/** What changes by itself when something is plugged in or out leaves the choice as it was. */
function isChosenAnew(participantStore: ParticipantStore, { kind, usedId, choice, isMissing }: FoundDevice): boolean {
  if (usedId === undefined || usedId === findUsedId(participantStore, kind)) return false;
  return getChoice(kind) !== choice || (!isMissing && participantStore.deviceStore.isListed(kind, usedId));
}

/** What holds for the next time comes back too: the device that was found may only have stood in for it. */
async function restoreDevice(participantStore: ParticipantStore, found: FoundDevice) {
  const { deviceStore } = participantStore;
  const { kind, usedId, choice } = found;
  if (usedId === undefined) return;
  const isChanged = isChosenAnew(participantStore, found);
  rememberChoice(kind, choice);
  const formerId = choice !== null && deviceStore.isChoiceBack(kind) ? choice : usedId;
  // Only a speaker stays chosen while it is unplugged.
  if (!isChanged || (kind !== 'audiooutput' && !deviceStore.isListed(kind, formerId))) return;

  if (kind === 'microphone') await deviceStore.setCurrentAudioDevice(formerId);
  else if (kind === 'audiooutput') deviceStore.setCurrentAudioOutputDevice(formerId);
  else {
    await participantStore.untilCameraIsSettled();
    await deviceStore.setCurrentVideoDevice(formerId);
  }
  rememberChoice(kind, choice);
}
