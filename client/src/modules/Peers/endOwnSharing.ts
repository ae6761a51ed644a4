import type { ReceivedTrack } from '#media-client/types.ts';
import { TrackLabel } from '#shared/media.ts';

/**
 * Whoever captured the shared picture waits for its end, which a track that is stopped from here does not report by
 * itself. A picture that this client makes out of another one is ended by its maker.
 */
export function endOwnSharing({ label, mediaStreamTrack }: ReceivedTrack) {
  const isShared = label === TrackLabel.ScreenVideo || label === TrackLabel.CustomVideo;
  if (!isShared || mediaStreamTrack.readyState !== 'live' || isGenerated(mediaStreamTrack)) return;
  mediaStreamTrack.stop();
  mediaStreamTrack.dispatchEvent(new Event('ended'));
}

function isGenerated(track: MediaStreamTrack): boolean {
  const { MediaStreamTrackGenerator: Generator } = globalThis as { MediaStreamTrackGenerator?: new () => object };
  return Boolean(Generator && track instanceof Generator);
}
