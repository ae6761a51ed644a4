import type { LocalTrack, MediaClient, MediaKind } from '#media-client/types.ts';
import type { MyPeer } from '../Peers/MyPeer.ts';
import { logger } from '../Telemetry/logger.ts';

// What holds for the own camera and the own microphone alike.

export function setContentHint({ mediaStreamTrack }: LocalTrack, hint: string) {
  if ('contentHint' in mediaStreamTrack) mediaStreamTrack.contentHint = hint;
}

/** Tells of every end that the device itself made: it was unplugged or taken away. A track may capture several times. */
export function watchForEnd(track: LocalTrack, handleEnd: () => void) {
  track.mediaStreamTrack.addEventListener('ended', handleEnd);
  track.observer.on('track-changed', ({ track: next }) => next.addEventListener('ended', handleEnd));
}

/**
 * Ends a track that nobody will hold any more. Whatever the service says to it, its device is off afterwards.
 */
export async function discardTrack(client: MediaClient, track: LocalTrack, complaint: string, context: object) {
  try {
    await client.deleteTrack(track);
  } catch (error) {
    logger.error(complaint, { error, ...context });
  }
  track.mediaStreamTrack.stop();
}

const deviceNames: Record<MediaKind, string> = { audio: 'microphone', video: 'camera' };

/** Logs when the platform's track is on although the participant's device is off, or the other way round. */
export async function checkExpectedTrackState(
  track: LocalTrack | undefined,
  expected: 'enabled' | 'disabled',
  peer: MyPeer | null,
) {
  if (!track) {
    logger.warn('CheckTrackState: no track');
    return;
  }
  const { mediaStreamTrack, kind } = track;
  if (mediaStreamTrack.enabled === (expected === 'enabled')) return;

  const trackInfo = await track.getInfo().catch(() => undefined);
  const { outboundStats } = trackInfo ?? {};
  const producerId = track.producerId ?? outboundStats?.producerId;
  const sound = {
    audioLevel: track.audioWebRTCStats?.audioLevel,
    totalAudioEnergy: track.audioWebRTCStats?.totalAudioEnergy,
    bytesSent: outboundStats?.bytesSent,
    packetsSent: outboundStats?.packetsSent,
    ...peer?.getMicrophoneProducersSnapshot(producerId),
  };
  logger.warn(`Publisher ${deviceNames[kind]} track state is not consistent`, {
    ...describePlatformTrack(track),
    isPublished: track.isPublished,
    isPaused: track.isPaused,
    producerId,
    ...(kind === 'audio' && sound),
    trackInfo,
    case: `${deviceNames[kind]}ExpectedTrackStateCheck-${expected}`,
  });
}

export function describePlatformTrack(track: LocalTrack | undefined) {
  const { id, enabled, muted, readyState } = track?.mediaStreamTrack ?? {};
  return {
    trackId: track?.producerId,
    mediaStreamTrackId: id,
    mediaStreamTrackEnabled: enabled,
    mediaStreamTrackMuted: muted,
    mediaStreamTrackReadyState: readyState,
  };
}
