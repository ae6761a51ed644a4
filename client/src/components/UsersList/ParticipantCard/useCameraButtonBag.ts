/*
 * Builds the props of one participant's camera button from the peer, the room and the local device
 * state. The facts gathered here go to `useDeviceButton`, which returns the looks and a `run`
 * wrapper. A press passes through `run` and then splits: on one's own card it switches the local
 * camera, on another's it acts as a moderator.
 */
import type { SyntheticEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackLabel } from '#shared/media.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { cameraIcons } from './DeviceGlyph.tsx';
import { type DeviceButtonColors, hasActiveCamera } from './deviceToggle.ts';
import { showDeviceHelp } from '../../Devices/showDeviceHelp.tsx';
import { useDeviceButton } from './useDeviceButton.tsx';

/** The camera of a participant as a button: its looks, and what a press does. For components that observe. */
export function useCameraButtonBag(peer: Peer, colors?: DeviceButtonColors) {
  const { t } = useTranslation();
  const { roomStore, participantStore } = useStores();
  const { deviceStore } = participantStore;
  const { isMe, hasCameraPermission: hasPermission } = peer;
  const isModerator = roomStore.myPeer?.isModerator ?? false;

  const isActive = hasActiveCamera(peer);
  // For oneself an active camera is never out of reach, whatever device access says. For others
  // the `isNoCam` mark counts only when the viewer is a moderator.
  const isOutOfReach = isMe
    ? !isActive && !deviceStore.canAccessVideoDevice
    : isModerator && Boolean(peer.appData.isNoCam);
  // Without permission no device problem is reported, so the title can speak of the missing
  // permission instead.
  const hasDeviceProblem = hasPermission && isOutOfReach;
  const facts = { isMe, isModerator, hasPermission, hasActiveTrack: isActive, hasDeviceProblem };
  const { look, run } = useDeviceButton('camera', facts, cameraIcons, colors);

  const toggleMine = async () => {
    // Read before the first await, because the toggle below may change it and the error branch
    // needs the state from before the press.
    const wasOff = participantStore.isVideoDisabled;
    // A camera that is on goes off whatever is known of its device.
    if (wasOff) {
      // Must finish before the two checks below, which read the device state it may have changed.
      await deviceStore.chooseIfNone('camera');
      if (deviceStore.hasNoDevicesError) return void showDeviceHelp(t('errors.noAvailableDevice'));
      if (!deviceStore.hasAvailableVideoDevice) return void showDeviceHelp(t('errors.videoDevicesPermissionError'));
    }
    const isDone = await participantStore.toggleCameraWithoutThrottle();
    // Only a failed attempt to switch on is reported; a failed switch-off ends silently.
    if (isDone || !wasOff) return;
    if (deviceStore.hasVideoPermissionError) showDeviceHelp(t('errors.videoDevicesPermissionError'));
    else showErrorToast(t('errors.failedToEnableCamera'), { toastId: 'camera-failed' });
  };

  const moderate = async () => {
    if (!isModerator) return;
    // Three steps by state: an active camera is turned off, an idle permitted one loses its
    // permission, and one without permission gains it. Taking the permission from an active camera
    // thus needs two presses, with the new state rendered in between.
    if (isActive) await roomStore.devicesController.turnOffPeersCamera([peer.peerId]);
    else if (hasPermission) await peer.removePermission(TrackLabel.Camera);
    else await peer.addPermission(TrackLabel.Camera);
  };

  // For oneself `hasActiveTrack` comes from the local store here, while the looks were computed
  // from `hasActiveCamera`. The attention icon has no check for an active camera, so it can show
  // while the camera is on.
  return {
    ...look,
    hasActiveTrack: isMe ? !participantStore.isVideoDisabled : isActive,
    isAttentionIconVisible:
      isMe && hasPermission && (Boolean(peer.appData.isNoCam) || !deviceStore.canAccessVideoDevice),
    onCameraToggle: (event?: SyntheticEvent) => run(() => (isMe ? toggleMine() : moderate()), event),
  };
}
