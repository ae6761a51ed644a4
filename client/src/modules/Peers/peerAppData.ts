import type { InferOutput } from 'valibot';
import { getClientInfo } from '#shared/clientInfo.ts';
import { getClientBrand } from '#shared/deployment.ts';
import type { peerAppDataSchema } from '../OutsideData/peerAppData.ts';

/** What a participant tells every other one. */
export type PeerAppData = InferOutput<typeof peerAppDataSchema>;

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
