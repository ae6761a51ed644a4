import { runInAction } from 'mobx';
import { logger } from '../Telemetry/logger.ts';
import type { DeviceStore } from './DeviceStore.ts';
import type { DevicePermission } from './permissions.ts';

/** Reacts when the person allows or forbids the page its camera or microphone. */
export function followPermissions(devices: DeviceStore) {
  if (!devices.browserPermissions.isAPISupported) return;
  devices.browserPermissions.notifyPermissionsChanged(['microphone', 'camera'], (name, state) =>
    runInAction(() => (state === 'denied' ? forbid(devices, name) : allow(devices, name, state))),
  );
}

function forbid(devices: DeviceStore, name: DevicePermission) {
  if (name === 'microphone') {
    void devices.participantStore.deleteMicrophoneTrack();
    devices.setMicrophoneError('Microphone permission denied by user');
    logger.warn('Devices: Microphone permission denied by user');
  } else {
    void devices.participantStore.deleteCameraTrack();
    devices.setCameraError('Camera permission denied by user');
    logger.warn('Devices: Camera permission denied by user');
  }
  devices.setDetectDevicesError('NotAllowedError');
}

function allow(devices: DeviceStore, name: DevicePermission, state: PermissionState) {
  if (name === 'microphone' && devices.hasAudioPermissionError) devices.resetMicrophoneError();
  if (name === 'camera' && devices.hasVideoPermissionError) devices.resetCameraError();
  devices.resetDetectDevicesError();
  // Until now the browser listed none of these devices. When it wants to ask again, it hides those that are known.
  if (state === 'granted') void devices.refreshLists();
}
