/*
 * Chooses the tooltip of a microphone button, and defines the parameters that the camera's
 * counterpart shares. The checks run from the most pressing fact to the least, and the first that
 * applies answers.
 */
import type { ReactNode } from 'react';
import type { t as translate } from '../../../../locales/i18n.ts';
import type { Peer } from '../../../../modules/Peers/Peer.ts';
import { TooltipTitleContent } from '../TooltipTitleContent.tsx';

export interface DeviceTooltipParams {
  t: typeof translate;
  peer: Pick<Peer, 'isMe'>;
  viewerIsModerator: boolean;
  hasDeviceProblem: boolean;
  peerHasActiveTrack: boolean;
  peerHasPermission: boolean;
  /**
   * Affects only the viewer's own button: the hot key is left out of the tooltip while the button
   * is disabled.
   */
  disabled: boolean;
}

export function getMicrophoneTooltipContent({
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
    if (!peerHasPermission) return t('warnings.forbiddenBroadcastAudio');
    const text = t(isOn ? 'room.microphone.turnOffMicrophone' : 'room.microphone.turnOnMicrophone');
    return <TooltipTitleContent text={text} hotKey={disabled ? undefined : t('common.spaceBtn')} />;
  }
  if (!viewerIsModerator) return t(isOn ? 'room.microphone.microphoneIsOn' : 'room.microphone.microphoneIsOff');
  // For a moderator the text names what a click would do, not the present state.
  if (isOn) return t('moderator.turnOffMicrophone');
  return t(peerHasPermission ? 'moderator.disableMicrophone' : 'moderator.enableMicrophone');
}
