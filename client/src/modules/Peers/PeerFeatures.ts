import { RoomRole } from '#shared/roles.ts';
import { ClientPlatform } from '#shared/media.ts';

/** What a participant's client can do, as it announces it when joining. */
export const PeerFeature = {
  RemoteControlled: 'remoteControlled',
  RemoteController: 'remoteController',
  RegionRemoteController: 'regionRemoteController',
  /** Others can draw over the screen that it shares. */
  RemoteDrawed: 'remoteDrawed',
  RemoteDrawing: 'remoteDrawing',
  RegionRemoteDrawing: 'regionRemoteDrawing',
  RemotePdfAnnotated: 'remotePdfAnnotated',
  RemotePdfAnnotation: 'remotePdfAnnotation',
} as const;
export type PeerFeature = (typeof PeerFeature)[keyof typeof PeerFeature];

/** Answers for one peer what others may offer to do with it. */
export class PeerFeatures {
  constructor(readonly features: readonly PeerFeature[] = []) {}

  hasFeature(feature: PeerFeature): boolean {
    return this.features.includes(feature);
  }

  canBeRemoteControlled() {
    return this.hasFeature(PeerFeature.RemoteControlled);
  }
  canRemoteController() {
    return this.hasFeature(PeerFeature.RemoteController);
  }
  canRegionRemoteController() {
    return this.hasFeature(PeerFeature.RegionRemoteController);
  }
  canBeRemoteDrawed() {
    return this.hasFeature(PeerFeature.RemoteDrawed);
  }
  canRemoteDrawing() {
    return this.hasFeature(PeerFeature.RemoteDrawing);
  }
  canRegionRemoteDrawing() {
    return this.hasFeature(PeerFeature.RegionRemoteDrawing);
  }
  canBeRemotePdfAnnotated() {
    return this.hasFeature(PeerFeature.RemotePdfAnnotated);
  }
  canRemotePdfAnnotation() {
    return this.hasFeature(PeerFeature.RemotePdfAnnotation);
  }

  toJSON() {
    return this.features;
  }
}

/** What a client announces. Only the desktop application lets others act on its screen. */
export function getPeerFeatures(
  platform: ClientPlatform,
  roomRole: RoomRole | null | undefined,
  isWebinar = false,
): PeerFeature[] {
  const isWebinarGuest = isWebinar && roomRole === RoomRole.Guest;
  return [...(platform === ClientPlatform.Desktop ? ofDesktop : []), ...(isWebinarGuest ? [] : ofParticipants)];
}

const ofDesktop = [PeerFeature.RemoteControlled, PeerFeature.RemoteDrawed];
const ofParticipants = [
  PeerFeature.RemoteController,
  PeerFeature.RegionRemoteController,
  PeerFeature.RemoteDrawing,
  PeerFeature.RegionRemoteDrawing,
  PeerFeature.RemotePdfAnnotation,
  PeerFeature.RemotePdfAnnotated,
];
