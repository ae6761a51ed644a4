import { closeDevices, openDevices } from '#media-client/devices.ts';
import { isPermissionError } from '#shared/browserSupport.ts';
import { isAndroid } from '#shared/clientInfo.ts';
import { logger } from '../Telemetry/logger.ts';
import { getCaptureErrorText } from './captureErrors.ts';
import type { DeviceStore } from './DeviceStore.ts';

/**
 * The id of a camera that looks there, as phones have them on both sides: the chosen one if it does, else the one that the
 * browser takes. Often that is only known once a camera has been opened. Rejects when the person refuses that.
 */
export async function findCameraFacing(
  { cameraFacingModeCache: modes, currentVideoDeviceId, availableVideoDevicesLocal }: DeviceStore,
  targetFacingMode: string,
  open = openDevices,
): Promise<string | undefined> {
  const isPossible = (deviceId: string) => (modes.get(deviceId) ?? targetFacingMode) === targetFacingMode;
  const isKnown = ({ deviceId }: { deviceId: string }) => modes.has(deviceId);
  // Some browsers know where a closed one looks.
  const looksThere = (camera: Partial<InputDeviceInfo>) =>
    camera.getCapabilities?.().facingMode?.includes(targetFacingMode);

  const cameras = availableVideoDevicesLocal.filter(({ deviceId }) => isPossible(deviceId));
  const chosen = cameras.find(({ deviceId }) => deviceId === currentVideoDeviceId);
  if (chosen && (isKnown(chosen) || looksThere(chosen))) return chosen.deviceId;
  const known = !chosen && cameras.find(isKnown);
  if (known) return known.deviceId;

  const there = cameras.filter(looksThere);
  // Many Samsungs list the wide one first. Android numbers its cameras by name: the main one of a side has the lowest number.
  const main = isAndroid ? there.toSorted((one, other) => one.label.localeCompare(other.label))[0] : undefined;
  try {
    const video = { facingMode: { exact: targetFacingMode }, deviceId: (main ?? chosen)?.deviceId };
    const stream = await open({ video });
    const deviceId = stream.getVideoTracks()[0]?.getSettings().deviceId;
    closeDevices(stream.getTracks());
    if (!deviceId || !isPossible(deviceId)) return undefined;
    modes.set(deviceId, targetFacingMode);
    return deviceId;
  } catch (error) {
    logger.warn('Devices: failed to switch camera by facingMode', { targetFacingMode, error });
    if (isPermissionError(getCaptureErrorText(error))) throw error;
    // Most phones open one camera at a time.
    return (main ?? there[0])?.deviceId;
  }
}
