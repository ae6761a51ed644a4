/*
 * Draws the own picture before a call, either bare for a dialog or framed with a name badge and a
 * column of buttons. The camera hook hands back a ref, which is attached to the video element as
 * long as there is a preview track and no camera error; otherwise the avatar takes its place. The
 * buttons and the badge share no props about the devices: both read the device store, so a press
 * on a toggle shows up in the badge through the observers.
 */
import Mic from 'lucide-react/icons/mic';
import MicOff from 'lucide-react/icons/mic-off';
import Settings from 'lucide-react/icons/settings';
import { observer } from 'mobx-react-lite';
import type { ComponentPropsWithoutRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { useLivePreviewName } from '../../JoinForm/livePreviewName.ts';
import { DevicesVideo } from '../DevicesVideo.tsx';
import { useCameraPreview } from '../useCameraPreview.ts';
import styles from './CameraPreview.module.css';
import { DeviceToggleButtons } from './DeviceToggleButtons.tsx';

interface CameraPreviewProps extends ComponentPropsWithoutRef<'div'> {
  /** The picture alone, which starts by itself. */
  inDialog?: boolean;
  /**
   * Its presence decides whether the settings button is drawn. On mobile devices the button is
   * left out even when this is given.
   */
  handleRoomSettings?(): void;
  dontDetectDevicesOnMount?: boolean;
  stopCameraPreviewOnUnmount?: boolean;
}

/** How the others will see the person: the camera's picture, or the avatar while it is off. */
export const CameraPreview = observer(
  ({
    inDialog = false,
    handleRoomSettings,
    dontDetectDevicesOnMount = false,
    stopCameraPreviewOnUnmount = false,
    className = '',
    ...frameProps
  }: CameraPreviewProps) => {
    const { participantStore, userStore } = useStores();
    const { deviceStore, cameraPreviewTrack, participantInfo } = participantStore;
    const { livePreviewName, isDefaultName } = useLivePreviewName();
    // In a dialog the hook is asked for a picture from the start. Elsewhere the picture waits for
    // the person to turn the camera on.
    const setVideoElement = useCameraPreview({
      stopCameraPreviewOnUnmount,
      hasInitialCameraPreview: inDialog,
      dontDetectDevicesOnMount,
    });

    // The name being typed wins, even when it has been cleared, because ?? passes on only for null
    // and undefined. Without one, a name that the person has not chosen is shown as none.
    const name = livePreviewName ?? (participantInfo.isDefaultName ? '' : participantInfo.username);
    // The caller's className belongs to the outermost element. That is this frame in a dialog, and
    // the wrapper below otherwise, so here it is added only for the dialog.
    const picture = (
      <div {...frameProps} className={`${styles.frame} ${inDialog ? className : ''}`}>
        {cameraPreviewTrack && !deviceStore.cameraError ? (
          <DevicesVideo ref={setVideoElement} />
        ) : (
          <Avatar
            fixedSize
            avatarSize={120}
            className={styles.avatar}
            userName={isDefaultName ? '' : name}
            imageUrl={userStore.image ?? undefined}
          />
        )}
        {!inDialog && <NameBadge name={name} />}
      </div>
    );
    if (inDialog) return picture;

    return (
      <div className={`${styles.preview} ${className}`}>
        {picture}
        <div className={styles.controls}>
          <DeviceToggleButtons />
          {handleRoomSettings && !isMobileDevice && <SettingsButton onClick={handleRoomSettings} />}
        </div>
      </div>
    );
  },
);

const NameBadge = observer(({ name }: { name: string }) => {
  const { deviceStore } = useStores().participantStore;
  // No call is running yet, so this shows the choice made for the call rather than a live track. A
  // microphone error shows as muted whatever the choice is.
  const isHeard = deviceStore.shouldEnableMicrophoneAfterJoin && !deviceStore.microphoneError;
  return (
    <div className={styles.badge}>
      <Icon of={isHeard ? Mic : MicOff} size={16} className={isHeard ? styles.heard : styles.muted} />
      {name && (
        <FigmaTypography size="label-text-medium" className={styles.name}>
          {name}
        </FigmaTypography>
      )}
    </div>
  );
});

/**
 * Disabled while the room is being joined, so that the dialog can't be opened in the middle of it.
 */
const SettingsButton = observer(({ onClick }: { onClick(): void }) => {
  const { t } = useTranslation();
  const { isRoomJoining } = useStores().roomStore;
  return (
    <IconButton
      id="device-settings"
      data-stats="ui_room_screen2_click_device_settings"
      data-goal="device_settings_callsettings"
      icon={<Icon of={Settings} />}
      tooltip={t('common.devices')}
      tooltipProps={{ placement: 'left' }}
      disabled={isRoomJoining}
      onClick={onClick}
    />
  );
});
