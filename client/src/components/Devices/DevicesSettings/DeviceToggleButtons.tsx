/*
 * Draws the buttons for the devices on the screen before a call. A press first lets the device
 * store look for a device again, then checks what it found, and only then changes anything: for
 * the microphone a wish that is kept for the call, for the camera the preview track itself. Both
 * buttons share one component that turns these states into icon, colour and hint. Phones get the
 * settings sheet beside them, other devices the effects button.
 */
import Settings from 'lucide-react/icons/settings';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { useFocusAfterPause } from '#ui-kit/hooks/keyboardFocus.ts';
import { cameraIcons, microphoneIcons } from '../../UsersList/ParticipantCard/DeviceGlyph.tsx';
import {
  type DeviceIcons,
  DeviceToggleState,
  getDeviceToggleState,
  pickDeviceToggleIcon,
} from '../../UsersList/ParticipantCard/deviceToggle.ts';
import { MicrophoneButtonLevel } from '../MicrophoneButtonLevel.tsx';
import { usePreviewChange } from '../usePreviewChange.ts';
import { DeviceSettingsMenu } from './DeviceSettingsMenu.tsx';
import { EffectsButton } from './EffectsButton.tsx';
import { usePreJoinDevices } from './usePreJoinDevices.ts';

/** Camera and microphone on or off for the call that comes. The microphone itself opens with the call. */
export const DeviceToggleButtons = observer(() => {
  const { t } = useTranslation();
  const { participantStore, roomStore } = useStores();
  const { deviceStore, cameraPreviewTrack, isEnableAudioLock, isEnableVideoLock } = participantStore;
  const { isDevicesLoaded, canAccessAudioDevice, canAccessVideoDevice } = deviceStore;
  // The wish alone is not enough: a microphone with an error is shown as off.
  const isMicrophoneOn = deviceStore.shouldEnableMicrophoneAfterJoin && !deviceStore.microphoneError;
  const changePreview = usePreviewChange();
  usePreJoinDevices();
  // Has to stay below the hooks, since React needs them in the same order at each render. The
  // rules of usePreJoinDevices therefore hold even before the room is loaded.
  if (!roomStore.room) return null;

  /** The program that held the device may have been closed, and the browser may let the person decide anew. */
  const lookAgain = (deviceKind: 'camera' | 'microphone', isRefused: boolean) =>
    deviceStore.chooseIfNone(deviceKind, deviceStore.deviceIsBusy || isRefused);

  // Turns the wish for the call around and opens no track of its own for it. With the wish at
  // false, a press stores true, and the button follows through the observer.
  const toggleMicrophone = async () => {
    await lookAgain('microphone', deviceStore.hasAudioPermissionError);
    // Taken from the store after the wait, because the look above may have found a device or
    // changed the permission. Values from the render would still tell of the time before the
    // press.
    const { hasAvailableAudioDevice, hasAudioPermissionError } = deviceStore;
    if (!hasAvailableAudioDevice || hasAudioPermissionError || isEnableAudioLock) return;
    // What held the microphone the last time may have let it go.
    deviceStore.resetMicrophoneError();
    const shouldTurnOn = !deviceStore.shouldEnableMicrophoneAfterJoin;
    logger.info('Toggle microphone at join form', { shouldTurnOn });
    deviceStore.setShouldEnableMicrophoneAfterJoin(shouldTurnOn);
  };

  // Goes the same way as the microphone, but ends in a real track: the preview is created or
  // deleted, and changePreview is told which of the two to expect.
  const toggleCamera = async () => {
    await lookAgain('camera', deviceStore.hasVideoPermissionError);
    const { hasAvailableVideoDevice, hasVideoPermissionError } = deviceStore;
    if (!hasAvailableVideoDevice || hasVideoPermissionError || isEnableVideoLock) return;
    // The preview track is itself the state of the camera here. With a track the press turns it
    // off, without one it turns it on.
    const shouldTurnOn = !cameraPreviewTrack;
    logger.info('Toggle camera at join form', { shouldTurnOn });
    await changePreview(shouldTurnOn, () => participantStore.toggleCameraPreview());
  };

  return (
    <>
      <DeviceToggle
        id="microphone"
        aria-label="mic"
        data-stats="ui_room_initial_microphone_state"
        icons={microphoneIcons}
        isOn={isMicrophoneOn}
        isUnavailable={isDevicesLoaded && !canAccessAudioDevice}
        isBusy={isEnableAudioLock}
        offHint={t('room.microphone.turnOffMicrophone')}
        onHint={t('room.microphone.turnOnMicrophone')}
        onClick={() => void toggleMicrophone()}
      >
        <MicrophoneButtonLevel isActive={isMicrophoneOn} />
      </DeviceToggle>
      <DeviceToggle
        id="camera"
        aria-label="cam"
        data-stats="ui_room_initial_camera_state"
        icons={cameraIcons}
        isOn={Boolean(cameraPreviewTrack)}
        isUnavailable={isDevicesLoaded && !canAccessVideoDevice}
        isBusy={isEnableVideoLock}
        offHint={t('room.camera.turnOffCamera')}
        onHint={t('room.camera.turnOnCamera')}
        onClick={() => void toggleCamera()}
      />
      {isMobileDevice ? (
        <DropDownButton
          id="mobile-settings"
          aria-label={t('common.settings')}
          icon={<Icon of={Settings} />}
          menu={<DeviceSettingsMenu inRoom={false} />}
        />
      ) : (
        <EffectsButton />
      )}
    </>
  );
});

/**
 * Everything else that an icon button takes is passed through to it, so the ids, labels and click
 * handler come from the caller.
 */
interface DeviceToggleProps extends IconButtonProps {
  icons: DeviceIcons;
  isOn: boolean;
  isUnavailable: boolean;
  isBusy: boolean;
  /** What a press does, while the device is on and while it is off. */
  offHint: ReactNode;
  onHint: ReactNode;
}

/**
 * An unavailable device changes how the button looks but doesn't disable it. The press must still
 * get through, since it is what makes the store look for the device again.
 */
const DeviceToggle = observer(
  ({ icons, isOn, isUnavailable, isBusy, offHint, onHint, ...buttonProps }: DeviceToggleProps) => {
    const { colors } = useTheme();
    // Blocked while the device is being changed and while the room is joined, so that neither is
    // disturbed by a second press.
    const isDisabled = useStores().roomStore.isRoomJoining || isBusy;
    useFocusAfterPause(isDisabled);
    // Before a call there is no moderator and nobody to withhold the right to speak, so these are
    // fixed. Only the device's own state and its problems vary.
    const state = getDeviceToggleState({
      isMe: true,
      isModerator: false,
      hasPermission: true,
      hasActiveTrack: isOn,
      hasDeviceProblem: isUnavailable,
    });
    // Any state other than On is drawn red and offers to turn the device on, including a device
    // with a problem.
    const isShownOn = state === DeviceToggleState.On;
    return (
      <IconButton
        {...buttonProps}
        aria-pressed={isShownOn}
        icon={pickDeviceToggleIcon({ state, ...icons })}
        {...(!isShownOn && { variant: 'red', iconColor: colors.error03 })}
        tooltip={isShownOn ? offHint : onHint}
        tooltipProps={{ placement: 'left' }}
        loading={isBusy}
        disabled={isDisabled}
      />
    );
  },
);
