/*
 * Chooses the tooltip of a camera button. A device problem outranks everything else. After that
 * the viewer's own camera is handled, then a viewer who can only be told its state, and last a
 * moderator.
 */
import type { ReactNode } from 'react';
import type { DeviceTooltipParams } from '../MicrophoneButton/getTooltipContent.tsx';
import { TooltipTitleContent } from '../TooltipTitleContent.tsx';

export function getCameraTooltipContent({
  t,
  peer,
  viewerIsModerator,
  hasDeviceProblem,
  peerHasActiveTrack: isOn,
  peerHasPermission,
  disabled,
}: DeviceTooltipParams): ReactNode {
  if (hasDeviceProblem) return t('errors.problemWithDevices');
  if (peer.isMe) {
    if (!peerHasPermission) return t('warnings.forbiddenBroadcastVideo');
    const text = t(isOn ? 'room.camera.turnOffCamera' : 'room.camera.turnOnCamera');
    return <TooltipTitleContent text={text} hotKey={disabled ? undefined : t('common.cBtn')} />;
  }
  if (!viewerIsModerator) return t(isOn ? 'room.camera.cameraIsOn' : 'room.camera.cameraIsOff');
  if (isOn) return t('moderator.turnOffCamera');
  // Left for a moderator and a camera that is off.
  return t(peerHasPermission ? 'moderator.disableCamera' : 'moderator.enableCamera');
}
