/*
 * Turns live tracks and a peer into one plain record that the debug tabs can show. There is a
 * builder for what is sent and one for what is received, and both end in the same shape, so the
 * tabs need to look at direction or mode only where the two differ. Both share the helpers for
 * category, scores, video figures and user. Missing tracks or statistics lead to undefined fields
 * and not to errors.
 */
import type {
  Consumer,
  EncodedVideoStats,
  Encoding,
  InboundVideoStats,
  LocalTrack,
  OutboundVideoStats,
  ScoresCalculator,
} from '#media-client/types.ts';
import type { ParticipantStore } from '#modules/Participant/ParticipantStore.ts';
import type { MediaTrack } from '#modules/Peers/MediaTrack.ts';
import type { Peer } from '#modules/Peers/Peer.ts';
import { TrackLabel } from '#shared/media.ts';
import { formatResolution } from './formats.ts';

/** All that the panel of one tile shows, as it was at one moment. */
export interface PeerDebugSnapshot {
  /**
   * Set by the builder and not worked out from the tracks.
   */
  direction: 'inbound' | 'outbound';
  category: TrackCategory;
  label?: TrackLabel;
  /**
   * Qav is derived from the other two and is there only when both are.
   */
  scores: { Qa?: number; Qv?: number; Qav?: number };
  media: { video: VideoFigures; audio: AudioFigures };
  /** Of an own track of constant quality. */
  encoded?: EncodedVideoStats;
  /**
   * Describes video only: undefined without a video track and, for inbound, also without a
   * consumer. The mode field tells the two shapes apart.
   */
  layers?: InboundLayers | OutboundLayers;
  user: UserSnapshot;
}

export type TrackCategory = 'devices' | 'screenShare' | 'pdf';

/**
 * The consumer's own fields with id renamed to consumerId, so that it cannot be confused with
 * producerId next to it. The resolutions come from the media track, not from the consumer.
 */
export type InboundLayers = { mode: 'inbound'; consumerId: string } & Omit<Consumer, 'id'> &
  Pick<MediaTrack, 'availableResolutions'>;

export interface OutboundLayers {
  mode: 'outbound';
  producerId?: string;
  maxSpatialLayer?: number;
  preferredCodec?: string;
  codecOptions?: Record<string, unknown>;
  /**
   * The place in this list is the number of the layer, so the order must be kept.
   */
  encodings: Encoding[];
  isPublished: boolean;
  isPaused: boolean;
}

/**
 * What both builders need, whatever the direction.
 */
interface Common {
  peer: Peer;
  label?: TrackLabel;
  calculator: ScoresCalculator;
}

/**
 * Either half may be absent, as when only one of the two is being sent.
 */
export interface LocalTrackPair {
  video?: LocalTrack;
  audio?: LocalTrack;
}

/** What this client sends. The stored scores stand in for a track that is gone. */
export function buildOutboundSnapshot(
  { peer, label, calculator }: Common,
  { video, audio }: LocalTrackPair,
  storedScores: ParticipantStore['connectionScores'],
): PeerDebugSnapshot {
  const category = getTrackCategory(label);
  // Scores are stored by category, so a shared screen never falls back to those of the camera. The
  // empty object lets the lookups below run when nothing is stored.
  const stored: { audio?: { Qa?: number; bitrate?: number }; video?: { Qv?: number; bitrate?: number } } =
    storedScores[category] ?? {};
  // An absent track becomes an empty object, so all fields taken from it are undefined and the
  // stored values step in.
  const { videoWebRTCStats, connectionScores: videoScores } = video ?? {};
  const { audioWebRTCStats, connectionScores: audioScores } = audio ?? {};
  // For scores and bitrates the live value goes first and the stored one fills a gap. Because ??
  // is used, a live 0 is kept. The bitrate is written after the spread, since the other order
  // would let an undefined live bitrate overwrite the stored one.
  return {
    direction: 'outbound',
    category,
    label,
    scores: rate(calculator, audioScores?.Qa ?? stored.audio?.Qa, videoScores?.Qv ?? stored.video?.Qv),
    media: {
      video: { ...describeVideo(videoWebRTCStats), bitrate: videoWebRTCStats?.bitrate ?? stored.video?.bitrate },
      audio: { ...audioWebRTCStats, bitrate: audioWebRTCStats?.bitrate ?? stored.audio?.bitrate },
    },
    encoded: video?.encodedVideoStats,
    layers: video && {
      mode: 'outbound',
      producerId: video.producerId ?? video.getProducer()?.id,
      maxSpatialLayer: video.getMaxSpatialLayer(),
      preferredCodec: video.getPreferredCodec(),
      codecOptions: video.getCodecOptions(),
      encodings: video.getEncodings(),
      isPublished: video.isPublished,
      isPaused: video.isPaused,
    },
    user: buildUserSnapshot(peer),
  };
}

/** What this client receives of somebody. */
export function buildInboundSnapshot(
  { peer, label, calculator }: Common,
  { videoTrack, audioTrack }: { videoTrack: MediaTrack | null; audioTrack: MediaTrack | null },
): PeerDebugSnapshot {
  // A missing media track and a missing peerTrack are treated alike: the figures stay undefined.
  const { audioWebRTCStats: audio } = audioTrack?.peerTrack ?? {};
  const { videoWebRTCStats: video, consumer } = videoTrack?.peerTrack ?? {};
  // Unlike the outbound builder, this one has no stored values to fall back on. Jitter is
  // converted to milliseconds here for both kinds, so the tabs can print it as it is.
  return {
    direction: 'inbound',
    category: getTrackCategory(label),
    label,
    scores: rate(calculator, audioTrack?.connectionScores.Qa, videoTrack?.connectionScores.Qv),
    media: {
      video: { ...describeVideo(video), jitterMs: toMilliseconds(video?.jitter) },
      audio: { ...audio, jitterMs: toMilliseconds(audio?.jitter) },
    },
    layers: videoTrack && consumer ? describeConsumer(consumer, videoTrack) : undefined,
    user: buildUserSnapshot(peer),
  };
}

/**
 * Derived from the builder, so a field added there appears here by itself.
 */
export type UserSnapshot = ReturnType<typeof buildUserSnapshot>;

/**
 * The role given for the room goes before the peer's general role.
 */
export function buildUserSnapshot({ peerId, userId, name, role, appData }: Peer) {
  // The host reads device/system/browser: 'desktop-app/Windows|10/vortaxel|2.1.0' gives the device
  // 'desktop-app' and two pairs to split again. Further parts are ignored. The defaults keep the
  // later split calls working when the host is missing or too short.
  const [deviceType, system = '', browser = ''] = appData.host?.split('/') ?? [];
  const [osName, osVersion] = system.split('|');
  const [browserName, browserVersion] = browser.split('|');
  return {
    peerId,
    userId,
    clientUniqueId: appData.clientUniqueId,
    name,
    role: appData.roleInRoom ?? role,
    deviceType,
    osName,
    osVersion,
    browserName,
    browserVersion,
  };
}

/**
 * Sound and picture of one source share a category, so either label leads to the same stored
 * scores. A missing label, like any label not named here, counts as 'devices'.
 */
export function getTrackCategory(label: TrackLabel | undefined): TrackCategory {
  if (label === TrackLabel.ScreenVideo || label === TrackLabel.ScreenAudio) return 'screenShare';
  return label === TrackLabel.CustomVideo || label === TrackLabel.CustomAudio ? 'pdf' : 'devices';
}

/**
 * The raw jitter is left out of the type because it is in seconds; readers should use jitterMs.
 */
export interface VideoFigures extends Partial<Omit<InboundVideoStats & OutboundVideoStats, 'jitter'>> {
  jitterMs?: number;
  resolution?: string;
}

/**
 * All fields are optional, as one shape serves both directions and, for example, packetsSent has
 * no meaning for a received track.
 */
export interface AudioFigures {
  bitrate?: number;
  targetBitrate?: number;
  jitterMs?: number;
  packetRate?: number;
  packetsLost?: number;
  packetsReceived?: number;
  packetsSent?: number;
  retransmittedPacketsSent?: number;
}

function describeVideo(stats: InboundVideoStats | OutboundVideoStats | undefined): VideoFigures {
  if (!stats) return {};
  // The resolution stays undefined until both sizes are known; 640.2 by 360 becomes '640x360'.
  return { ...stats, resolution: formatResolution({ width: stats.frameWidth, height: stats.frameHeight }) };
}

/**
 * Taking id out first keeps it from being copied along with the rest under its old name.
 */
function describeConsumer({ id, ...layers }: Consumer, { availableResolutions }: MediaTrack): InboundLayers {
  return { mode: 'inbound', consumerId: id, ...layers, availableResolutions };
}

/**
 * A combined score needs both parts. The comparison is with undefined, so a score of 0 still
 * counts as known.
 */
function rate(calculator: ScoresCalculator, Qa: number | undefined, Qv: number | undefined) {
  const areBothKnown = Qa !== undefined && Qv !== undefined;
  return { Qa, Qv, Qav: areBothKnown ? calculator.calculateAVCompositeMOS(Qa, Qv) : undefined };
}

const toMilliseconds = (seconds: number | undefined) => (seconds === undefined ? undefined : seconds * 1000);
