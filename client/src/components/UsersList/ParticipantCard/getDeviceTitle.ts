/*
 * Picks the text key that names what pressing a camera or microphone button does for the current
 * viewer. The answer depends on whose device it is, whether the viewer moderates, the permission
 * and whether a track is active. The checks run from the strongest reason to the weakest, and the
 * first match wins.
 */
import type { DeviceFacts } from './deviceToggle.ts';

/** What a press on the button of a participant's device does, or why it does nothing; a key of the texts. */
export function getDeviceTitle(device: 'camera' | 'microphone', facts: DeviceFacts) {
  const { isMe, isModerator, hasPermission, hasActiveTrack: isOn, hasDeviceProblem } = facts;
  const title = titles[device];
  // A device problem outranks the rest, so even a running track gets this text when the flag is
  // set.
  if (hasDeviceProblem) return 'errors.problemWithDevices';
  if (isMe && !hasPermission) return title.forbidden;
  if (isMe) return isOn ? title.turnOff : title.turnOn;
  if (!isModerator) return isOn ? title.isOn : title.isOff;
  // An active track is tested before the permission, in the same order as `moderate` in the camera
  // and microphone hooks; change them together or the text will promise another action. A
  // moderator looking at someone's idle but permitted camera gets 'moderator.disableCamera'.
  if (isOn) return title.turnOffOther;
  return hasPermission ? title.disable : title.enable;
}

const titles = {
  camera: {
    forbidden: 'warnings.forbiddenBroadcastVideo',
    turnOn: 'room.camera.turnOnCamera',
    turnOff: 'room.camera.turnOffCamera',
    isOn: 'room.camera.cameraIsOn',
    isOff: 'room.camera.cameraIsOff',
    turnOffOther: 'moderator.turnOffCamera',
    disable: 'moderator.disableCamera',
    enable: 'moderator.enableCamera',
  },
  microphone: {
    forbidden: 'warnings.forbiddenBroadcastAudio',
    turnOn: 'room.microphone.turnOnMicrophone',
    turnOff: 'room.microphone.turnOffMicrophone',
    isOn: 'room.microphone.microphoneIsOn',
    isOff: 'room.microphone.microphoneIsOff',
    turnOffOther: 'moderator.turnOffMicrophone',
    disable: 'moderator.disableMicrophone',
    enable: 'moderator.enableMicrophone',
  },
} as const;
