/**
 * What the client knows of media: the whole interface of the media client, and nothing of how media travels.
 * `createMediaClient(options)` of createMediaClient.ts makes the one of the page.
 *
 * When another media client takes its place, three files stay: the client also asks devices.ts for the devices and
 * effectsKit.ts which effects are set, and its tests need Emitter.ts.
 */
export interface MediaClient {
  readonly observer: EventHub<MediaClientEvents>;

  /** The own participant id while joined, else an empty text. */
  readonly id: string;
  /** Everybody in the channel, the own peer included, in the order of joining. Empty while not joined. */
  readonly peers: readonly MediaPeer[];
  readonly meta: MediaServerMeta;
  readonly networkQuality: NetworkQualityReport;
  readonly scoresCalculator: ScoresCalculator;
  transportsStats(): Partial<Record<TransportDirection, TransportStats>>;

  /** Facts about this client that travel with the join, for whoever looks after the service. */
  setMeta(meta: Record<string, unknown>): void;
  setPreferRelay(isPreferred: boolean): void;
  getPreferRelay(): boolean;

  /** Rejects with a `MediaClientError`. */
  join(options: JoinOptions): Promise<void>;
  /**
   * Leaves the channel and stops every own capture except previews. Never rejects for a channel that is gone already.
   * When it is not final, custom video tracks live on, and can be published again after the next join.
   */
  leave(isFinal?: boolean): Promise<void>;
  /** Asks for the channel as it is now; "channel-state-synced" follows. */
  requestChannelStateSync(): Promise<void>;
  /** Answers "channel-activity-confirmation-required". */
  confirmActivity(): Promise<void>;
  restartIce(): Promise<void>;
  changeIceTransportPolicy(policy: RTCIceTransportPolicy): Promise<void>;
  /** Replaces the own application data; it comes back as "app-data-updated" of the own peer. */
  updateAppData(appData: AppData): Promise<void>;

  createCameraVideoTrack(options: CameraTrackOptions): Promise<LocalTrack>;
  createMicrophoneAudioTrack(options: MicrophoneTrackOptions): Promise<LocalTrack>;
  /** One video track, and one audio track when sound was asked for and delivered. */
  createScreenMediaTracks(options: ScreenTracksOptions): Promise<LocalTrack[]>;
  createCustomVideoTrack(options: CustomVideoTrackOptions): Promise<LocalTrack>;
  /** Unpublishes the track when needed and stops its capture. */
  deleteTrack(track: LocalTrack): Promise<void>;
  /** Cameras and microphones; asks for access first where names are hidden, or always when forced. */
  detectDevices(isForced?: boolean): Promise<DetectedDevices>;
  readonly canUseNoiseSuppression: boolean;
  /** Whether the effects kit of the page started. */
  initEffectsSDK(): Promise<boolean>;
}

export interface MediaClientOptions {
  /** Origin (http or https) of the signalling service. */
  signalingServerUrl: string;
  /** 0 is silent, 6 logs everything. */
  logLevel?: number;
  getStatsInterval?: number;
  sendAnalytics?: boolean;
  analyticsApiUrl?: string;
  staticFilesPath?: string | null;
  /** For media clients that load such kits. Here the page loads the one for effects, and noise suppression comes along. */
  denoiser?: string;
  asdk?: KitFiles;
  effectsSDKParams?: KitFiles;
}

/** Where the files of an effects or noise suppression kit lie. */
export interface KitFiles {
  version: string;
  localDir: string;
  sdk_url: string;
}

export interface JoinOptions {
  token: string;
  appData: AppData;
  preferredDC?: string | null;
}

/** What a participant tells every other one. The media client carries it and reads nothing in it. */
export type AppData = Record<string, unknown>;

export interface MediaServerMeta {
  datacenterName?: string;
  nodeId?: string;
}

export type MediaClientEvents = {
  'peer-joined': MediaPeer;
  'peer-left': string;
  'channel-state-synced': undefined;
  'channel-event': ChannelEvent;
  'channel-rejoin-required': undefined;
  'transport-connection-timeout': { reason: TransportTimeoutReason };
  'connection-lost': undefined;
  'connection-restored': undefined;
  'channel-state-inconsistent': { type: string } & Record<string, unknown>;
  'forced-disconnect': undefined;
  'devices-list-updated': DeviceLists;
  'network-quality-updated': NetworkQualityReport;
  'active-speaker-changed': { peer: MediaPeer };
  'track-force-closed': { label: TrackLabel };
  'track-failed': { label: TrackLabel };
  'reject-unauthorized': undefined;
  /** `time` is what is left to confirm, in milliseconds. */
  'channel-activity-confirmation-required': { time: number };
  'channel-activity-confirmation-acquired': undefined;
  'channel-activity-confirmation-expired': undefined;
  'denoiser-initializing': boolean;
  'denoiser-enabled': undefined;
  'denoiser-fallback': undefined;
  'denoiser-failed': { cause?: string; error?: unknown };
  'effects-enabled': undefined;
  'effects-disabled': undefined;
  'effects-failed': { cause?: string; operation?: string; error?: unknown };
};

/** Any message of the signalling channel: a sign of life. */
export interface ChannelEvent {
  type: string;
}

export type TransportTimeoutReason = 'ice' | 'dtls';

export interface MediaPeer {
  readonly observer: EventHub<MediaPeerEvents>;
  /** The participant id. */
  readonly id: string;
  readonly isMe: boolean;
  readonly role: PeerRole;
  readonly appData: AppData;
  /** The labels that the peer may publish. */
  readonly producePermissions: readonly TrackLabel[];
  readonly publishedMedia: readonly Publication[];
  readonly producers: readonly Producer[];
  /** Resolves once the track has arrived ("track-start"). A muted track delivers nothing until `unmute`. */
  subscribe(producerId: string, isMuted?: boolean): Promise<void>;
  unsubscribe(producerId: string): Promise<void>;
  addProducePermission(label: TrackLabel): Promise<void>;
  removeProducePermission(label: TrackLabel): Promise<void>;
}

export type PeerRole = 'host' | 'audience';

export type MediaPeerEvents = {
  'app-data-updated': AppData;
  'media-published': Publication;
  'media-unpublished': Publication;
  'publisher-paused': Publication;
  'publisher-resumed': Publication;
  'track-start': ReceivedTrack;
  'track-end': ReceivedTrack;
  'track-paused': { label: TrackLabel };
  'track-resumed': { label: TrackLabel };
  'track-failed': { label: TrackLabel };
  /** 1 bad, 2 medium, 3 good. */
  'connection-quality-changed': { connectionQuality: 1 | 2 | 3 };
  'produce-permissions-changed': { labels: TrackLabel[] };
};

export type MediaKind = 'audio' | 'video';

export type TrackLabel =
  | 'camera'
  | 'camera-preview'
  | 'microphone'
  | 'microphone-preview'
  | 'screen-video'
  | 'screen-audio'
  | 'custom-video'
  | 'custom-audio'
  | 'board'
  | 'broadcast'
  | 'unknown';

export interface Publication {
  producerId: string;
  /** The same for everybody, also for who comes late. */
  publishedAt: number;
  kind: MediaKind;
  label: TrackLabel;
  paused: boolean;
}

export interface Producer {
  id: string;
  kind: MediaKind;
  label: TrackLabel;
  paused: boolean;
}

/** A track that this client receives; the own published tracks come the same way, through the own peer. */
export interface ReceivedTrack {
  readonly observer: EventHub<ReceivedTrackEvents>;
  readonly label: TrackLabel;
  readonly kind: MediaKind;
  readonly mediaStreamTrack: MediaStreamTrack;
  /** False for an own track. */
  readonly isRemote: boolean;
  readonly isPaused: boolean;
  readonly isMuted: boolean;
  readonly consumer: Consumer;
  readonly connectionScores: ConnectionScores;
  readonly videoWebRTCStats?: InboundVideoStats;
  readonly audioWebRTCStats?: InboundAudioStats;

  /** Stops delivery until `unmute`; the peer's track-paused does not follow. */
  mute(): Promise<void>;
  unmute(): Promise<void>;
  /** Stops delivery; the peer reports "track-paused". */
  pause(): Promise<void>;
  resume(): Promise<void>;
  requestKeyFrame(): Promise<void>;
  /** The number of a layer is its place in `consumer.availableSpatialLayers`. */
  requestVideoPreferredLayers(layers: { spatialLayer: number }): Promise<void>;
}

export type ReceivedTrackEvents = {
  /** From 0, silence, to 1. */
  'volume-changed': { volume: number };
  'track-end': undefined;
};

export interface Consumer {
  id: string;
  producerId: string;
  /** Video: the publisher or this client paused it. Audio: this client paused it. */
  paused: boolean;
  spatialLayers?: number;
  temporalLayers?: number;
  currentSpatialLayer?: number;
  currentTemporalLayer?: number;
  requestedSpatialLayer?: number;
  currentMaxSpatialLayer?: number;
  currentSpatialLayerParams?: SpatialLayer;
  /** From the smallest picture to the largest; none for audio and for own tracks. */
  availableSpatialLayers: SpatialLayer[];
}

export interface SpatialLayer {
  width?: number;
  height?: number;
  maxBitrate?: number;
  maxFramerate?: number;
  scaleResolutionDownBy?: number;
}

export interface LocalTrack {
  readonly observer: EventHub<LocalTrackEvents>;
  readonly label: TrackLabel;
  readonly kind: MediaKind;
  /** A resumed track and a changed device bring a new one: see "track-changed". */
  readonly mediaStreamTrack: MediaStreamTrack;
  readonly isPublished: boolean;
  readonly isPaused: boolean;
  readonly isPreview: boolean;
  readonly producerId?: string;
  readonly connectionScores: ConnectionScores;
  readonly videoWebRTCStats?: OutboundVideoStats;
  readonly audioWebRTCStats?: OutboundAudioStats;
  /** Of a video track of constant quality, while it is sent. */
  readonly encodedVideoStats?: EncodedVideoStats;

  setLabel(label: TrackLabel): void;
  publish(options?: PublishOptions): Promise<void>;
  unpublish(): Promise<void>;
  pause(): Promise<void>;
  /** Rejects with "effects_failed" when a camera would come on without its effects. */
  resume(): Promise<void>;
  /**
   * Carries another platform track from now on. The one before goes on running, because the new one may be made from
   * it. Of a local track, which is used up by that, it takes over the capture and ends its own.
   */
  replaceTrack(track: MediaStreamTrack | LocalTrack): Promise<void>;
  /**
   * Goes on as it was when the device can't be had. With `mayInterrupt` a busy one is tried again while the one in use is
   * closed: most phones open one camera at a time.
   */
  changeDevice(deviceId: string, constraints?: MediaTrackConstraints, mayInterrupt?: boolean): Promise<void>;

  getInfo(): Promise<LocalTrackInfo>;
  getProducer(): Producer | undefined;
  getMaxSpatialLayer(): number | undefined;
  setMaxSpatialLayer(layer: number): Promise<void>;
  getPreferredCodec(): string | undefined;
  getCodecOptions(): Record<string, unknown> | undefined;
  getEncodings(): Encoding[];

  /**
   * The record describes every effect to show: an absent field is shown off. A paused camera takes the effects and comes
   * on with them, or refuses them. It never comes on without them: the others would see the room.
   */
  applyEffects(effects: object): Promise<void>;
  enableEffects(): Promise<void>;
  disableEffects(): Promise<void>;
  resetEffects(): Promise<void>;
  readonly isEffectsProcessing: boolean;
  /** From 0 to 1; absent where nothing tells it. */
  readonly modelsLoadProgress?: number;
  /** The events "denoiser-…" of the client tell what becomes of it. Nobody is ever silent for it. */
  enableNoiseSuppression(): Promise<void>;
  disableNoiseSuppression(): Promise<void>;
}

export type LocalTrackEvents = {
  'track-changed': { track: MediaStreamTrack };
};

export interface PublishOptions {
  keyFrameRequestDelay?: number;
}

export interface Encoding {
  scaleResolutionDownBy?: number;
  maxBitrate?: number;
  maxFramerate?: number;
  scalabilityMode?: string;
  dtx?: boolean;
}

export interface EncoderConfig {
  /** One per layer, from the smallest picture to the largest. */
  encodings: Encoding[];
  preferredCodec?: string;
  /**
   * These three, `dtx` of an encoding and `keyFrameRequestDelay` have no counterpart in browsers, which see to it by
   * themselves. They are for other media clients.
   */
  enableFec?: boolean;
  enableDtx?: boolean;
  videoGoogleStartBitrate?: number;
}

export interface CameraTrackOptions {
  video: MediaTrackConstraints;
  encoderConfig?: EncoderConfig;
  /** The camera's light goes off while the track is paused. */
  stopTrackOnPause?: boolean;
  effects?: boolean;
  isPreview?: boolean;
}

export interface MicrophoneTrackOptions {
  audio: MediaTrackConstraints;
  encoderConfig?: EncoderConfig;
  /** Beyond what the browser does by itself, which the constraints decide. */
  noiseSuppression?: boolean;
  isPreview?: boolean;
}

export interface ScreenTracksOptions {
  video: MediaTrackConstraints;
  audio: boolean;
  videoEncoderConfig?: EncoderConfig;
  audioEncoderConfig?: EncoderConfig;
  /** On a poor line the picture loses frames, not detail. */
  constantQuality?: boolean;
  noFocusOnStart?: boolean;
}

export interface CustomVideoTrackOptions {
  video?: MediaTrackConstraints;
  videoTrack: MediaStreamTrack;
  videoEncoderConfig?: EncoderConfig;
  constantQuality?: boolean;
}

export interface DeviceLists {
  audio: MediaDeviceInfo[];
  video: MediaDeviceInfo[];
}

export interface DetectedDevices extends DeviceLists {
  availability: Record<MediaKind, DeviceAvailability>;
}

export interface DeviceAvailability {
  available: boolean;
  reason?: 'not_allowed' | 'not_found' | 'busy';
  /** Where the browser was asked for access: the device that it opened. The person may have chosen it there. */
  openedId?: string;
}

export const NetworkQualityDirection = { Uplink: 'uplink', Downlink: 'downlink', Device: 'device' } as const;
export type NetworkQualityDirection = (typeof NetworkQualityDirection)[keyof typeof NetworkQualityDirection];

/** From the least known to the worst. "poor" and "bad" travel between clients as these texts. */
export const NetworkQualityGrade = {
  Unknown: 'unknown',
  Good: 'good',
  Fair: 'fair',
  Poor: 'poor',
  Bad: 'bad',
} as const;
export type NetworkQualityGrade = (typeof NetworkQualityGrade)[keyof typeof NetworkQualityGrade];

export const NetworkQualityReason = {
  PacketLoss: 'packet-loss',
  HighRoundTripTime: 'high-round-trip-time',
  Jitter: 'jitter',
  BandwidthLimited: 'bandwidth-limited',
  ProcessorLimited: 'processor-limited',
  RelayPath: 'relay-path',
} as const;
export type NetworkQualityReason = (typeof NetworkQualityReason)[keyof typeof NetworkQualityReason];

export interface NetworkQualityEntry {
  level: NetworkQualityGrade;
  reasons: NetworkQualityReason[];
  /** From 0, unusable, to 100. */
  score?: number;
}

export type NetworkQualityReport = Record<NetworkQualityDirection, NetworkQualityEntry>;

export type TransportDirection = 'inbound' | 'outbound';

export interface TransportStats extends ConnectionScores {
  local: { ip?: string; candidateType?: string };
  remote: { ip?: string };
  state: string;
  /** In seconds. */
  currentRoundTripTime?: number;
  /** In bits per second, as every bitrate here. */
  bitrate: number;
  Qav?: number;
}

/** Opinion scores from 1, unusable, to 5, perfect, for sound and picture. */
export interface ConnectionScores {
  Qa?: number;
  Qv?: number;
}

export interface ScoresCalculator {
  calculateAVCompositeMOS(audioScore: number, videoScore: number): number;
}

interface InboundStats {
  bitrate: number;
  /** In seconds. */
  jitter?: number;
  packetRate: number;
  packetsLost?: number;
  packetsReceived?: number;
}

export interface InboundAudioStats extends InboundStats {
  audioLevel?: number;
  totalAudioEnergy?: number;
}

export interface InboundVideoStats extends InboundStats {
  frameWidth?: number;
  frameHeight?: number;
  framesPerSecond?: number;
  freezeCount?: number;
  framesDropped?: number;
  nackCount?: number;
  pliCount?: number;
  firCount?: number;
}

interface OutboundStats {
  bitrate: number;
  packetRate: number;
  bytesSent?: number;
  packetsSent?: number;
  retransmittedPacketsSent?: number;
}

export interface OutboundAudioStats extends OutboundStats {
  targetBitrate?: number;
  audioLevel?: number;
  totalAudioEnergy?: number;
}

export interface OutboundVideoStats extends OutboundStats {
  frameWidth?: number;
  frameHeight?: number;
  framesPerSecond?: number;
  nackCount?: number;
  pliCount?: number;
  firCount?: number;
  qualityLimitationReason?: string;
  qualityLimitationDurations?: Record<string, number>;
  keyFramesEncoded?: number;
  /** The bitrate with the headers of the packets. */
  wireBitrate?: number;
  /** What there was to encode. */
  sourceFramesPerSecond?: number;
}

/** What became of a picture that keeps its quality and gives way by its frames. */
export interface EncodedVideoStats {
  fps?: number;
  kbps: number;
  wireKbps?: number;
  keyFrames?: number;
  /** Frames that were there and were not sent. */
  droppedFps?: number;
  /** These three are for other media clients: this one can't tell them. */
  sheddedFps?: number;
  gated?: boolean;
  bufferedAmount?: number;
}

export interface LocalTrackInfo {
  label: TrackLabel;
  isPublished: boolean;
  isPaused: boolean;
  settings: MediaTrackSettings;
  outboundStats: { producerId?: string } & Partial<OutboundAudioStats & OutboundVideoStats>;
}

/** Why the media client refused. `errorCode` is what callers decide on, the message is for the log. */
export class MediaClientError extends Error {
  override readonly name = 'MediaClientError';
  constructor(
    readonly errorCode: MediaErrorCode,
    message: string = errorCode,
  ) {
    super(message);
  }
}

export type MediaErrorCode =
  | 'unsupported_device_error'
  | 'unauthorized'
  | 'refused'
  | 'not_joined'
  | 'sent_out'
  | 'not_permitted'
  | 'not_found'
  | 'timeout'
  | 'connection_lost'
  | 'effects_failed';

type Handler<Payload> = (payload: Payload) => void;

/** Where the events of a client, a peer or a track are heard. */
export interface EventHub<Events> {
  on<Name extends keyof Events>(name: Name, handler: Handler<Events[Name]>): void;
  once<Name extends keyof Events>(name: Name, handler: Handler<Events[Name]>): void;
  off<Name extends keyof Events>(name: Name, handler: Handler<Events[Name]>): void;
  /** Ends every listener of the event, whoever added it. */
  removeAllListeners(name: keyof Events): void;
}
