/*
 * Checks what a join needs, puts the participant's name in order, and logs and measures the
 * attempt. `validateJoinParams` must come before `checkParticipantName`, which reads
 * `participantInfo` without testing it. The log takes the name and `isDrone` as they are at that
 * moment, so it has the final values only after the name check.
 */
import type { ParticipantStore } from '../Participant/ParticipantStore.ts';
import type { RoomStore } from '../Room/RoomStore.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { logger } from '../Telemetry/logger.ts';
import { TelemetryCollector, type TelemetryEvent } from '../Telemetry/TelemetryCollector.ts';

// What is looked at before somebody joins a call, and what is reported of it.

interface Joining {
  readonly room: RoomStore;
  readonly participant: ParticipantStore;
}

export function validateJoinParams({ room, participant }: Joining) {
  if (!room.isRoomInfoLoaded) throw new Error('Room info is not loaded');
  if (!room.id) throw new Error('Room id is unknown');
  if (!room.spaceId) throw new Error('Room spaceId is unknown');
  if (!participant.participantInfo) throw new Error('ParticipantInfo is unknown');
}

export function checkParticipantName(participant: ParticipantStore) {
  const { participantInfo } = participant;
  // Matches `D-` and exactly four characters of any kind: `D-12ab` does, `D-12345` does not.
  if (/^D-.{4}$/s.test(participantInfo.username)) {
    participant.setIsDrone(true);
    participant.setIsNoChat(true);
  }
  if (participantInfo.username) return;
  logger.warn('JoinRoomFlow: No participant name found. Using fallback one "Participant"');
  participantInfo.setUsername('Participant');
}

export function logJoinAttempt(subject: 'participant' | 'recorder', { room, participant }: Joining) {
  const { spaceId, id: roomId, type: roomType, isPublic: publicRoom, waitingRoomAudience } = room;
  const { participantInfo, isDrone } = participant;
  logger.info(`RoomCall: join attempt for ${subject}`, {
    username: participantInfo?.username,
    isDrone,
    spaceId,
    roomId,
    roomType,
    publicRoom,
    waitingRoomAudience,
    isIframe: isIframe(),
    isMobile: isMobileDevice,
  });
}

/**
 * `startedAt` must come from `Date.now()`. Both values are sent as text: a start at 1000 and an
 * end at 3500 give `2500`.
 */
export function reportJoin(event: TelemetryEvent, startedAt: number, isJoined: boolean) {
  TelemetryCollector.pushEvent(event, { duration: String(Date.now() - startedAt), success: String(isJoined) });
}
