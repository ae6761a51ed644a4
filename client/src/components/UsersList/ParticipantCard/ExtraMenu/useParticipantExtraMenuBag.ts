/*
 * Gathers what the extra menu needs for one participant: current role flags, which items to show,
 * and the handlers. Rights come from the viewer's room permissions and role, and the handlers pass
 * the work on to the peer, moderation, drawing and participant stores.
 */
import type { Peer } from '#modules/Peers/Peer.ts';
import { isRegularRoomRole, isRoomPresenterRole, RoomRole } from '#shared/roles.ts';
import { screenMediaTrackLabels } from '#modules/RoomCall/PeerModeration.ts';
import { useStores } from '#modules/Root/StoresContext.ts';

/** What the viewer may do to a participant beyond their devices. For components that observe. */
export function useParticipantExtraMenuBag(peer: Peer) {
  const { participantStore, paymentStore, roomStore } = useStores();
  const { isWebinar, myPeer, remoteDrawing } = roomStore;
  const moderation = roomStore.roomCall?.moderation;
  const { roomPermissions } = participantStore;
  const { appData, isCoModerator, isModerator, isSpeaker, peerId } = peer;
  const role = appData.roleInRoom ?? RoomRole.Guest;
  // While `myPeer` is not there yet, a participant counts as somebody else.
  const isOther = peerId !== myPeer?.peerId;
  const drawer = { drawerId: peerId };

  // A role that cannot be toggled here. A co-moderator with `isTemporaryRole` true gives false and
  // stays changeable; without that flag the role counts as lasting, as does that of any other
  // moderator.
  const hasLastingRole = isCoModerator ? !appData.isTemporaryRole : isModerator;
  // Revoking names no role, so both role toggles end the temporary role in the same way.
  const changeRole = (roleToGive: RoomRole) => (isGiven: boolean) =>
    isGiven ? moderation?.grantTemporaryRole(peer, roleToGive) : moderation?.revokeTemporaryRole(peer);

  return {
    isSessionDemoAllowed: peer.hasScreenSharingPermission,
    isSessionCoModerator: isCoModerator,
    isSessionSpeaker: isSpeaker,
    isChangeSessionRoleDisabled: !isOther || hasLastingRole || !moderation || !paymentStore.isAccessLinksAvailable,
    isRoleChanging: moderation?.isBusy,
    extraMenuItems: {
      sessionCoModer: isOther && Boolean(roomPermissions?.canChangeSessionRole()),
      sessionSpeaker: isOther && isWebinar && Boolean(roomPermissions?.canChangeSessionRole(isSpeaker)),
      renameUser: isOther && Boolean(roomPermissions?.canRenamePeerWithRole(role)),
      sessionDemo: isOther && isRegularRoomRole(role) && isRoomPresenterRole(myPeer?.appData.roleInRoom),
      directChat: isOther,
      drawingFinish: isOther && remoteDrawing.isDrawingActive(drawer),
      drawingErase: isOther && remoteDrawing.isDrawingErasable(drawer),
    },
    // Changes the permission for all screen labels at once. If one call fails the promise rejects,
    // but the others are not undone.
    onSessionDemoAllowedChange: (isAllowed: boolean) =>
      Promise.all(
        screenMediaTrackLabels.map((label) => (isAllowed ? peer.addPermission(label) : peer.removePermission(label))),
      ),
    onSessionCoModeratorChange: changeRole(RoomRole.CoModerator),
    onSessionSpeakerChange: changeRole(RoomRole.Speaker),
    onStartDirectChat: () => participantStore.startDirectChat(peerId),
    onDrawingStop: () => remoteDrawing.finishDrawing(peerId),
    onDeleteDrawing: () => remoteDrawing.deleteDrawerPaths({ drawerId: peerId, notThis: false }),
  };
}

export type ParticipantExtraMenuBag = ReturnType<typeof useParticipantExtraMenuBag>;
