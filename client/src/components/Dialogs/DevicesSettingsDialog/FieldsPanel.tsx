/*
 * Shows the device fields of the section chosen in the menu: microphone and speaker for audio,
 * preview and camera for video. The video part also decides whether the camera preview may be
 * stopped when the section goes away.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { MediaQuery } from '#ui-kit/constants.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { CameraSelector } from '../../Devices/CameraSelector.tsx';
import type { DeviceSelectorProps } from '../../Devices/DeviceSelect.tsx';
import { CameraPreview } from '../../Devices/DevicesSettings/CameraPreview.tsx';
import { MicrophoneSelector } from '../../Devices/MicrophoneSelector.tsx';
import { SpeakerSelector } from '../../Devices/SpeakerSelector.tsx';
import styles from './DevicesSettingsDialog.module.css';
import { DevicesSettingsPanel } from './MenuPanel.tsx';

export const FieldsPanel = ({ state }: { state: DevicesSettingsPanel | null }) => {
  // On a low screen the selectors are told not to reserve room for an error text.
  const isLow = useMediaQuery(MediaQuery.HEIGHT_900);
  if (!state) return null;
  // Audio and video are different components, so a switch unmounts one and mounts the other. The
  // snapshot in `VideoFields` is therefore taken anew each time that section opens.
  const Fields = state === DevicesSettingsPanel.Audio ? AudioFields : VideoFields;
  return (
    <section className={styles.fields}>
      <Fields keepSpaceForError={!isLow} />
    </section>
  );
};

const AudioFields = (props: DeviceSelectorProps) => {
  const { t } = useTranslation();
  return (
    <>
      <FigmaTypography size="h3">{t('join.deviceWizard.audioSetting')}</FigmaTypography>
      <MicrophoneSelector {...props} />
      <SpeakerSelector {...props} />
    </>
  );
};

const VideoFields = observer((props: DeviceSelectorProps) => {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  // Taken once on mount, so a track that appears later doesn't change who owns the preview. In a
  // call with no preview track yet, `isOwnPreview` is true and the preview ends with this section;
  // if a track was already there, it is false and the track is left running.
  const [found] = useState(() => ({
    isInCall: roomStore.isRoomJoined || participantStore.isBetweenCalls,
    hasPreview: Boolean(participantStore.cameraPreviewTrack),
  }));
  // The screen before a call must go on showing what the call will start with, also if the camera opens late or fails.
  const isOwnPreview = found.isInCall ? !found.hasPreview : !participantStore.deviceStore.shouldEnableCameraAfterJoin;
  return (
    <>
      <FigmaTypography size="h3">{t('join.deviceWizard.videoSetting')}</FigmaTypography>
      <CameraPreview
        inDialog
        dontDetectDevicesOnMount
        stopCameraPreviewOnUnmount={isOwnPreview}
        className={styles.picture}
      />
      <CameraSelector {...props} />
    </>
  );
});
