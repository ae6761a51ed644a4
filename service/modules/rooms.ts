/*
 * Lists, creates, changes and deletes the rooms of a space, and describes a room to whoever opens
 * its alias. Routes first settle the caller's rights through `access`, then work on the shared map
 * of rooms. Both routes that change a room go through `update`, which also corrects the publishing
 * rights of people in the call and sends out the news. Answers add the caller's own role, which
 * news to the whole room leaves out.
 */
import type { TrackLabel } from '#shared/media.ts';
import { RoomType, WaitingRoomAudience } from '#shared/rooms.ts';
import { Access } from '../state/access.ts';
import type { Room } from '../state/hosted.ts';
import { mediaRightsOf } from '../state/mediaRights.ts';
import { Refusal, type CreateModule, type ServiceRequest } from '../http/module.ts';
import { planOfSpace } from '../state/plans.ts';
import { describeActiveRecord } from '../state/recording.ts';
import { hasName, pageOf, pick, routeTable } from '../http/table.ts';

/** The rooms of a space: listed, made, changed, deleted, and read by whoever opens their address. */
export const rooms: CreateModule = (hosted) => {
  const access = new Access(hosted);

  const record = (room: Room, request: ServiceRequest) => ({
    ...shared(room),
    roleInRoom: access.roomRole(room, request),
  });

  // This goes to everybody in the room, so nothing that depends on the reader belongs here. Only a
  // lesson that isn't itself a breakout room can have breakout rooms.
  const shared = (room: Room) => ({
    ...room,
    breakoutRooms: {
      status: room.type === RoomType.Lesson && !room.parentRoomId ? 'enabled' : 'disabled',
      session: { status: hosted.calls.breakoutSessions.get(room.id) ?? 'ready' },
    },
  });

  const byAlias = (request: ServiceRequest) => {
    const room = hosted.roomByAlias(request.params.alias!);
    if (!room) throw new Refusal(404, { code: 'room_not_found' });
    access.visitor(room, request);
    return room;
  };

  // A room with a parent is a breakout room and appears neither in the list nor in the counts.
  const mainRooms = (spaceId: string) =>
    [...hosted.rooms.values()].filter((room) => room.spaceId === spaceId && !room.parentRoomId);

  /** Empty before the first one. */
  const lastCallAt = ({ id }: Room) =>
    (hosted.calls.of(id) ?? hosted.calls.past.findLast(({ roomId }) => roomId === id))?.startedAt ?? '';

  /** What a moderator let or forbade one person stays, unless the rule for all has changed. */
  const applyPublishingRights = (before: Room, room: Room) => {
    for (const member of hosted.calls.membersOf(room.id)) {
      const participant = hosted.calls.participants.get(member.id);
      if (!participant) continue;
      const role = access.participantRole(room, participant);
      const had = mediaRightsOf(before, role).producePermissions;
      const has = mediaRightsOf(room, role).producePermissions;
      // A label is changed if the rule for this role gives it on one side only. With A and B
      // before, and B and C now, A and C are changed.
      const isChanged = (label: TrackLabel) => had.includes(label) !== has.includes(label);
      if (![...had, ...has].some(isChanged)) continue;
      const kept = member.state().permissions.filter((label) => !isChanged(label));
      // In that example a member who holds only A loses it and gets C. B stays forbidden, because
      // the rule for it is the same as before.
      member.setPermissions([...kept, ...has.filter(isChanged)]);
    }
  };

  const update = (room: Room, change: Partial<Room>) => {
    // The room is changed in place, so without this copy the old and new rights would always be
    // equal.
    const before = { ...room };
    Object.assign(room, change);
    applyPublishingRights(before, room);
    hosted.postToRoom(room.id, 'roomUpdated', { room: shared(room) });
    const { All } = WaitingRoomAudience;
    // The waiting room hears of it only when its audience stops being everybody. The message
    // carries no details of the room.
    if (before.waitingRoomAudience !== All || room.waitingRoomAudience === All) return;
    hosted.realtime.publish(`waitroom:${room.id}`, { event: 'roomUpdated', payload: {} });
  };

  return {
    routes: routeTable({
      'GET spaces/room-by-alias/:alias': (request) => record(byAlias(request), request),
      'GET spaces/room-join-data/:alias'(request) {
        const room = byAlias(request);
        return {
          room: record(room, request),
          planData: planOfSpace(hosted, room.spaceId),
          activeRecord: describeActiveRecord(hosted, room.id),
          chatToken: room.spaceId,
        };
      },
      'GET spaces/:spaceId/rooms'(request) {
        const all = mainRooms(access.memberOf(request).id);
        const { query } = request;
        const wanted = all.filter(
          (room) =>
            hasName(query.get('name'), room.name) &&
            (!query.get('type') || query.get('type') === room.type) &&
            query.get('isFavorite') !== 'true',
        );
        // Rooms are held in the order of their making. Who asks for no order gets the newest first.
        if (query.get('sort') === 'name') wanted.sort((a, b) => a.name.localeCompare(b.name));
        // A room without calls has an empty date, so it comes first in ascending order and last in
        // descending.
        if (query.get('sort') === 'lastCallAt') wanted.sort((a, b) => lastCallAt(a).localeCompare(lastCallAt(b)));
        // Without `sort` the list is turned whatever `order` says. The filter made a new array, so
        // the stored rooms keep their order.
        if (query.get('order') === 'desc' || !query.get('sort')) wanted.reverse();
        const page = pageOf(wanted, query);
        // The counts cover the whole space, not only the rooms that match the filter. Where both
        // hold the same key, the page's value wins.
        return { ...count(all), ...page, items: page.items.map((room) => record(room, request)) };
      },
      'GET spaces/:spaceId/rooms/count': (request) => count(mainRooms(access.memberOf(request).id)),
      'POST spaces/:spaceId/rooms'(request) {
        const { id: spaceId } = access.spaceAdmin(request);
        const { name, type } = request.body;
        if (!String(name ?? '').trim() || !roomTypes.has(type)) throw new Refusal(400, { code: 'bad_request' });
        // The checked name and type come after the picked settings, and the space comes from the
        // access check, not from the body.
        return record(hosted.addRoom({ ...pick(request.body, settings), name, type, spaceId }), request);
      },
      'GET spaces/:spaceId/rooms/:roomId'(request) {
        const room = access.room(request);
        access.visitor(room, request);
        return record(room, request);
      },
      'PUT spaces/:spaceId/rooms/:roomId'(request) {
        const room = access.roomAdmin(request);
        update(room, pick(request.body, settings));
        return record(room, request);
      },
      'PUT spaces/:spaceId/rooms/:roomId/join-settings/fields'(request) {
        const room = access.roomAdmin(request);
        // The fields of the join form aren't among `settings`, so the general change of a room
        // can't touch them.
        update(room, { joinSettings: { fields: request.body.fields } });
        return record(room, request);
      },
      'DELETE spaces/:spaceId/rooms/:roomId'(request) {
        // A moderator may delete a breakout room, while a main room takes an administrator.
        const isBreakoutRoom = Boolean(access.room(request).parentRoomId);
        const room = isBreakoutRoom ? access.roomModerator(request) : access.roomAdmin(request);
        // A main room takes its breakout rooms with it: with two of them, three rooms go. A
        // breakout room goes alone.
        const deleted = [...hosted.rooms.values()].filter(({ id, parentRoomId }) =>
          [id, parentRoomId].includes(room.id),
        );
        // One person in any of these rooms is enough to keep them all, since the check comes
        // before the first deletion.
        if (deleted.some(({ id }) => hosted.calls.membersOf(id).length)) {
          throw new Refusal(409, { code: 'conflict_request', message: 'Not allowed to delete room with active call' });
        }
        for (const { id } of deleted) hosted.rooms.delete(id);
      },
    }),
  };
};

const roomTypes = new Set<unknown>(Object.values(RoomType));

/**
 * The only fields that a request body can set through `pick`. Id, alias, space and parent are left
 * out on purpose of this list, so a client can't move a room.
 */
const settings = [
  'name',
  'isPublic',
  'waitingRoomAudience',
  'redirectUrl',
  'isScreensharingAllowed',
  'isChatAllowed',
  'isAutoRecordingAllowed',
  'isMicrophonePublishingAllowed',
  'isCameraPublishingAllowed',
  'isScreenMediaPublishingAllowed',
  'isCustomMediaPublishingAllowed',
  'isAvatarsAllowed',
  'isSelfRenamingAllowed',
  'isHandRaisingAllowed',
  'isRemoteDrawingAllowed',
  'notificationSettings',
  'reactionSettings',
  'participantsCounterSettings',
] as const satisfies (keyof Room)[];

/**
 * Whatever isn't a webinar counts as a conference: five rooms with two webinars give three.
 */
function count(all: Room[]) {
  const webinars = all.filter(({ type }) => type === RoomType.Webinar).length;
  return { total: all.length, favorites: 0, webinars, conferences: all.length - webinars };
}
