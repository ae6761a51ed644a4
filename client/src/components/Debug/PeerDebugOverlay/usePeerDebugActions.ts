/*
 * Turns the tracks of one tile into callbacks that pause, resume, ask for a key frame or choose a
 * spatial layer. A remote tile acts on the tracks of the context, another one on the local pair
 * that belongs to the label. Each callback runs through one helper that awaits the action and
 * turns a failure into a debug log entry, so the caller has nothing to catch.
 */
import { serializeApiError } from '#modules/Api/serializeApiError.ts';
import type { TrackLabel } from '#shared/media.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import type { PeerDebugOverlayContext } from './usePeerDebugSnapshot.ts';

/** What a developer can do to the tracks of a tile. What can't be done now is undefined. */
export function usePeerDebugActions(context: PeerDebugOverlayContext, isRemote: boolean, label?: TrackLabel) {
  const local = context.getLocalTrackPair(label);
  const video = isRemote ? context.videoTrack : local.video;
  const audio = isRemote ? context.audioTrack : local.audio;
  const direction = isRemote ? 'inbound' : 'outbound';
  // Undefined for a local tile, which in turn leaves requestKeyFrame undefined.
  const received = isRemote ? context.videoTrack?.peerTrack : undefined;

  return {
    video: {
      requestKeyFrame:
        received && (() => attempt(() => received.requestKeyFrame(), 'request key frame', 'handleRequestKeyFrame')),
      pause:
        video && !video.isPaused
          ? () => attempt(() => video.pause(), 'pause video track', 'handlePauseVideo', { direction })
          : undefined,
      resume: video?.isPaused
        ? () => attempt(() => video.resume(), 'resume video track', 'handleResumeVideo', { direction })
        : undefined,
    },
    audio: {
      pause:
        audio && !audio.isPaused
          ? () => attempt(() => audio.pause(), 'pause audio track', 'handlePauseAudio', { direction })
          : undefined,
      resume: audio?.isPaused
        ? () => attempt(() => audio.resume(), 'resume audio track', 'handleResumeAudio', { direction })
        : undefined,
    },
    layers: {
      requestInboundSpatialLayer(spatialLayer: number) {
        // The layer methods exist for either kind of tile, so this one has to check for itself
        // that there is a remote track to ask.
        if (!received?.isRemote) return;
        const request = () => received.requestVideoPreferredLayers({ spatialLayer });
        void attempt(request, 'request inbound preferred layers', 'handleRequestInboundSpatialLayer', { spatialLayer });
      },
      setOutboundMaxSpatialLayer(spatialLayer: number) {
        // The async wrapper gives attempt a promise even without a local video; the optional call
        // then yields undefined and nothing is logged.
        const set = async () => local.video?.setMaxSpatialLayer(spatialLayer);
        void attempt(set, 'set outbound max spatial layer', 'handleSetOutboundMaxSpatialLayer', { spatialLayer });
      },
    },
  };
}

export type PeerDebugActions = ReturnType<typeof usePeerDebugActions>;

async function attempt(act: () => Promise<unknown>, what: string, caseName: string, context: object = {}) {
  try {
    // Awaited inside the try, so that a rejected promise is caught as well as a direct throw.
    await act();
  } catch (error) {
    logger.debug(`PeerDebugOverlay: Failed to ${what}`, {
      error: serializeApiError(error),
      case: caseName,
      ...context,
    });
  }
}
