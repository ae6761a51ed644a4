import { openDevices } from '#media-client/devices.ts';
import { isPermissionError } from '#shared/browserSupport.ts';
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

  try {
    const video = { facingMode: { exact: targetFacingMode }, deviceId: chosen?.deviceId };
    const stream = await openDevices({ video });
    const deviceId = stream.getVideoTracks()[0]?.getSettings().deviceId;
    for (const track of stream.getTracks()) track.stop();
    if (!deviceId || !isPossible(deviceId)) return undefined;
    modes.set(deviceId, targetFacingMode);
    return deviceId;
  } catch (error) {
    logger.warn('Devices: failed to switch camera by facingMode', { targetFacingMode, error });
    if (isPermissionError(getCaptureErrorText(error))) throw error;
    // Most phones open one camera at a time.
    return cameras.find(looksThere)?.deviceId;
  }
}
