import { isAxiosError } from 'axios';
import { observable } from 'mobx';
import { t } from '#locales/i18n.ts';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { ErrorCode } from '../Api/errorCodes.ts';
import { lock } from '../Api/lock.ts';
import { pelQuintApiClient } from '../Api/PelQuintApiClient.ts';
import type { Slot } from '../Grid/Slot.ts';
import type { Peer } from '../Peers/Peer.ts';
import type { PeerAppData } from '../Peers/peerAppData.ts';
import { isRoomModeratorRole, isRoomPresenterRole, type RoomRole } from '#shared/roles.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { TrackLabel } from '#shared/media.ts';
import { logger } from '../Telemetry/logger.ts';

/** What a moderator does with the other participants. What comes of it reaches everybody through the service. */
export class PeerModeration {
  /** A role is being given or taken. */
  @observable accessor isBusy = false;

  constructor(readonly room: RoomStore) {}

  /** Into another room of the space. `onError` hears of a failure and why it came. */
  async moveParticipant(move: ParticipantInRoom, onError?: (error: Error, reason: string) => void) {
    const { participantId, spaceId, roomId } = move;
    logger.info('moveParticipant', { participantId, spaceId, toRoomId: roomId });
    try {
      await pelQuintApiClient.participant.update({ participantId, spaceId, roomId });
    } catch (error) {
      logger.error('BreakoutRooms: move participant error', { case: 'moveParticipant', error, ...move });
      onError?.(toError(error), reasonOfFailedMove(error));
    }
  }

  async kickParticipant(participant: ParticipantInRoom, onError?: (error: Error) => void) {
    try {
      await pelQuintApiClient.participant.kick(participant);
    } catch (error) {
      onError?.(toError(error));
    }
  }

  /** For this call. The participant's own client takes the role up. */
  @lock()
  async grantTemporaryRole(peer: Peer, role: RoomRole) {
    const target = this.findTarget(peer, 'RoomCall: failed to grant temporary role, missing params');
    logger.info('Granting temporary role to participant', { ...target, role });
    await pelQuintApiClient.peerRoomRole.grantTemporaryRole({ ...target, role });
  }

  /** What the participant may show only with the role ends first. */
  @lock()
  async revokeTemporaryRole(peer: Peer) {
    const target = this.findTarget(peer, 'RoomCall: failed to revoke temporary role, missing params');
    logger.info('Revoking temporary role from participant if has any', { ...target });

    const { isWebinar, isScreenMediaPublishingAllowed } = this.room;
    const { roleInRoom } = peer.appData;
    const losesDemos = isWebinar
      ? isRoomPresenterRole(roleInRoom)
      : isRoomModeratorRole(roleInRoom) && !isScreenMediaPublishingAllowed;
    if (losesDemos) await this.stopPeerDemos(peer);
    if (isWebinar && peer.isHandRaised) await this.lowerHand(peer);

    await pelQuintApiClient.peerRoomRole.revokeTemporaryRole(target);
  }

  async revokeAllRoles() {
    const { error } = await pelQuintApiClient.room.revokeAllTemporaryRoles(this.findRoom());
    if (error) logger.error('RoomCall: failed to revoke all temporary roles', { case: 'revokeAllRoles', error });
  }

  /** From now on only those who lead the call demonstrate anything. */
  async revokeDemos() {
    const { spaceId, roomId } = this.findRoom();
    const notAllowed = { isScreenMediaPublishingAllowed: false, isCustomMediaPublishingAllowed: false };
    const update = await pelQuintApiClient.room.updateRoom({ spaceId, id: roomId, ...notAllowed });
    const labels = [...screenMediaTrackLabels];
    const restriction = await pelQuintApiClient.room.restrictDevicesAtRoom({ spaceId, roomId, labels });
    const error = update.error ?? restriction.error;
    if (error) logger.error('RoomCall: failed to revoke demonstrations', { case: 'revokeDemos', error });
    else await this.room.reloadRoomInfo();
  }

  /** Guests have no user id: theirs is what nobody else in the call is known to have started. */
  async stopPeerDemos(peer: Peer) {
    const { allPeers, broadcast, demoBoard, embeddedContent, devicesController, grid } = this.room;
    const isPeers = (slot: Slot) => {
      const starter = slot.slotData && 'startedUserId' in slot.slotData ? slot.slotData.startedUserId : undefined;
      if (!starter) return false;
      return peer.userId ? peer.userId === starter : allPeers.every(({ userId }) => userId !== starter);
    };
    const shows = (kind: 'isBroadcastSlot' | 'isDemoBoardSlot' | 'isEmbeddedContentSlot') =>
      grid.slots.demo.some((slot) => slot[kind] && isPeers(slot));

    const steps: [what: string, stop: () => unknown][] = [
      ['broadcast', () => shows('isBroadcastSlot') && broadcast.stopBroadcast()],
      ['board', () => shows('isDemoBoardSlot') && demoBoard.stopBoard()],
      ['embedded content', () => shows('isEmbeddedContentSlot') && embeddedContent.stopEmbeddedContent()],
      ['custom tracks', () => devicesController.turnOffPeersCustomTracksSharing([peer.peerId])],
    ];
    for (const [what, stop] of steps) {
      try {
        await stop();
      } catch (error) {
        logger.error(`RoomCall: failed to stop ${what} before role revoke`, { case: 'stopPeerDemos', error });
      }
    }
  }

  /** For this meeting. Everybody learns the name that the person came with, so that it can be given back. */
  async renamePeer(peer: Peer, name: string) {
    const { appData, peerId } = peer;
    const originalName = appData.originalName ?? peer.name;
    await this.updatePeerAppData(peer, { name, originalName, isChangeNameInCall: true });

    const { spaceId } = this.room;
    if (!spaceId || !peerId || !name) return;
    try {
      await pelQuintApiClient.participant.update({ spaceId, participantId: peerId, name });
    } catch (error) {
      logger.error('RoomCall: failed to persist renamed peer name', { case: 'renamePeer', error });
    }
  }

  /**
   * Shows a participant of a webinar to the viewers, as long as there is room on the screen, or no more. Answers whether
   * that was done; a failure is told.
   */
  async setIsPeerOutOfScreen(peer: Peer, isOutOfScreen: boolean): Promise<boolean> {
    const { isWebinar, usersPeerOnScreenInWebinarReachedLimit: isFull } = this.room;
    if (isWebinar && !isOutOfScreen && isFull) return false;
    const error = await this.updatePeerAppData(peer, { isOutOfScreen });
    if (error) showErrorToast(t('errors.somethingWentWrong'));
    return !error;
  }

  /** Lays the changes over what everybody knows of the peer. Answers why that failed, if it did. */
  async updatePeerAppData({ appData, peerId }: Peer, changes: PeerAppData): Promise<string | undefined> {
    const { spaceId } = this.room;
    if (!spaceId) return undefined;
    const { error } = await pelQuintApiClient.participant.updatePeerAppData(spaceId, peerId, {
      peerId,
      appData: { ...appData, ...changes },
    });
    return error;
  }

  private async lowerHand(peer: Peer) {
    const error = await this.updatePeerAppData(peer, { isHandRaised: false, handRaisedAt: null });
    if (!error) return;
    logger.error('RoomCall: failed to lower raised hand before role revoke', { case: 'revokeTemporaryRole', error });
  }

  private findRoom() {
    const { spaceId, id: roomId } = this.room;
    if (!spaceId || !roomId) throw new Error('Missing spaceId or roomId');
    return { spaceId, roomId };
  }

  private findTarget({ peerId: participantId }: Peer, complaint: string): ParticipantInRoom {
    const { spaceId, id: roomId } = this.room;
    if (spaceId && roomId && participantId) return { spaceId, roomId, participantId };
    logger.error(complaint, { spaceId, roomId, participantId });
    throw new Error('Missing spaceId or roomId or participantId');
  }
}

/** The tracks of a demonstration: whoever may publish them may demonstrate. */
export const screenMediaTrackLabels = [
  TrackLabel.ScreenVideo,
  TrackLabel.ScreenAudio,
  TrackLabel.CustomVideo,
  TrackLabel.CustomAudio,
] as const;

interface ParticipantInRoom {
  participantId: string;
  spaceId: string;
  roomId: string;
}

function reasonOfFailedMove(error: unknown): string {
  const answer = isAxiosError<{ message?: unknown; code?: unknown } | undefined>(error) && error.response?.data;
  if (!answer) return ErrorCode.SOMETHING_WENT_WRONG;
  if (String(answer.message).toLowerCase().includes('participant has no permissions')) {
    return ErrorCode.PARTICIPANT_PERMISSION_ERROR;
  }
  return String(answer.code || ErrorCode.SOMETHING_WENT_WRONG);
}

const toError = (error: unknown) => (error instanceof Error ? error : new Error(String(error)));
