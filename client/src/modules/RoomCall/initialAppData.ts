/*
 * Gathers data from the room, the participant and the user into one plain record. The role and the
 * platform are worked out first, because the feature list depends on both.
 */
import { getPeerFeatures } from '../Peers/PeerFeatures.ts';
import { describeClient, RemoteControlRole, RemoteDrawingRole, type PeerAppData } from '../Peers/peerAppData.ts';
import { RoomRole } from '#shared/roles.ts';
import { isDesktopApp } from '#shared/clientInfo.ts';
import { DEFAULT_AVATAR_PATH } from '#shared/constants.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { ClientPlatform } from '#shared/media.ts';
import type { RoomCall } from './RoomCall.ts';

/** What the others learn of this participant at the moment of joining. */
export function getInitialAppData(
  { room, participant, user }: RoomCall,
  { spaceId, roomId }: { spaceId: string; roomId: string },
): PeerAppData {
  const { participantInfo, deviceStore } = participant;
  // Stays undefined when there are no permissions. The record then says Guest, while
  // `getPeerFeatures` gets the undefined role itself.
  const roleInRoom = participant.roomPermissions?.role;
  const platform = getAppPlatform();

  // An empty image or `clientUniqueId` counts as absent because of `||`. Without an image, the
  // default avatar is given just to those who have the default name.
  return {
    image: user.image || (participantInfo.isDefaultName ? DEFAULT_AVATAR_PATH : undefined),
    name: participantInfo.username,
    userId: user.id,
    roomId,
    spaceId,
    clientUniqueId: participant.clientUniqueId || undefined,
    transformParams: participant.transformParams,
    isOutOfScreen: room.isWebinar,
    isNoMic: !deviceStore.canAccessAudioDevice,
    isNoCam: !deviceStore.canAccessVideoDevice,
    roleInRoom: roleInRoom ?? RoomRole.Guest,
    features: getPeerFeatures(platform, roleInRoom, room.isWebinar),
    remoteControlRole: RemoteControlRole.None,
    remoteDrawingRole: RemoteDrawingRole.None,
    isTemporaryRole: Boolean(room.accessLinks.tempRole),
    host: describeClient(globalThis.qmr?.version ?? ''),
  };
}

function getAppPlatform(): ClientPlatform {
  // The desktop test comes first, so the desktop app counts as Desktop even where `isMobileDevice`
  // is true.
  if (isDesktopApp()) return ClientPlatform.Desktop;
  return isMobileDevice ? ClientPlatform.Mobile : ClientPlatform.Web;
}
