import type { DetectedDevices, DeviceAvailability, DeviceLists, MediaKind } from './types.ts';

const openedIds = new Set<string | undefined>();
/** When this page last closed a camera. */
let cameraClosedAt = -Infinity;
/** Slow phones still hold a camera for a moment after it was closed. */
const slowClosingMs = 1000;

/** All captures of cameras and microphones begin here. */
export async function openDevices(wanted: MediaStreamConstraints): Promise<MediaStream> {
  const stream = await navigator.mediaDevices.getUserMedia(wanted);
  for (const track of stream.getTracks()) openedIds.add(track.getSettings().deviceId);
  return stream;
}

export function closeDevices(captures: Iterable<MediaStreamTrack>) {
  for (const capture of captures) {
    if (capture.kind === 'video' && capture.readyState === 'live') cameraClosedAt = performance.now();
    capture.stop();
  }
}

/** For phones: a camera that is refused right after another one was closed gets a second try, if it isn't over by then. */
export async function openAfterClosing<Opened>(open: () => Promise<Opened>, isOver: () => boolean): Promise<Opened> {
  const isAnotherClosing = performance.now() - cameraClosedAt < slowClosingMs;
  try {
    return await open();
  } catch (error) {
    if (!isAnotherClosing || (error as DOMException).name !== 'NotReadableError') throw error;
    await new Promise((resolve) => setTimeout(resolve, slowClosingMs));
    if (isOver()) throw error;
    return open();
  }
}

/** Whether this page has had the device: a browser that asks for each one alone gives it again without a question. */
export const wasOpened = (deviceId: string) => openedIds.has(deviceId);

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
 * asked for access, which a forced detection does every time. Any other leaves those that are known closed: a call may
 * use them.
 *
 * Fails with "NoDevices" or "DeviceIsBusy" when that holds for cameras and microphones alike.
 */
export async function detectDevices(isForced: boolean): Promise<DetectedDevices> {
  const before = await navigator.mediaDevices.enumerateDevices();
  const [microphones, cameras] = ['audioinput', 'videoinput'].map((wanted) =>
    before.filter(({ kind }) => kind === wanted),
  ) as [MediaDeviceInfo[], MediaDeviceInfo[]];
  if (!microphones.length && !cameras.length) throw new Error('NoDevices');

  const mustAsk = (devices: MediaDeviceInfo[]) => devices.some(({ label }) => isForced || !label);
  const availability = {
    audio: assumeAccess(microphones),
    video: assumeAccess(cameras),
    ...(await askForAccess({ audio: mustAsk(microphones), video: mustAsk(cameras) })),
  };
  const reasons = [availability.audio.reason, availability.video.reason];
  if (reasons.includes('busy') && !availability.audio.available && !availability.video.available) {
    throw new Error('DeviceIsBusy');
  }
  return { ...(await listDevices()), availability };
}

const assumeAccess = ({ length }: MediaDeviceInfo[]): DeviceAvailability =>
  length ? { available: true } : { available: false, reason: 'not_found' };

type Answers = Partial<DetectedDevices['availability']>;

/** One question for both kinds; only when it fails is each asked for alone, to learn which one is refused. */
async function askForAccess({ audio, video }: Record<MediaKind, boolean>): Promise<Answers> {
  if (!audio && !video) return {};
  const answers = await tryCapture({ audio, video });
  if (!audio || !video || answers.audio?.available) return answers;
  return { ...(await tryCapture({ audio })), ...(await tryCapture({ video })) };
}

async function tryCapture(wanted: Partial<Record<MediaKind, boolean>>): Promise<Answers> {
  const answer = (describe: (kind: MediaKind) => DeviceAvailability): Answers =>
    Object.fromEntries(
      (['audio', 'video'] as const).filter((kind) => wanted[kind]).map((kind) => [kind, describe(kind)]),
    );
  try {
    const stream = await openDevices(wanted);
    const tracks = stream.getTracks();
    const ids = Object.fromEntries(tracks.map((track) => [track.kind, track.getSettings().deviceId]));
    closeDevices(tracks);
    return answer((kind) => ({ available: true, openedId: ids[kind] }));
  } catch (error) {
    const reason = reasons[(error as DOMException).name];
    if (!reason) throw error;
    return answer(() => ({ available: false, reason }));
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
