/*
 * Splits a room's call into child rooms and starts and stops the session that sends people there.
 * A child is an ordinary hosted room that carries its parent's id, so the shared room map is
 * searched afresh whenever the children are needed. Each route first passes the moderator check,
 * which also yields the parent. Starting and stopping only store a status and post an event with
 * the groups; the clients do the moving. Adding and removing both count on the map keeping the
 * order of insertion.
 */
import { Access } from '../state/access.ts';
import type { Room } from '../state/hosted.ts';
import { Refusal, type CreateModule } from '../http/module.ts';
import { routeTable } from '../http/table.ts';

/** Rooms into which a call is split for a while. Participants go there and come back by themselves when they are told. */
export const breakoutRooms: CreateModule = (hosted) => {
  const access = new Access(hosted);
  const { breakoutSessions } = hosted.calls;

  const roomsOf = (parent: Room) => [...hosted.rooms.values()].filter(({ parentRoomId }) => parentRoomId === parent.id);
  const items = (parent: Room) =>
    roomsOf(parent).map(({ id, alias, name }) => ({
      id,
      alias,
      name,
      participants: hosted.calls.participantsIn(id).map((participant) => ({
        id: participant.id,
        name: participant.name,
        clientUniqueId: participant.clientUniqueId,
      })),
    }));

  const add = (parent: Room, namePrefix: string, from: number, amount: number) => {
    // The parent's id, alias and channel are left out so that no child is created with them. The
    // other settings carry over, and the values spread after them below win.
    const { id: _, alias: __, channelId: ___, ...settings } = parent;
    // Nobody there has a button to stop a recording.
    const own = { parentRoomId: parent.id, isAutoRecordingAllowed: false };
    // From 3 with an amount of 2 the names end in 3 and 4. An amount of 0 or less adds nothing,
    // which PUT relies on when it shrinks the list.
    for (let number = from; number < from + amount; number += 1) {
      hosted.addRoom({ ...settings, ...own, name: `${namePrefix}${number}` });
    }
  };

  return {
    routes: routeTable({
      'GET spaces/:spaceId/rooms/:roomId/breakout-rooms'(request) {
        const room = access.roomModerator(request);
        return { items: items(room), session: { status: breakoutSessions.get(room.id) ?? 'ready' } };
      },
      'POST spaces/:spaceId/rooms/:roomId/breakout-rooms'(request) {
        const room = access.roomModerator(request);
        const { namePrefix, amount, enumerationStartIdx = 1 } = request.body;
        const known = roomsOf(room).length;
        // The limit holds for the total: with 298 rooms known, 2 more pass and 3 are refused.
        if (!isAmount(known + amount)) throw new Refusal(400, { code: 'bad_request' });
        add(room, namePrefix, enumerationStartIdx, amount);
        return { items: items(room).slice(known) };
      },
      /** Fewer rooms: the last ones go. */
      'PUT spaces/:spaceId/rooms/:roomId/breakout-rooms'(request) {
        const room = access.roomModerator(request);
        const { amount } = request.body;
        if (!isAmount(amount)) throw new Refusal(400, { code: 'bad_request' });
        const rooms = roomsOf(room);
        // Of 5 rooms with an amount of 3, those at index 3 and 4 go. When the list grows this is
        // empty.
        const surplus = rooms.slice(amount);
        // All of them are checked before the first is deleted, so a refusal leaves the list
        // untouched.
        if (surplus.some(({ id }) => hosted.calls.membersOf(id).length)) {
          throw new Refusal(409, { code: 'conflict_request', message: 'Not allowed to delete room with active call' });
        }
        for (const { id } of surplus) hosted.rooms.delete(id);
        // 'Group 1' gives 'Group ', so new rooms continue the naming in use.
        const namePrefix = rooms[0]?.name.replace(/\d+$/, '') ?? 'Breakout Room ';
        add(room, namePrefix, rooms.length + 1, amount - rooms.length);
        return { items: items(room) };
      },
      'POST spaces/:spaceId/rooms/:roomId/breakout-rooms/session'(request) {
        const room = access.roomModerator(request);
        const groups = (request.body.groups as { roomId: string; participantIds: string[] }[]).flatMap(
          ({ roomId, participantIds }) => {
            // A group whose room is unknown or belongs to another parent is dropped, and the rest
            // still start.
            const target = hosted.rooms.get(roomId);
            return target?.parentRoomId === room.id
              ? [{ room: { id: target.id, alias: target.alias }, participantIds }]
              : [];
          },
        );
        breakoutSessions.set(room.id, 'started');
        hosted.postReliablyToRoom(room.id, 'breakoutRoomsSessionEvent', { action: 'start', groups });
        return {};
      },
      'DELETE spaces/:spaceId/rooms/:roomId/breakout-rooms/session'(request) {
        const room = access.roomModerator(request);
        breakoutSessions.set(room.id, 'stopped');
        const rooms = roomsOf(room);
        const groups = rooms.map(({ id, alias }) => ({
          room: { id, alias },
          participantIds: hosted.calls.participantsIn(id).map((participant) => participant.id),
        }));
        // People are now spread over the breakout rooms, so each of these is told as well as the
        // parent.
        for (const { id } of [room, ...rooms]) {
          hosted.postReliablyToRoom(id, 'breakoutRoomsSessionEvent', { action: 'stop', groups });
        }
      },
    }),
  };
};

const isAmount = (amount: unknown) => Number.isInteger(amount) && Number(amount) >= 1 && Number(amount) <= 300;
