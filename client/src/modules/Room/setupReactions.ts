/*
 * Registers MobX reactions that carry changes of the room over to stores and controllers: delayed
 * copies of peer lists, devices turned off when the stage or a right is lost, the role, and
 * loading after a join. They read the current values through the room, so they need not be
 * registered again for another call. Losing the right to share a screen has a second stage,
 * endForbiddenScreen, which may have to wait. The caller gets the disposers and has to call them
 * to end the reactions.
 */
import { compareShallow, reaction, runInAction, when } from 'mobx';
import { TrackStopReason } from '#shared/media.ts';
import { NoticeLevel } from '#shared/ui.ts';
import type { RoomStore } from './RoomStore.ts';

/** Keeps side effects in step with the current call. They run as long as the store, and follow a move. */
export function setupReactions(room: RoomStore) {
  const { authStore, participantStore, spaceStore } = room.rootStore;
  // MobX holds such a reaction back for this many milliseconds after a change, so a burst of joins
  // gives one new list.
  const calmly = { delay: 300 };

  return [
    reaction(
      () => authStore.accessTokenDecoded.ownerId,
      (_ownerId, previous) => previous && room.accessLinks.reset(),
      { name: 'Access links reset' },
    ),
    reaction(
      () => room.allPeers,
      (peers) =>
        runInAction(() => {
          room.debouncedParticipantPeers = peers;
          // Raised from the delayed list too, so a number of people that lasts for less than the
          // delay may not count.
          room.raisePeak(peers.length);
        }),
      { ...calmly, name: 'debouncedParticipantPeers' },
    ),
    reaction(
      () => room.moderatorsPeers,
      (moderators) => runInAction(() => (room.debouncedModeratorsPeers = moderators)),
      { ...calmly, name: 'debouncedModeratorsPeers' },
    ),
    reaction(
      () => room.roomScreenVideoTracks.length > 0,
      () => room.grid.slots.pagination.gotoFirstPage(),
      { name: 'Room first page navigation' },
    ),
    reaction(
      () => room.myPeer?.appData.isOutOfScreen,
      (isOutOfScreen, wasOutOfScreen) => {
        // Coming back onto the stage turns nothing on or off here.
        if (!isOutOfScreen || !room.isWebinar) return;
        if (room.myPeer?.isVideoEnabled) void participantStore.disableVideo();
        // Whoever leads a webinar from off the stage does it by voice.
        if (wasOutOfScreen !== false || participantStore.isAudioDisabled) return;
        // Reached on a step from false to true with the microphone on. Entering the call off the
        // stage goes from undefined to true and gives no warning.
        room.rootStore.uiStore.setCommonToast({ message: 'warnings.stillHeard', type: NoticeLevel.Warn });
      },
      { name: 'Out of screen disable video' },
    ),
    reaction(
      () => room.myPeer?.hasCameraPermission,
      (isAllowed) => {
        // Allowed again, it would be seen at once although the person has not turned it on.
        if (isAllowed === false && !participantStore.isVideoDisabled) void participantStore.disableVideo();
      },
      { name: 'Camera permission change' },
    ),
    reaction(
      () => room.roomAudioTracksWithMe,
      (tracks) => room.activeSpeakers.setAudioTracks(tracks),
      { equals: compareShallow, fireImmediately: true },
    ),
    reaction(
      () => room.isRoomJoined,
      (isJoined) => isJoined && void room.roomCall?.startPeersLoading(),
      { name: 'Peers loading' },
    ),
    reaction(
      () => room.isRoomJoined,
      (isJoined) => {
        if (isJoined && room.room && !spaceStore.space) void spaceStore.loadSpaceInfo(room.room.spaceId);
      },
      { name: 'Load space info' },
    ),
    reaction(
      () => room.myPeer?.appData.roleInRoom,
      (role) => {
        if (!role || !room.type) return;
        participantStore.setRoleInRoom(role, room.type);
        room.setRoleInRoom(role);
      },
      { name: 'Set role in room' },
    ),
    reaction(
      () => room.myPeer?.hasScreenSharingPermission,
      (isAllowed, wasAllowed) => {
        // Needs a step from allowed to not allowed. Without a peer, as in a lost call, the
        // permission is undefined as well, and what is shared must stay.
        if (!room.myPeer || isAllowed || !wasAllowed) return;
        if (participantStore.pdfTrackSharing.pdfFile) void participantStore.pdfTrackSharing.disable();
        if (room.broadcast.isStartedByMe) void room.broadcast.stopBroadcast();
        void endForbiddenScreen(room);
      },
      { name: 'Screen sharing permission change' },
    ),
  ];
}

/** Waits for a source that is being chosen: nothing else would end its capture. */
async function endForbiddenScreen(room: RoomStore) {
  const { screenTrackSharing } = room.rootStore.participantStore;
  await when(() => !screenTrackSharing.isBusy);
  // Things may have changed during the wait, so they are read again: the screen may be off, the
  // right may be back, or the peer may be gone, which gives undefined and not false.
  if (screenTrackSharing.isDisabled || room.myPeer?.hasScreenSharingPermission !== false) return;
  await screenTrackSharing.disable(TrackStopReason.SwitchOffDevices);
}
