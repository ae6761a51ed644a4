import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { CameraPreview } from './CameraPreview.tsx';

interface DevicesSettingsProps {
  /** Opens the settings of the devices. Without it there is no button for them. */
  handleRoomSettings?(): void;
  className?: string;
}

/** Camera and microphone before a call. It fills the place that it is given. */
export const DevicesSettings = ({ handleRoomSettings, className }: DevicesSettingsProps) => {
  const { deviceStore } = useStores().participantStore;
  useEffect(() => () => void deviceStore.unWatchMicAudioLevel(), [deviceStore]);
  return <CameraPreview handleRoomSettings={handleRoomSettings} stopCameraPreviewOnUnmount className={className} />;
};
