import { openDevices } from '#media-client/devices.ts';
import { logger } from '../Telemetry/logger.ts';
import type { DeviceStore } from './DeviceStore.ts';

/**
 * The id of a camera that looks the other way than the one whose picture is shown, as phones have them on both sides.
 * Which way a camera looks is only known once it has been opened.
 */
export async function findCameraFacingOtherWay(
  { cameraFacingModeCache: modes, currentVideoDeviceId, availableVideoDevicesLocal }: DeviceStore,
  shown: MediaStreamTrack | undefined,
): Promise<string | undefined> {
  const facingMode = shown?.getSettings().facingMode;
  if (!facingMode) return undefined;
  if (currentVideoDeviceId) modes.set(currentVideoDeviceId, facingMode);
  const targetFacingMode = facingMode === 'user' ? 'environment' : 'user';

  const others = availableVideoDevicesLocal.filter(({ deviceId }) => deviceId !== currentVideoDeviceId);
  const known = others.find(({ deviceId }) => modes.get(deviceId) === targetFacingMode);
  if (known) return known.deviceId;

  try {
    const video = { facingMode: { exact: targetFacingMode } };
    const stream = await openDevices({ video });
    const deviceId = stream.getVideoTracks()[0]?.getSettings().deviceId;
    for (const track of stream.getTracks()) track.stop();
    if (!deviceId || deviceId === currentVideoDeviceId) return undefined;
    modes.set(deviceId, targetFacingMode);
    return deviceId;
  } catch (error) {
    logger.warn('Devices: failed to switch camera by facingMode', { targetFacingMode, error });
    // Most phones open one camera at a time. Some browsers know where a closed one looks.
    const looksThere = (camera: Partial<InputDeviceInfo>) =>
      camera.getCapabilities?.().facingMode?.includes(targetFacingMode);
    return others.find(looksThere)?.deviceId;
  }
}
