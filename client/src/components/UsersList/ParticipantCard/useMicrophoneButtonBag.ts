/*
 * Builds the props of one participant's microphone button, by the same route as the camera hook:
 * facts go into `useDeviceButton`, and looks and `run` come back. A press on one's own card
 * switches the local microphone, and on another's it changes that person's track or permission if
 * the viewer moderates. The press also carries a source, which is handed to the store with one's
 * own toggle.
 */
import type { SyntheticEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { TrackLabel, TrackToggleSource } from '#shared/media.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { microphoneIcons } from './DeviceGlyph.tsx';
import type { DeviceButtonColors } from './deviceToggle.ts';
import { showDeviceHelp } from '../../Devices/showDeviceHelp.tsx';
import { useDeviceButton } from './useDeviceButton.tsx';

/** The microphone of a participant as a button: its looks, and what a press does. For components that observe. */
export function useMicrophoneButtonBag(peer: Peer, colors?: DeviceButtonColors) {
  const { t } = useTranslation();
  const { roomStore, participantStore } = useStores();
  const { deviceStore } = participantStore;
  const { isMe, hasMicrophonePermission: hasPermission } = peer;
  const isModerator = roomStore.myPeer?.isModerator ?? false;

  // One's own state comes from the local store and another's from the peer. The same value feeds
  // the looks and the returned `hasActiveTrack`, so the two agree.
  const hasActiveTrack = isMe ? !participantStore.isAudioDisabled : peer.hasActiveMicTrack;
  // One's own microphone counts as out of reach only while it is off. For another person the
  // `isNoMic` mark matters to moderators alone.
  const isOutOfReach = isMe
    ? !hasActiveTrack && !deviceStore.canAccessAudioDevice
    : isModerator && Boolean(peer.appData.isNoMic);
  const hasDeviceProblem = hasPermission && isOutOfReach;
  const facts = { isMe, isModerator, hasPermission, hasActiveTrack, hasDeviceProblem };
  const { look, run } = useDeviceButton('microphone', facts, microphoneIcons, colors);

  const toggleMine = async (source: TrackToggleSource) => {
    // Kept from before the awaits: after the toggle the store may no longer tell which way the
    // press was meant.
    const wasOff = participantStore.isAudioDisabled;
    // A microphone that is on goes off whatever is known of its device.
    if (wasOff) {
      // Awaited first, since the following checks depend on what the device store knows after a
      // choice was attempted. Either check ends the press before the toggle is tried.
      await deviceStore.chooseIfNone('microphone');
      if (deviceStore.hasNoDevicesError) return void showDeviceHelp(t('errors.noAvailableDevice'));
      if (!deviceStore.hasAvailableAudioDevice) return void showDeviceHelp(t('errors.audioDevicesPermissionError'));
    }
    const isDone = await participantStore.toggleMicrophone(source);
    // Failing to switch off shows nothing. Failing to switch on leads to the device help for a
    // permission error and to a toast otherwise.
    if (isDone || !wasOff) return;
    if (deviceStore.hasAudioPermissionError) showDeviceHelp(t('errors.audioDevicesPermissionError'));
    else showErrorToast(t('errors.failedToEnableMicrophone'), { toastId: 'microphone-failed' });
  };

  const moderate = async () => {
    if (!isModerator) return;
    // The track is read from the peer at the time of the press. Someone speaking is muted first
    // and keeps the permission; the permission is removed only when no track is active.
    if (peer.hasActiveMicTrack) await roomStore.devicesController.turnOffPeersMicrophone([peer.peerId]);
    else if (hasPermission) await peer.removePermission(TrackLabel.Microphone);
    else await peer.addPermission(TrackLabel.Microphone);
  };

  return {
    ...look,
    hasActiveTrack,
    // Callers that name no source count as a button press. The source is ignored when the press
    // moderates another participant.
    onMicrophoneToggle: (event?: SyntheticEvent, source: TrackToggleSource = TrackToggleSource.Button) =>
      run(() => (isMe ? toggleMine(source) : moderate()), event),
  };
}
