import type { DetectedDevices, DeviceAvailability, DeviceLists, MediaKind } from './types.ts';

/** Cameras and microphones as the browser lists them, without the nameless ones of a page without access. */
export async function listDevices(): Promise<DeviceLists> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  const named = devices.filter(({ deviceId }) => deviceId);
  return {
    audio: named.filter(({ kind }) => kind === 'audioinput'),
    video: named.filter(({ kind }) => kind === 'videoinput'),
  };
}

/**
 * Finds out which devices there are and whether they may be used. Where the browser hides their names it has to be
 * asked for access, which a forced detection does every time.
 *
 * Fails with "NoDevices" or "DeviceIsBusy" when that holds for cameras and microphones alike.
 */
export async function detectDevices(isForced: boolean): Promise<DetectedDevices> {
  const before = await navigator.mediaDevices.enumerateDevices();
  const isPresent = (kind: string) => before.some((device) => device.kind === kind);
  const isHidden = before.some(({ kind, label }) => kind !== 'audiooutput' && !label);
  const present = { audio: isPresent('audioinput'), video: isPresent('videoinput') };
  if (!present.audio && !present.video) throw new Error('NoDevices');

  const availability = isForced || isHidden ? await askForAccess(present) : assumeAccess(present);
  const reasons = [availability.audio.reason, availability.video.reason];
  if (reasons.includes('busy') && !availability.audio.available && !availability.video.available) {
    throw new Error('DeviceIsBusy');
  }
  return { ...(await listDevices()), availability };
}

type Present = Record<MediaKind, boolean>;

const assumeAccess = ({ audio, video }: Present): DetectedDevices['availability'] => ({
  audio: audio ? { available: true } : { available: false, reason: 'not_found' },
  video: video ? { available: true } : { available: false, reason: 'not_found' },
});

/** One question for both kinds; only when it fails is each asked for alone, to learn which one is refused. */
async function askForAccess(present: Present): Promise<DetectedDevices['availability']> {
  const together = await tryCapture(present);
  if (together.available) return assumeAccess(present);
  if (!present.audio || !present.video) {
    const missing: DeviceAvailability = { available: false, reason: 'not_found' };
    return { audio: present.audio ? together : missing, video: present.video ? together : missing };
  }
  return { audio: await tryCapture({ audio: true }), video: await tryCapture({ video: true }) };
}

async function tryCapture(constraints: MediaStreamConstraints): Promise<DeviceAvailability> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia(constraints);
    for (const track of stream.getTracks()) track.stop();
    return { available: true };
  } catch (error) {
    const reason = reasons[(error as DOMException).name];
    if (!reason) throw error;
    return { available: false, reason };
  }
}

const reasons: Record<string, DeviceAvailability['reason']> = {
  NotAllowedError: 'not_allowed',
  SecurityError: 'not_allowed',
  NotFoundError: 'not_found',
  OverconstrainedError: 'not_found',
  NotReadableError: 'busy',
  AbortError: 'busy',
};
