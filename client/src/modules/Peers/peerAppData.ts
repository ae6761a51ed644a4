import type { RoomRole } from '#shared/roles.ts';
import { getClientInfo } from '#shared/clientInfo.ts';
import { getClientBrand } from '#shared/deployment.ts';
import type { VideoTransform } from '#shared/page.ts';
import type { PeerFeature } from './PeerFeatures.ts';

/**
 * What a participant tells every other one. It is sent and received whole, and comes from other clients: any field may
 * be absent.
 */
export type PeerAppData = {
  name?: string;
  /** Before a moderator renamed the participant. */
  originalName?: string;
  /** The present name was given by a moderator. */
  isChangeNameInCall?: boolean;
  image?: string | null;
  userId?: string;
  roomId?: string;
  spaceId?: string;
  clientUniqueId?: string;
  transformParams?: VideoTransform;
  /** Not shown to the viewers of a webinar. */
  isOutOfScreen?: boolean;
  isNoMic?: boolean;
  isNoCam?: boolean;
  roleInRoom?: RoomRole;
  isTemporaryRole?: boolean;
  features?: PeerFeature[];
  remoteControlRole?: RemoteControlRole;
  remoteDrawingRole?: RemoteDrawingRole;
  /** See `describeClient`. */
  host?: string;
  isHandRaised?: boolean;
  /** In milliseconds since the epoch. */
  handRaisedAt?: number | null;
  /** Somebody's second connection that only shares a screen: no participant of its own. */
  isScreensharingPeer?: boolean;
  /** The recorder in the cloud. */
  isBroadcaster?: boolean;
  nq?: CompactNetworkQuality;
  outboundConnectionQuality?: OutboundConnectionQuality;
};

export const RemoteControlRole = {
  Controller: 'controller',
  Controlled: 'controlled',
  None: 'none',
} as const;
export type RemoteControlRole = (typeof RemoteControlRole)[keyof typeof RemoteControlRole];

export const RemoteDrawingRole = {
  Drawer: 'drawer',
  Host: 'host',
  None: 'none',
} as const;
export type RemoteDrawingRole = (typeof RemoteDrawingRole)[keyof typeof RemoteDrawingRole];

export const OutboundConnectionQuality = {
  Good: 'good',
  Poor: 'poor',
  Bad: 'bad',
} as const;
export type OutboundConnectionQuality = (typeof OutboundConnectionQuality)[keyof typeof OutboundConnectionQuality];

/** By direction: uplink, downlink and device; `l` is the grade, `r` the codes of its reasons. */
export type CompactNetworkQuality = Partial<Record<'u' | 'd' | 'v', { l: 'poor' | 'bad'; r: string[] }>>;

/** This client in the form in which others read it: "desktop-app/Windows|10/vortaxel|2.1.0/vortaxel|6.301.9". */
export function describeClient(webClientVersion: string): string {
  const { deviceType, platform, platformVersion, browser, browserVersion } = getClientInfo();
  return [
    deviceType,
    `${platform}|${platformVersion}`,
    `${browser}|${browserVersion}`,
    `${getClientBrand()}|${webClientVersion}`,
  ].join('/');
}
