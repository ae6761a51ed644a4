import type {
  AppData,
  MediaErrorCode,
  MediaKind,
  MediaServerMeta,
  NetworkQualityReport,
  PeerRole,
  SpatialLayer,
  TrackLabel,
  TransportTimeoutReason,
} from './types.ts';

/**
 * What travels over the signalling socket, as JSON texts: requests with an answer each, and notices of the service.
 * Sound and pictures go straight from browser to browser; the service only says who is there and who wants what.
 */
export const signalingPath = '/v1/channel';

/** By name: what is asked, and what is answered. */
export interface Requests {
  join: [{ token: string; appData: AppData; meta?: Record<string, unknown>; preferredDC?: string | null }, Welcome];
  /** Takes the place in the channel again after the socket was lost. The notices after the `heard` ones come again. */
  resume: [{ session: string; heard: number }, ChannelState];
  leave: [object, void];
  /** Asks only for the answer: a page does not learn of the pings that its browser answers. */
  alive: [object, void];
  sync: [object, ChannelState];
  updateAppData: [{ appData: AppData }, void];
  publish: [Omit<ProducerState, 'id' | 'publishedAt'>, { producerId: string }];
  unpublish: [{ producerId: string }, void];
  changeProducer: [{ producerId: string; paused?: boolean; layers?: SpatialLayer[] }, void];
  subscribe: [Subscription, void];
  unsubscribe: [{ consumerId: string }, void];
  changeConsumer: [{ consumerId: string } & Partial<Delivery>, void];
  setPermission: [{ peerId: string; label: TrackLabel; isAllowed: boolean }, void];
  confirmActivity: [object, void];
  /** Reaches only the visit that it was meant for, and only once: its `number` grows with every signal of a client. */
  signal: [{ to: string; visit: string; signal: Signal; number: number }, void];
}
export type RequestName = keyof Requests;

export type Request = { [Name in RequestName]: { id: number; name: Name; body: Requests[Name][0] } }[RequestName];

export type ServerMessage =
  | { answerTo: number; result?: unknown; error?: { code: MediaErrorCode; message?: string } }
  | Notice;

export type Notice =
  | { type: 'peer-joined'; peer: PeerState }
  | { type: 'peer-left'; peerId: string }
  | { type: 'app-data'; peerId: string; appData: AppData }
  | { type: 'permissions'; peerId: string; labels: TrackLabel[] }
  | { type: 'published'; peerId: string; producer: ProducerState }
  | { type: 'unpublished'; peerId: string; producerId: string }
  | { type: 'producer-changed'; peerId: string; producer: ProducerState }
  | { type: 'signal'; from: string; signal: Signal }
  /** To the publisher: somebody wants, wants otherwise, or no longer wants one of its tracks. */
  | { type: 'consumer-added'; peerId: string; consumer: Subscription & Delivery }
  | { type: 'consumer-changed'; peerId: string; consumerId: string; delivery: Delivery }
  | { type: 'consumer-removed'; peerId: string; consumerId: string }
  | { type: 'track-closed'; label: TrackLabel }
  | { type: 'disconnected' }
  | { type: 'rejoin-required' }
  | { type: 'transport-timeout'; reason: TransportTimeoutReason }
  | { type: 'activity-required'; time: number }
  | { type: 'activity-acquired' }
  | { type: 'activity-expired' }
  | { type: 'quality'; report: NetworkQualityReport | null };

export interface Welcome {
  peerId: string;
  session: string;
  iceServers: RTCIceServer[];
  server: MediaServerMeta;
  state: ChannelState;
}

export interface ChannelState {
  /** In the order of joining. */
  peers: PeerState[];
}

export interface PeerState {
  id: string;
  /** Another one each time the participant joins, while the id stays. */
  visit: string;
  role: PeerRole;
  appData: AppData;
  permissions: TrackLabel[];
  producers: ProducerState[];
}

export interface ProducerState {
  id: string;
  /** In milliseconds since the epoch, by the service's clock. */
  publishedAt: number;
  kind: MediaKind;
  label: TrackLabel;
  paused: boolean;
  /** From the smallest picture to the largest. */
  layers: SpatialLayer[];
  /** Known to exist, but not offered: what a client sees when it missed a publication. */
  isHidden?: boolean;
}

export interface Subscription {
  /** Chosen by the receiver, anew for every subscription. */
  consumerId: string;
  producerId: string;
  isMuted: boolean;
}

/** How a receiver wants a track. */
export interface Delivery {
  isMuted: boolean;
  layer: number;
}

/** What two browsers tell each other. */
export type Signal =
  /** Names the consumer of each media section, by what the offering side sends and what it receives. */
  | {
      type: 'offer';
      description: RTCSessionDescriptionInit;
      sent: Record<string, string>;
      received: Record<string, string>;
    }
  | { type: 'answer'; description: RTCSessionDescriptionInit }
  /** To the side that makes the offers: there is a track to send, or no longer. */
  | { type: 'room-wanted'; consumerId: string; kind: MediaKind; codec?: string }
  | { type: 'room-left'; consumerId: string }
  | { type: 'restart-wanted' }
  | { type: 'candidate'; candidate: RTCIceCandidateInit }
  | { type: 'layer'; consumerId: string; layer: number }
  | { type: 'key-frame'; consumerId: string };
