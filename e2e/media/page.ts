/*
 * Joins a media call from inside a browser page and leaves a log of what happened for a test to
 * read. Client and peer observers append short strings to `events`, while tracks that start go
 * into maps for later lookup. A peer is watched from whichever comes first, its `peer-joined`
 * event or a channel sync. The object on `globalThis.call` is the way in: join first, then
 * publish, then look up tracks and pictures.
 */
import { createMediaClient } from '#media-client/createMediaClient.ts';
import type { AppData, LocalTrack, MediaPeer, ReceivedTrack, TrackLabel } from '#media-client/types.ts';

/** Runs in the browser: a call without a user interface. Every received picture has an element, every voice sounds. */
const client = createMediaClient({ signalingServerUrl: `${location.origin}/v1`, getStatsInterval: 500 });
const events: string[] = [];
const tracks = new Map<string, ReceivedTrack>();
const elements = new Map<string, HTMLVideoElement>();
const own = new Map<TrackLabel, LocalTrack>();
const captured: MediaStreamTrack[] = [];
const seen = new Set<MediaPeer>();

/**
 * Bound, since the native method needs its `MediaDevices` as `this`, and taken before the property
 * is replaced, or the wrapper would call itself.
 */
const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
navigator.mediaDevices.getUserMedia = async (constraints) => {
  const stream = await capture(constraints);
  // The caller gets this same stream, so these are the live tracks and not clones.
  captured.push(...stream.getTracks());
  return stream;
};

function watch(peer: MediaPeer) {
  // A peer can arrive both by `peer-joined` and by a sync. A second pass would double the
  // listeners and log each event twice.
  if (seen.has(peer)) return;
  seen.add(peer);
  const note = (event: string) => events.push(`${event} ${peer.id}`);
  const subscribe = ({ producerId, kind, label }: { producerId: string; kind: string; label: string }) => {
    // One's own media is not subscribed to. A refusal ends as a log line, not as an unhandled
    // rejection.
    if (!peer.isMe)
      peer.subscribe(producerId, kind === 'video').catch((error) => note(`refused ${label} ${error.errorCode}`));
  };
  peer.observer.on('media-published', (publication) => {
    note(`media-published ${publication.label}`);
    subscribe(publication);
  });
  // Media already listed on the peer is subscribed to without a `media-published` line in the log.
  for (const publication of peer.publishedMedia) subscribe(publication);
  peer.observer.on('media-unpublished', ({ label }) => note(`media-unpublished ${label}`));
  peer.observer.on('track-paused', ({ label }) => note(`track-paused ${label}`));
  peer.observer.on('track-resumed', ({ label }) => note(`track-resumed ${label}`));
  peer.observer.on('app-data-updated', ({ name }) => note(`app-data-updated ${name}`));
  peer.observer.on('track-end', ({ label }) => note(`track-end ${label}`));
  peer.observer.on('track-start', (track) => {
    note(`track-start ${track.label}`);
    const key = `${peer.id}/${track.label}`;
    // A label that starts again reuses its element, so there is one per peer and label.
    const element = elements.get(key) ?? document.body.appendChild(document.createElement('video'));
    element.srcObject = new MediaStream([track.mediaStreamTrack]);
    element.muted = peer.isMe;
    // `play()` rejects when a newer source interrupts it, which is no failure here.
    void element.play().catch(() => {});
    elements.set(key, element);
    tracks.set(key, track);
  });
}

client.observer.on('peer-joined', (peer) => {
  events.push(`peer-joined ${peer.id}`);
  watch(peer);
});
client.observer.on('peer-left', (id) => events.push(`peer-left ${id}`));
client.observer.on('active-speaker-changed', ({ peer }) => events.push(`speaker ${peer.id}`));
client.observer.on('track-force-closed', ({ label }) => events.push(`track-force-closed ${label}`));
client.observer.on('transport-connection-timeout', ({ reason }) => events.push(`timeout ${reason}`));
client.observer.on('channel-activity-confirmation-required', ({ time }) => events.push(`activity-required ${time}`));
for (const name of [
  'connection-lost',
  'connection-restored',
  'forced-disconnect',
  'channel-rejoin-required',
  'reject-unauthorized',
  'channel-activity-confirmation-acquired',
  'channel-activity-confirmation-expired',
] as const) {
  client.observer.on(name, () => events.push(name));
}
client.observer.on('channel-state-synced', () => {
  events.push('channel-state-synced');
  for (const peer of client.peers) watch(peer);
});

/**
 * For a 1280x720 camera this gives layers of 320x180, 640x360 and 1280x720.
 */
const encodings = [4, 2, 1].map((scaleResolutionDownBy) => ({ scaleResolutionDownBy, maxBitrate: 2_000_000 }));

const call = {
  events,
  captured,
  client,
  async join(token: string, appData: AppData = {}) {
    await client.join({ token, appData });
    await client.requestChannelStateSync();
  },
  async publish(label: 'camera' | 'microphone') {
    const track =
      label === 'camera'
        ? await client.createCameraVideoTrack({
            video: { width: 1280, height: 720 },
            encoderConfig: { encodings, preferredCodec: 'vp8' },
            stopTrackOnPause: true,
          })
        : await client.createMicrophoneAudioTrack({ audio: { channelCount: { ideal: 1 } } });
    // Stored before publishing, so the track can be looked up even when publishing fails.
    own.set(label, track);
    await track.publish();
  },
  own: (label: TrackLabel) => own.get(label)!,
  track: (key: string) => tracks.get(key)!,
  /** How many pictures of a track were drawn, and how wide the last one was. */
  picture(key: string) {
    const element = elements.get(key);
    // Both are 0 until the track has an element, so polling may begin early.
    return { frames: element?.getVideoPlaybackQuality().totalVideoFrames ?? 0, width: element?.videoWidth ?? 0 };
  },
};
export type Call = typeof call;

declare global {
  var call: Call;
}
globalThis.call = call;
