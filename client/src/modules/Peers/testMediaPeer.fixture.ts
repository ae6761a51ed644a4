/*
 * Builds peers, publications, clients and tracks that tests can hand to code expecting the media
 * client's types. Peers note the requests they get and answer them at once; clients and tracks
 * hold just the members listed here. Defaults can be replaced through the `fields` arguments, and
 * events come only if a test emits them.
 */
import { Emitter } from '#media-client/Emitter.ts';
import { emptyNetworkQuality } from './peerNetworkQuality.ts';
import type {
  AppData,
  MediaClient,
  MediaPeer,
  MediaPeerEvents,
  Publication,
  ReceivedTrack,
  ReceivedTrackEvents,
  TrackLabel,
} from '#media-client/types.ts';

/** A participant as the media client would report it, without any media. */
export class TestMediaPeer implements MediaPeer {
  readonly observer = new Emitter<MediaPeerEvents>();
  readonly role: MediaPeer['role'] = 'host';
  readonly producers = [];
  producePermissions: TrackLabel[] = ['camera', 'microphone', 'screen-video'];
  publishedMedia: Publication[] = [];
  isMe = false;
  /** Requests for media, in the order in which they came. */
  readonly requests: string[] = [];

  constructor(
    readonly id: string,
    public appData: AppData = {},
    fields: Partial<Pick<TestMediaPeer, 'isMe' | 'publishedMedia' | 'role'>> = {},
  ) {
    // Runs after the field defaults, so the given values replace them, the read-only `role`
    // included.
    Object.assign(this, fields);
  }

  async subscribe(producerId: string, isMuted?: boolean) {
    // Gives entries such as "subscribe p1 muted", so a test can compare order and muting in one
    // list.
    this.requests.push(`subscribe ${producerId}${isMuted ? ' muted' : ''}`);
  }
  async unsubscribe(producerId: string) {
    this.requests.push(`unsubscribe ${producerId}`);
  }
  /**
   * Neither call changes `producePermissions` or leaves an entry in `requests`.
   */
  async addProducePermission() {}
  async removeProducePermission() {}
}

/**
 * Shared by all tests of a module and never reset: later publications are newer, but exact values
 * depend on the calls before.
 */
let publishedAt = 0;

export function publicationOf(label: TrackLabel, producerId: string, paused = false): Publication {
  publishedAt += 1;
  // The kind follows from the label: 'microphone' and labels containing 'audio' give audio, others
  // such as 'screen-video' give video.
  return { label, producerId, publishedAt, paused, kind: /microphone|audio/.test(label) ? 'audio' : 'video' };
}

export function createTestClient(
  peers: MediaPeer[] = [],
  updateAppData: MediaClient['updateAppData'] = async () => {},
): MediaClient {
  // The client takes the id of the first peer marked `isMe`, so mark one where own and other peers
  // must differ.
  const id = peers.find(({ isMe }) => isMe)?.id ?? '';
  // The double cast hides absent members from the type check; using any other member fails only
  // when the test runs.
  return { id, peers, updateAppData, networkQuality: emptyNetworkQuality() } as unknown as MediaClient;
}

/** A platform track that tells how often it was stopped and ended. */
export class TestStreamTrack extends EventTarget {
  readyState = 'live';

  constructor(
    readonly kind: 'audio' | 'video',
    readonly id = kind,
  ) {
    super();
  }

  /**
   * Dispatches no 'ended' event, as a platform track doesn't when it is stopped by a call.
   */
  stop() {
    this.readyState = 'ended';
  }
}

export function createTestTrack(label: TrackLabel, fields: object = {}) {
  // Borrowed for its kind; this also moves the `publishedAt` counter on.
  const { kind } = publicationOf(label, '');
  return {
    observer: new Emitter<ReceivedTrackEvents>(),
    label,
    kind,
    mediaStreamTrack: new TestStreamTrack(kind),
    isPaused: false,
    isMuted: false,
    consumer: { availableSpatialLayers: [] },
    ...fields,
  } as unknown as ReceivedTrack;
}
