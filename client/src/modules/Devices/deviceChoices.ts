import { getLocalStorageItem, removeLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { type Device, platformKinds } from './Device.ts';

/** Named as the keys of local storage that hold the last choice. */
export type DeviceKind = 'camera' | 'microphone' | 'audiooutput';

/** What the person chose the last time, be it plugged in or not. None where they never chose. */
export function getChoice(kind: DeviceKind): string | null {
  return getLocalStorageItem<string>(kind);
}

export function rememberChoice(kind: DeviceKind, deviceId: string | null) {
  if (deviceId === null) removeLocalStorageItem(kind);
  else setLocalStorageItem(kind, deviceId);
}

export function findChoice(kind: DeviceKind, devices: readonly Device[]): Device | undefined {
  const chosenId = getChoice(kind);
  return devices.find(({ deviceId }) => deviceId === chosenId);
}

/** Whether the person gets the camera and the microphone that they expect. */
export async function areChoicesThere(): Promise<boolean> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return (['camera', 'microphone'] as const).every((kind) => {
    const ofKind = devices.filter((device) => device.kind === platformKinds[kind]);
    return getChoice(kind) === null ? ofKind.length > 0 : findChoice(kind, ofKind);
  });
}
