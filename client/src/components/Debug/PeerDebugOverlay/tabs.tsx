/*
 * Turns one snapshot into rows of text for the overview, video, audio and user tabs. Figures pass
 * through the formatting helpers, where an unknown one becomes a dash, while plain strings go
 * straight to Rows, which does the same for empty ones. The video and audio tabs also offer
 * buttons whose handlers come from the actions. No state is kept, so what is shown changes only
 * with the props.
 */
import type { EncodedVideoStats } from '#media-client/types.ts';
import { decimal, loss, whole, wholes, yesNo } from './formats.ts';
import { ActionButton, Rows } from './Rows.tsx';
import type { PeerDebugSnapshot, VideoFigures } from './snapshots.ts';
import type { PeerDebugActions } from './usePeerDebugActions.ts';

/**
 * All tabs take the same props, even those that use no actions, so the panel can render any of
 * them in the same way.
 */
export interface TabProps {
  snapshot: PeerDebugSnapshot;
  actions: PeerDebugActions;
}

/**
 * The quick view: what the track is, both bitrates and the three scores. Bitrates are cut to whole
 * numbers, while scores keep two digits, so 4.256 reads '4.26'.
 */
export const OverviewTab = ({ snapshot: { direction, category, label, media, scores } }: TabProps) => (
  <Rows
    rows={{
      direction,
      category,
      label,
      'video bitrate': whole(media.video.bitrate),
      'audio bitrate': whole(media.audio.bitrate),
      Qa: decimal(scores.Qa),
      Qv: decimal(scores.Qv),
      Qav: decimal(scores.Qav),
    }}
  />
);

/**
 * A key frame can be asked for only on a received track, so that button is missing for an outbound
 * one. Encoder figures, when the snapshot has them, replace the usual video rows and are not added
 * to them.
 */
export const VideoTab = ({ snapshot: { direction, media, encoded }, actions }: TabProps) => {
  // An undefined handler is allowed: ActionButton then shows its button disabled. The functions
  // are called apart from their object, so they must not depend on `this`.
  const { requestKeyFrame, pause, resume } = actions.video;
  return (
    <Rows
      rows={{
        controls: (
          <>
            {direction === 'inbound' && (
              <ActionButton text="keyframe" title="Request key frame" tone="accent" onClick={requestKeyFrame} />
            )}
            <ActionButton text="pause" title="Pause video track" tone="success" onClick={pause} />
            <ActionButton text="resume" title="Resume video track" tone="success" onClick={resume} />
          </>
        ),
        ...(encoded ? encodedRows(encoded) : videoRows(media.video)),
      }}
    />
  );
};

/**
 * The names of these rows do not need to differ from those in videoRows, as only one of the two
 * sets is ever spread into the table.
 */
const encodedRows = (encoded: EncodedVideoStats) => ({
  fps: whole(encoded.fps),
  'bitrate kbps': whole(encoded.kbps),
  'wire kbps': whole(encoded.wireKbps),
  'key frames': whole(encoded.keyFrames),
  'dropped fps': whole(encoded.droppedFps),
  'shedded fps': whole(encoded.sheddedFps),
  gated: yesNo(encoded.gated),
  'buffered bytes': whole(encoded.bufferedAmount),
});

/**
 * One list for both directions: figures that the other direction lacks show as dashes. The loss is
 * worked out from lost and received packets, so it stays a dash for a track without received ones:
 * 2 lost and 98 received give '2%'. In the combined row each unknown count gets its own dash, as
 * in '3 / 0 / -'.
 */
const videoRows = (video: VideoFigures) => ({
  resolution: video.resolution,
  fps: decimal(video.framesPerSecond),
  bitrate: whole(video.bitrate),
  'jitter ms': decimal(video.jitterMs, 1),
  'packet loss': loss(video.packetsLost, video.packetsReceived),
  'packets sent': whole(video.packetsSent),
  'packets lost': whole(video.packetsLost),
  'packets recv': whole(video.packetsReceived),
  'packet rate': decimal(video.packetRate),
  'freeze count': whole(video.freezeCount),
  'frames dropped': whole(video.framesDropped),
  'nack / pli / fir': wholes(video.nackCount, video.pliCount, video.firCount),
  'quality limit': video.qualityLimitationReason,
  'quality limit durations': describeDurations(video.qualityLimitationDurations),
});

/**
 * Has pause and resume in both directions and no key frame button. Jitter is already in
 * milliseconds and gets one digit: 12.34 reads '12.3', and a whole 25 reads '25'.
 */
export const AudioTab = ({ snapshot: { media }, actions }: TabProps) => {
  const { audio } = media;
  const { pause, resume } = actions.audio;
  return (
    <Rows
      rows={{
        controls: (
          <>
            <ActionButton text="pause" title="Pause audio track" tone="success" onClick={pause} />
            <ActionButton text="resume" title="Resume audio track" tone="success" onClick={resume} />
          </>
        ),
        bitrate: whole(audio.bitrate),
        'target bitrate': whole(audio.targetBitrate),
        'jitter ms': decimal(audio.jitterMs, 1),
        'packet loss': loss(audio.packetsLost, audio.packetsReceived),
        'packets sent': whole(audio.packetsSent),
        'packets lost': whole(audio.packetsLost),
        'packets recv': whole(audio.packetsReceived),
        'packet rate': decimal(audio.packetRate),
        retransmitted: whole(audio.retransmittedPacketsSent),
      }}
    />
  );
};

/**
 * Shows what buildUserSnapshot took out of the peer, without formatting. The platform row is given
 * as undefined on purpose, and Rows writes a dash for it.
 */
export const UserTab = ({ snapshot: { user } }: TabProps) => (
  <Rows
    rows={{
      name: user.name,
      role: user.role,
      'peer id': user.peerId,
      'user id': user.userId,
      'client uid': user.clientUniqueId,
      // A participant tells no platform apart from the device and its system.
      platform: undefined,
      browser: user.browserName,
      'browser version': user.browserVersion,
      os: user.osName,
      'os version': user.osVersion,
      'device type': user.deviceType,
    }}
  />
);

/**
 * One reason to a line, with one digit even for whole seconds: { none: 12.34, cpu: 3 } becomes
 * 'none: 12.3' and 'cpu: 3.0'. Missing or empty durations give an empty text, which Rows shows as
 * a dash. HTML folds line breaks into spaces unless the style keeps them.
 */
const describeDurations = (durations: Record<string, number> = {}) =>
  Object.entries(durations)
    .map(([reason, seconds]) => `${reason}: ${seconds.toFixed(1)}`)
    .join('\n');
