/*
 * Holds the shared content of a running call on its Call object and posts it to the room after
 * each change. A route first gets its call through a guard, which answers 403 or 404 before
 * anything is altered, so nothing here works without a call. It then puts a new list or value on
 * the call and posts the full result, not the difference, so a client can simply replace what it
 * shows. Demonstrations are open to more people than announcements, while pins and grid settings
 * need a moderator.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { TrackLabel } from '#shared/media.ts';
import { isRoomPresenterRole } from '#shared/roles.ts';
import { Access, personOf, userIdOf } from '../state/access.ts';
import type { Call } from '../state/calls.ts';
import type { Room } from '../state/hosted.ts';
import { Refusal, sessionOf, type CreateModule, type ServiceRequest } from '../http/module.ts';
import { routeTable } from '../http/table.ts';

/** What everybody in a call sees alike: announcements, demonstrations, pinned tiles and the settings of the grid. */
export const callContent: CreateModule = (hosted) => {
  const access = new Access(hosted);

  const callOf = (room: Room): Call => {
    const call = hosted.calls.of(room.id);
    if (!call) throw new Refusal(404, { code: 'not_found' });
    return call;
  };

  const participantOf = (request: ServiceRequest) => {
    const session = sessionOf(request);
    const room = access.room(request);
    // Being in some call is not enough: somebody who is now in a breakout room is refused at the
    // parent's address. Without a participant the left side is undefined and differs from the
    // room's id.
    if (hosted.calls.participantOf(personOf(request))?.roomId !== room.id)
      throw new Refusal(403, { code: 'forbidden' });
    // This id is stored as startedUserId and compared again on stop, so both routes must derive it
    // in the same way.
    return { room, call: callOf(room), userId: session.audience === 'user' ? session.subject : session.groupId };
  };

  /** Whether somebody was given the right to show something, or has it anyway. */
  const mayShareScreen = (room: Room, person: string): boolean => {
    const id = hosted.calls.participantOf(person)?.id;
    // The permission sits on the media member, not on the participant. Who has no member in this
    // room gets false.
    const member = hosted.calls.membersOf(room.id).find((one) => one.id === id);
    return member?.state().permissions.includes(TrackLabel.ScreenVideo) ?? false;
  };

  /** Demonstrations are for those who lead or speak, for all where the room lets them, and for who may share a screen. */
  const demonstratorOf = (request: ServiceRequest) => {
    const participant = participantOf(request);
    const { room } = participant;
    const isAllowed = room.isScreenMediaPublishingAllowed || isRoomPresenterRole(access.roomRole(room, request));
    // The permission of the single person is looked up only when neither the room's setting nor
    // the role allows it.
    if (!isAllowed && !mayShareScreen(room, personOf(request))) throw new Refusal(403, { code: 'forbidden' });
    return participant;
  };

  /** The call to which those who lead or speak announce something. */
  const announcedCall = (request: ServiceRequest) => {
    const room = access.room(request);
    sessionOf(request);
    if (!isRoomPresenterRole(access.roomRole(room, request))) throw new Refusal(403, { code: 'forbidden' });
    return callOf(room);
  };

  const postAnnouncements = ({ roomId, announcements }: Call) =>
    hosted.postToRoom(roomId, 'announcementsUpdated', { activeAnnouncements: announcements });

  return {
    routes: routeTable({
      'POST spaces/:spaceId/rooms/:roomId/calls/announcements'(request) {
        const call = announcedCall(request);
        const userId = userIdOf(request) ?? sessionOf(request).groupId;
        const createdAt = new Date().toISOString();
        // The body is spread first, so a userId or createdAt sent along is overwritten, while its
        // id is kept.
        const announcement = { ...request.body, id: request.body.id ?? randomUUID(), userId, createdAt };
        // An id that is already there replaces the old announcement and moves to the end: a, b
        // with a new a becomes b, a.
        call.announcements = [...call.announcements.filter(({ id }) => id !== announcement.id), announcement];
        postAnnouncements(call);
        return announcement;
      },
      'DELETE spaces/:spaceId/rooms/:roomId/calls/announcements/:id'(request) {
        const call = announcedCall(request);
        const left = call.announcements.filter(({ id }) => id !== request.params.id);
        // An equal length means that no announcement had this id.
        if (left.length === call.announcements.length) throw new Refusal(404, { code: 'not_found' });
        call.announcements = left;
        postAnnouncements(call);
      },

      'POST spaces/:spaceId/rooms/:roomId/demonstrations/:kind/start'(request) {
        const { room, call, userId } = demonstratorOf(request);
        const { kind = '' } = request.params;
        if (!kinds.has(kind)) throw new Refusal(404, { code: 'not_found' });
        const id = randomUUID();
        // The first eight characters of a UUID are the hex digits before its first hyphen, so they
        // fit into a link as they are.
        const streamId = id.slice(0, 8);
        const stream = { embedAlias: streamId, playLink: `${request.origin}/play/${streamId}`, streamId };
        // A broadcast gets the links made here, whatever meta the request holds; the other kinds
        // keep what was sent.
        const meta = kind === 'broadcast' ? stream : request.body.meta;

        call.demonstrations = [...call.demonstrations, { id, type: kind, meta, startedUserId: userId }];
        const payload = { startedDemonstrationId: id, allDemonstrations: call.demonstrations };
        hosted.postToRoom(room.id, 'demonstrationsUpdated', payload);
        if (kind !== 'broadcast') return { startedDemonstrationId: id };
        // Twelve bytes give 24 hex digits. The key is only in the answer to the one who started,
        // because meta goes to the whole room.
        const streamKey = randomBytes(12).toString('hex');
        return { startedDemonstrationId: id, privateMeta: { rtmpLink: 'rtmp://localhost/live', streamKey } };
      },
      'DELETE spaces/:spaceId/rooms/:roomId/demonstrations/:kind/stop/:id'(request) {
        // Whoever has lost the right ends what they began with it.
        const { room, call, userId } = participantOf(request);
        const stopped = call.demonstrations.find(({ id }) => id === request.params.id);
        if (!stopped) throw new Refusal(404, { code: 'not_found' });
        // For somebody else's demonstration the moderator check is called just for its refusal;
        // its result is not needed.
        if (stopped.startedUserId !== userId) access.roomModerator(request);

        call.demonstrations = call.demonstrations.filter((one) => one !== stopped);
        const payload = { stoppedDemonstrationId: stopped.id, allDemonstrations: call.demonstrations };
        hosted.postToRoom(room.id, 'demonstrationsUpdated', payload);
      },

      'POST spaces/:spaceId/rooms/:roomId/calls/pins'(request) {
        const room = access.roomModerator(request);
        const call = callOf(room);
        const { pins, replace } = request.body as { pins: Pin[]; replace: boolean };
        const pinned = new Set(pins.map(tileOf));
        // With x and y pinned, sending x gives y, x, so a tile is not listed twice because of an
        // older pin. With replace the older ones all go.
        call.pins = [...(replace ? [] : call.pins.filter((pin) => !pinned.has(tileOf(pin as Pin)))), ...pins];
        postPins(call, request);
        return {};
      },
      'DELETE spaces/:spaceId/rooms/:roomId/calls/pins'(request) {
        const call = callOf(access.roomModerator(request));
        // The prefix also catches names with brackets or an index, such as pinsIds[] or
        // pinsIds[0].
        const removed = new Set([...request.query].filter(([name]) => name.startsWith('pinsIds')).map(([, id]) => id));
        // Either id will do. If a target is pinned in slots A and B, A removes one pin and the
        // target's id removes both.
        call.pins = call.pins.filter((pin) => !removed.has(tileOf(pin as Pin)) && !removed.has((pin as Pin).targetId));
        postPins(call, request);
      },
      'PUT spaces/:spaceId/rooms/:roomId/calls/view-settings'(request) {
        const room = access.roomModerator(request);
        const call = callOf(room);
        const { viewSettings, participantId } = request.body;
        call.viewSettings = viewSettings;
        call.viewSettingsMeta = { updatedBy: { participantId } };
        const payload = { viewSettings, viewSettingsMeta: call.viewSettingsMeta };
        hosted.postToRoom(room.id, 'viewSettingsUpdatedInCall', payload);
        return {};
      },
    }),
  };

  // As a function declaration it is hoisted, so the routes above can use it although it stands
  // after the return. Call it after the new pins are assigned, since it reads them from the call.
  function postPins({ roomId, pins }: Call, request: ServiceRequest) {
    hosted.postToRoom(roomId, 'pinsUpdatedInCall', { pins, userId: sessionOf(request).subject });
  }
};

const kinds = new Set(['broadcast', 'miro', 'microboard', 'embedded']);

interface Pin extends Record<string, unknown> {
  targetId: string;
  meta?: { slotId?: string };
}

/**
 * One target may fill several slots, so the slot names the tile where there is one, and the
 * target's id only where there is none.
 */
const tileOf = ({ targetId, meta }: Pin) => meta?.slotId ?? targetId;
