/*
 * Lets people into calls: it checks access, role and waiting room approval, enters the
 * participant, and hands out one token for the media and one for realtime messages. The state of
 * the call then follows over the participant's own channel, either when they subscribe to it or,
 * if the call had not begun by then, when it begins. The remaining routes renew the realtime token
 * and show a call to those who may visit the room.
 */
import { isRoomPresenterRole, RoomRole } from '#shared/roles.ts';
import { WaitingRoomAudience } from '#shared/rooms.ts';
import { Access, personOf } from '../state/access.ts';
import { callState, type Participant } from '../state/calls.ts';
import { participantChannel, roomChannel, type Room } from '../state/hosted.ts';
import { readTicket } from '../state/tickets.ts';
import { Refusal, sessionOf, type CreateModule } from '../http/module.ts';
import { mediaRightsOf } from '../state/mediaRights.ts';
import { describeActiveRecord, recorderId } from '../state/recording.ts';
import { routeTable } from '../http/table.ts';

/** The way into a call: who may join, with which tokens, and what the newcomer finds there. */
export const joining: CreateModule = (hosted) => {
  const access = new Access(hosted);

  // The participant's id is the user of the token and also names the second channel; the
  // subscription listener below relies on that match.
  const realtimeToken = ({ id, roomId }: Participant) =>
    hosted.realtime.connectionToken({ user: id, channels: [roomChannel(roomId), participantChannel(id)] });

  /** The approval with which somebody comes through the waiting room; none for those who need none. */
  const approvalOf = (room: Room, role: RoomRole, ticket: unknown) => {
    // Read even for those who need no approval, so a valid ticket is still passed on. Only its
    // absence where waiting is required is refused.
    const ticketed = readTicket(hosted, room.id, ticket);
    const mustWait =
      room.waitingRoomAudience === WaitingRoomAudience.All && !room.parentRoomId && !isRoomPresenterRole(role);
    if (mustWait && !ticketed) throw new Refusal(403, { code: 'waitroom_invalid_ticket' });
    return ticketed;
  };

  // Throws when the room has no call, so the listeners below make sure of one before they ask.
  const stateOf = (roomId: string) => {
    const call = hosted.calls.of(roomId);
    if (!call) throw new Refusal(404, { code: 'not_found' });
    const activeRecord = describeActiveRecord(hosted, roomId);
    return { ...callState(call), activeRecord, activeStreaming: call.streaming };
  };

  hosted.realtime.onSubscribed((channel, user) => {
    // A newcomer subscribes to the room's channel too; reacting only to their own sends the state
    // once.
    if (channel !== participantChannel(user)) return;
    // A recorder is no participant, so its room is found through the record that it works for.
    const recorded = [...hosted.records.values()].find((record) => recorderId(record) === user);
    const { roomId } = hosted.calls.participants.get(user) ?? recorded ?? {};
    if (roomId && hosted.calls.of(roomId)) hosted.postToParticipant(user, 'currentStateSent', stateOf(roomId));
  });

  // Everybody learns the new count each time, but the full state goes out only when the call
  // begins.
  hosted.calls.onPeopleChanged((roomId, isBeginning) => {
    const participantsCountInRoom = hosted.calls.membersOf(roomId).length;
    hosted.postToRoom(roomId, 'updateRoomParticipantsCount', { participantsCountInRoom });
    if (!isBeginning) return;
    // There was nothing to tell when they came onto their channels.
    for (const participant of hosted.calls.participants.values()) {
      if (participant.roomId === roomId) hosted.postToParticipant(participant.id, 'currentStateSent', stateOf(roomId));
    }
  });

  return {
    routes: routeTable({
      'POST calls/join-credentials'(request) {
        const session = sessionOf(request);
        const { roomId, participantName, clientUniqueId, ticket } = request.body;
        const room = hosted.rooms.get(roomId);
        if (!room) throw new Refusal(404, { code: 'room_not_found' });
        access.visitor(room, request);
        const role = access.roomRole(room, request);
        // Comes before enter, so somebody without the needed ticket never becomes a participant.
        const waitId = approvalOf(room, role, ticket);

        const participant = hosted.calls.enter(room, {
          person: personOf(request),
          userId: session.audience === 'user' ? session.subject : null,
          name: String(participantName),
          clientUniqueId: String(clientUniqueId),
          origin: request.origin,
          waitId,
        });
        // Both tokens name the same participant, which ties the media connection to the realtime
        // channels.
        return {
          signalingToken: hosted.media.createJoinToken({
            participantId: participant.id,
            channelId: room.id,
            ...mediaRightsOf(room, role),
            marks: { userId: participant.userId ?? undefined, roleInRoom: role },
          }),
          centrifugeToken: realtimeToken(participant),
        };
      },
      'POST spaces/:spaceId/participants/:participantId/centrifuge-token'(request) {
        // Found by the person who asks, not by the path; the path must then name that same
        // participant. Having none fails the comparison too.
        const participant = hosted.calls.participantOf(personOf(request));
        if (participant?.id !== request.params.participantId) throw new Refusal(403, { code: 'forbidden' });
        const room = hosted.rooms.get(participant!.roomId);
        if (!room) throw new Refusal(404, { code: 'room_not_found' });
        // The approval is checked again at each renewal, though its result is not needed: it
        // matters only that it may throw.
        approvalOf(room, access.roomRole(room, request), request.body.ticket);
        return { token: realtimeToken(participant!) };
      },
      'GET spaces/:spaceId/rooms/:roomId/active-call-data'(request) {
        const room = access.room(request);
        access.visitor(room, request);
        return stateOf(room.id);
      },
      'GET spaces/:spaceId/rooms/:roomId/pre-join-participants'(request) {
        const room = access.room(request);
        access.visitor(room, request);
        const people = hosted.calls.membersOf(room.id).map((member) => {
          // Name and role come from what the member carries in the call; without a role they count
          // as a guest.
          const { name, image = null, roleInRoom = RoomRole.Guest } = member.state().appData as Record<string, unknown>;
          return { id: member.id, name, image, roomRole: roleInRoom as RoomRole };
        });
        const counters: Partial<Record<RoomRole, number>> = {};
        for (const { roomRole } of people) counters[roomRole] = (counters[roomRole] ?? 0) + 1;
        // The limit cuts only the list. With 30 people and no limit given, 20 are listed, while
        // the counters and the total still cover all 30.
        const limit = Number(request.query.get('limit')) || 20;
        return { items: people.slice(0, limit), counters, total: people.length };
      },
    }),
  };
};
