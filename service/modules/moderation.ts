/*
 * Lets those who lead a room act on the people in its call, and lets participants act on
 * themselves. Handlers first settle the room and the rank through Access, then change the shared
 * call state, and then tell the media members, the chat and the room's channel. Temporary roles
 * come from access links: a link is created, a person activates it, and announceRole spreads the
 * result; taking the role back runs through the same announcement. Which person holds a role from
 * which link is remembered here, so that deleting the link can undo it.
 */
import { randomUUID } from 'node:crypto';
import { isRoomModeratorRole, isRoomPresenterRole, RoomRole } from '#shared/roles.ts';
import { MediaKind, TrackLabel } from '#shared/media.ts';
import { isAppData } from '../media/signaling.ts';
import { Access, personOf, subjectOf, userIdOf } from '../state/access.ts';
import type { AccessLink, Participant } from '../state/calls.ts';
import type { Room } from '../state/hosted.ts';
import { mediaRightsOf } from '../state/mediaRights.ts';
import { Refusal, sessionOf, type CreateModule, type ServiceRequest } from '../http/module.ts';
import { hasName, pick, routeTable } from '../http/table.ts';

/** What those who lead a call do with others in it: roles, links, devices, moving, renaming and sending out. */
export const moderation: CreateModule = (hosted) => {
  const { calls } = hosted;
  const access = new Access(hosted);

  // Somebody in another room gets the same 404 as an unknown id, so a leader reaches only the
  // people of their own room.
  const participantIn = (room: Room, id: unknown): Participant => {
    const participant = calls.participants.get(String(id));
    if (participant?.roomId !== room.id) throw new Refusal(404, { code: 'participant_not_found' });
    return participant;
  };

  /** Somebody of the space, for those who lead their room and for themselves. */
  const ownOrModerated = (request: ServiceRequest) => {
    const participant = calls.participants.get(request.params.participantId!);
    const room = participant && hosted.rooms.get(participant.roomId);
    // An unknown participant or room leaves undefined here and fails as well; the assertions
    // further down rest on this line.
    if (room?.spaceId !== request.params.spaceId) throw new Refusal(404, { code: 'participant_not_found' });
    const isOwn = participant!.person === personOf(request);
    // The path names no room, so rank is judged in the room where the participant is now.
    if (!isOwn && !isRoomModeratorRole(access.roomRole(room!, request))) {
      throw new Refusal(403, { code: 'forbidden', message: 'participant has no permissions' });
    }
    return { participant: participant!, room: room! };
  };

  /** Tells everybody of a role that was given or taken, and lets the media service act on it. */
  const announceRole = (room: Room, participant: Participant, role: RoomRole | undefined) => {
    const { id: participantId } = participant;
    const originalRoomRole = access.ownRoomRole(participant, participant.userId);
    // No role means that the temporary one was taken, and the person falls back to their own. A
    // guest who is made speaker is announced as speaker, and as guest again afterwards.
    const current = role ?? originalRoomRole;
    // A participant may have no media connection at the moment. The chat and the room are told all
    // the same.
    const member = calls.membersOf(room.id).find(({ id }) => id === participantId);
    if (member) {
      const rights = mediaRightsOf(room, current);
      member.isModerator = rights.isModerator;
      member.updateAppData({ roleInRoom: current, isTemporaryRole: role !== undefined });
      member.setPermissions(rights.producePermissions);
      // A viewer comes onto the stage, or leaves it, by joining again.
      if (member.state().role !== rights.role) member.tell({ type: 'rejoin-required' });
    }
    hosted.chats.changeRole(subjectOf(participant.person), room.id, current);
    hosted.postToRoom(room.id, 'updateTemporaryRoleForParticipant', { participantId, role, originalRoomRole });
  };

  // Announces only when there was a role to take, so asking twice causes no second message.
  const takeRole = (room: Room, participant: Participant) => {
    if (calls.takeRole(room, participant.person)) announceRole(room, participant, undefined);
  };

  /** Whose role came from a link, and from which one. */
  const linkedRoles = new Map<string, string>();

  // A link of another room is answered as if it did not exist.
  const linkOf = (request: ServiceRequest): { room: Room; link: AccessLink } => {
    sessionOf(request);
    const room = access.room(request);
    const link = calls.links.get(request.params.linkId!);
    if (link?.roomId !== room.id) throw new Refusal(404, { code: 'not_found' });
    return { room, link };
  };

  // The role is checked while the link is being built, so a refused one throws before anything is
  // stored. A link without a type is permanent.
  const createLink = (room: Room, { name = '', role, type }: Partial<AccessLink>) => {
    const link: AccessLink = {
      id: randomUUID(),
      roomId: room.id,
      name,
      role: roleOfLink(role),
      type: type ?? 'permanent',
    };
    calls.links.set(link.id, link);
    return link;
  };

  // Tests the ids of media members, which are the same as those of participants.
  const closeTracks = (room: Room, labels: TrackLabel[], isConcerned: (peerId: string) => boolean) => {
    for (const member of calls.membersOf(room.id)) if (isConcerned(member.id)) member.closeTracks(labels);
  };

  /** Whoever neither leads the call nor speaks in it. */
  const isOrdinary = (room: Room) => {
    const ordinary = calls
      .participantsIn(room.id)
      .filter((one) => !isRoomPresenterRole(access.participantRole(room, one)));
    // The ids are gathered once, so the returned test describes the moment of the call and does
    // not follow later changes of role.
    const ids = new Set(ordinary.map(({ id }) => id));
    return (peerId: string) => ids.has(peerId);
  };

  return {
    routes: routeTable({
      'PUT spaces/:spaceId/participants/:participantId'(request) {
        const { participant, room } = ownOrModerated(request);
        const { name, roomId } = request.body;
        // An empty name changes nothing.
        if (name) participant.name = String(name);
        if (roomId) {
          if (hosted.rooms.get(roomId)?.spaceId !== room.spaceId) throw new Refusal(404, { code: 'room_not_found' });
          // The move itself is not made here: the participant is told where to go, and their entry
          // keeps the old room. The target must lie in the same space.
          hosted.postReliablyToRoom(room.id, 'updateParticipant', { participantId: participant.id, roomId });
        }
        return { id: participant.id, name: participant.name, roomId: roomId ?? room.id };
      },
      'PUT spaces/:spaceId/participants/:participantId/app-data'(request) {
        const { participant, room } = ownOrModerated(request);
        // This data belongs to the media member, so a participant without a connection gets a 404
        // although they are known.
        const member = calls.membersOf(room.id).find(({ id }) => id === participant.id);
        if (!member) throw new Refusal(404, { code: 'participant_not_found' });
        const { appData } = request.body;
        if (!isAppData(appData)) throw new Refusal(400, { code: 'bad_request' });
        member.takeAppData(appData);
        return {};
      },
      'POST spaces/:spaceId/rooms/:roomId/participants/kick'(request) {
        const room = access.roomModerator(request);
        const participant = participantIn(room, request.body.participantId);
        // Sent before they are put out, while they can still receive it. It is the message used
        // for moving, with null in place of a new room.
        hosted.postToRoom(room.id, 'updateParticipant', { participantId: participant.id, roomId: null });
        calls.sendOut(room.id, (participantId) => participantId === participant.id);
      },
      'POST spaces/:spaceId/rooms/:roomId/finish-call'(request) {
        const room = access.roomModerator(request);
        hosted.finishCall(room.id, 'finishCallForEveryone');
        return {};
      },
      'POST spaces/:spaceId/rooms/:roomId/reactions'(request) {
        const room = access.room(request);
        const participant = calls.participantOf(personOf(request));
        const { type, peerId } = request.body;
        // People react only in their own name, and only in the room whose call they are in.
        if (participant?.roomId !== room.id || participant.id !== peerId) throw new Refusal(403, { code: 'forbidden' });
        // The cast only satisfies the compiler. A reaction that is switched off and a type that
        // the settings do not know are refused alike.
        if (!room.reactionSettings[type as 'heart']) throw new Refusal(403, { code: 'forbidden' });
        hosted.postToRoom(room.id, 'newReaction', { peerId, reactionType: type });
        return {};
      },

      /** The chat of the tab that asks opens the conversation. */
      'POST spaces/:spaceId/rooms/:roomId/chat/create-direct'(request) {
        const room = access.room(request);
        const own = calls.participantOf(personOf(request));
        if (own?.roomId !== room.id) throw new Refusal(403, { code: 'forbidden' });
        // Both sides must be in this room; the asker was checked just above.
        const second = participantIn(room, request.body.secondParticipantId);
        const id = hosted.chats.startDirect(room, [own, second], String(request.body.tabId));
        return { id: String(id) };
      },

      'POST spaces/:spaceId/rooms/:roomId/turn-off-devices'(request) {
        const room = access.roomModerator(request);
        // Closes tracks of the people named, whatever their role, unlike the two routes below,
        // which spare those who lead or speak.
        closeTracks(room, request.body.labels, (peerId) => request.body.peerIds.includes(peerId));
      },
      'POST spaces/:spaceId/rooms/:roomId/switch-off-devices'(request) {
        const room = access.roomModerator(request);
        // One kind can stand for several tracks: the shared screen gives its video and its audio.
        // An unknown kind adds none.
        const labels = (request.body.devicesTypes as MediaKind[]).flatMap((kind) => deviceLabels[kind] ?? []);
        closeTracks(room, labels, isOrdinary(room));
        // Permissions are left as they were, so this ends what is running without forbidding a new
        // start.
        hosted.postToRoom(room.id, 'switchOffParticipantsMedia', request.body);
      },
      'POST spaces/:spaceId/rooms/:roomId/restrict-devices'(request) {
        const room = access.roomModerator(request);
        const { labels } = request.body as { labels: TrackLabel[] };
        const isConcerned = isOrdinary(room);
        for (const member of calls.membersOf(room.id)) {
          if (isConcerned(member.id)) for (const label of labels) member.setPermission(label, false);
        }
        // Comes after the permissions, so the right to start these tracks is gone by the time they
        // are closed.
        closeTracks(room, labels, isConcerned);
        return {};
      },

      /** The chosen participant activates the link that it is told of. */
      'POST spaces/:spaceId/rooms/:roomId/temporary-roles'(request) {
        const room = access.roomModerator(request);
        const participant = participantIn(room, request.body.participantId);
        // A link of this type serves one call: it is left out of the list of links and is deleted
        // when somebody activates it.
        const link = createLink(room, { role: request.body.role, type: 'call' });
        const payload = { roomId: room.id, accessLinkId: link.id };
        hosted.postToParticipant(participant.id, 'participantTemporaryRoleAssignmentIntent', payload);
        return {};
      },
      'DELETE spaces/:spaceId/rooms/:roomId/temporary-roles/revoke'(request) {
        const room = access.roomModerator(request);
        takeRole(room, participantIn(room, request.query.get('participantId')));
      },
      'DELETE spaces/:spaceId/rooms/:roomId/temporary-roles/refuse-own'(request) {
        const room = access.room(request);
        const participant = calls.participantOf(personOf(request));
        // Somebody who has no place in this call can still give the role up; it is then taken
        // without an announcement.
        if (participant?.roomId === room.id) takeRole(room, participant);
        else calls.takeRole(room, personOf(request));
      },
      'DELETE spaces/:spaceId/rooms/:roomId/temporary-roles'(request) {
        const room = access.roomModerator(request);
        // Also what is only offered, and from those who have lost their place in the call and are on their way back.
        for (const link of calls.links.values()) {
          // Deleting from a map while going through it is allowed, and the remaining links are
          // still visited.
          if (link.roomId === room.id && link.type === 'call') calls.links.delete(link.id);
        }
        for (const participant of calls.participants.values()) {
          if (participant.roomId === room.id) takeRole(room, participant);
        }
      },

      'GET spaces/:spaceId/rooms/:roomId/access-link'(request) {
        const room = access.roomModerator(request);
        // Offers made within a call are not listed, as they are meant for one chosen participant.
        const isListed = (link: AccessLink) =>
          link.roomId === room.id && link.type !== 'call' && hasName(request.query.get('name'), link.name);
        return [...calls.links.values()].filter(isListed);
      },
      'POST spaces/:spaceId/rooms/:roomId/access-link': (request) =>
        createLink(access.roomModerator(request), request.body),
      'GET spaces/:spaceId/rooms/:roomId/access-link/:linkId': (request) => linkOf(request).link,
      'PATCH spaces/:spaceId/rooms/:roomId/access-link/:linkId'(request) {
        access.roomModerator(request);
        const { link } = linkOf(request);
        // Only the name and the role can change, not the id, the room or the type. The role is
        // checked before the assignment runs, so a bad one leaves the link as it was.
        return Object.assign(link, pick(request.body, ['name']), { role: roleOfLink(request.body.role ?? link.role) });
      },
      'DELETE spaces/:spaceId/rooms/:roomId/access-link/:linkId'(request) {
        access.roomModerator(request);
        const { room, link } = linkOf(request);
        calls.links.delete(link.id);
        // Everybody whose role came from this link loses it, including those who are not in the
        // call now; for them it is taken quietly.
        for (const [person, linkId] of linkedRoles) {
          if (linkId !== link.id) continue;
          linkedRoles.delete(person);
          const participant = calls.participantOf(person);
          if (participant?.roomId === room.id) takeRole(room, participant);
          else calls.takeRole(room, person);
        }
      },
      'PUT spaces/:spaceId/rooms/:roomId/access-link/:linkId'(request) {
        const { room, link } = linkOf(request);
        const person = personOf(request);
        const participant = calls.participantOf(person);
        const { participantId } = request.body;
        // The id is optional, but when given it must be the asker's own.
        if (participantId && participantId !== participant?.id) throw new Refusal(403, { code: 'forbidden' });

        // Stands before every change, so a person refused for having a higher role already neither
        // loses it nor uses up the link.
        access.refuseDowngrade(access.ownRoomRole(room, userIdOf(request)), link.role);
        calls.giveRole(room, person, link.role, link.type === 'call');
        // A later link replaces the earlier one, so deleting the earlier one no longer touches
        // this person's role.
        linkedRoles.set(person, link.id);
        // Only a permanent link can be activated again; the others are spent by the first person.
        if (link.type !== 'permanent') calls.links.delete(link.id);
        // A person may activate a link before joining. The role is then already kept for them, and
        // there is nobody to announce yet.
        if (participant?.roomId === room.id) announceRole(room, participant, link.role);
        return {};
      },
    }),
  };
};

/** No link gives more than these two. */
function roleOfLink(role: unknown): RoomRole {
  // A missing role is refused too, so a new link must name one; a change without a role passes the
  // link's present one.
  if (role !== RoomRole.Speaker && role !== RoomRole.CoModerator) throw new Refusal(400, { code: 'bad_request' });
  return role;
}

/**
 * The type demands an entry for each kind of media, so a new kind does not compile until its
 * tracks are named here.
 */
const deviceLabels: Record<MediaKind, TrackLabel[]> = {
  [MediaKind.Camera]: [TrackLabel.Camera],
  [MediaKind.Microphone]: [TrackLabel.Microphone],
  [MediaKind.SharedScreenMedia]: [TrackLabel.ScreenVideo, TrackLabel.ScreenAudio],
};
