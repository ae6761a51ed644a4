import type { LocalTrack } from '#media-client/types.ts';

export type Device = Pick<MediaDeviceInfo, 'deviceId' | 'groupId' | 'kind' | 'label'>;

/** The id under which some browsers list whatever device the system uses at the moment. */
export const SYSTEM_DEVICE_ID = 'default';

/** What the platform calls them. */
export const platformKinds = { camera: 'videoinput', microphone: 'audioinput' } as const;

export function withSystemDeviceFirst(devices: readonly Device[]): readonly Device[] {
  const isSystemDevice = ({ deviceId }: Device) => deviceId === SYSTEM_DEVICE_ID;
  return [...devices.filter(isSystemDevice), ...devices.filter((device) => !isSystemDevice(device))];
}

export function isSending(track: LocalTrack | undefined): boolean {
  return Boolean(track?.isPublished && !track.isPaused);
}
