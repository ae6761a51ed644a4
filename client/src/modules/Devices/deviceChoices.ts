import { isSafari } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { getLocalStorageItem, removeLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { type Device, platformKinds, SYSTEM_DEVICE_ID } from './Device.ts';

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

/** Takes over what the person chose in the browser's own question. The devices stand as the browser lists them. */
export function rememberAnswer(kind: DeviceKind, devices: readonly Device[], openedId: string | undefined) {
  // Safari asks at each visit, and what it opens then is not the person's choice.
  if (isMobileDevice || isSafari()) return;
  const first = devices[0]?.deviceId;
  if (devices.some(({ deviceId }) => deviceId === SYSTEM_DEVICE_ID)) {
    // There the chosen one stands before the system's from then on, whatever is chosen later in the client.
    if (first && first !== SYSTEM_DEVICE_ID && getChoice(kind) === null) rememberChoice(kind, first);
  } else if (openedId && openedId !== first) rememberChoice(kind, openedId);
}

/** Whether the person gets the camera and the microphone that they expect. */
export async function areChoicesThere(): Promise<boolean> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return (['camera', 'microphone'] as const).every((kind) => {
    const ofKind = devices.filter((device) => device.kind === platformKinds[kind]);
    return getChoice(kind) === null ? ofKind.length > 0 : findChoice(kind, ofKind);
  });
}
