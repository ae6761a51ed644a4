/*
 * Lets visitors ask to come into a room and moderators admit or decline them, over realtime
 * channels. Joining gives a visitor a wait id and a token for two channels: the room's lobby,
 * whose presence shows who waits, and one of their own, where the decision arrives. Accepting or
 * declining looks waits up in the lobby's presence, then goes through tell, which keeps the
 * decision and publishes it. Who is admitted receives a ticket with it, and verify-ticket checks
 * such tickets. Wait ids and decisions are held in memory, so they last as long as this module's
 * instance.
 */
import { randomUUID } from 'node:crypto';
import { Access, personOf } from '../state/access.ts';
import type { Room } from '../state/hosted.ts';
import { Refusal, sessionOf, type CreateModule } from '../http/module.ts';
import { isEmail, routeTable } from '../http/table.ts';
import { createTicket, readTicket } from '../state/tickets.ts';

/** People who wait to be let in, and the moderators' decisions. */
export const waitingRoom: CreateModule = (hosted) => {
  const access = new Access(hosted);
  const waitIds = new Map<string, string>();

  /** By the channel of the wait. Who was out of reach just then hears it when the line is back. */
  const decisions = new Map<string, object>();
  hosted.realtime.onSubscribed((channel) => {
    const decision = decisions.get(channel);
    if (decision) hosted.realtime.publish(channel, decision);
  });
  const tell = (waitId: string, event: string, payload: object = {}) => {
    const decision = { event, payload: { waitId, ...payload } };
    // One decision is kept per wait: a decline after an accept replaces it, and a late subscriber
    // hears just the decline.
    decisions.set(waitingChannel(waitId), decision);
    hosted.realtime.publish(waitingChannel(waitId), decision);
  };
  const admit = (room: Room, waitId: string) =>
    tell(waitId, 'waitroomJoinRoom', {
      callId: hosted.calls.of(room.id)?.id,
      ticket: createTicket(hosted, room.id, waitId),
    });
  const decline = (_room: Room, waitId: string) => tell(waitId, 'waitroomExitWait');

  /** Moderators are on the channel too; only those who wait have a record for a user. */
  const waitingIn = (room: Room) =>
    Object.values(hosted.realtime.presence(lobbyChannel(room.id))).flatMap(({ user }) => readWaitId(user) ?? []);

  // Makes a pair of route handlers from admit or decline. Decline accepts a room it doesn't use so
  // that both fit here.
  const decide = (decision: typeof admit) => ({
    one: (request: Parameters<Access['roomModerator']>[0]) => {
      const room = access.roomModerator(request);
      const { waitId = '' } = request.params;
      // The channel of a wait doesn't name its room, so this check is what keeps a moderator to
      // the waits of their own room.
      if (!waitingIn(room).includes(waitId)) throw new Refusal(404, { code: 'participant_not_found' });
      decision(room, waitId);
    },
    all: (request: Parameters<Access['roomModerator']>[0]) => {
      const room = access.roomModerator(request);
      for (const waitId of waitingIn(room)) decision(room, waitId);
    },
  });

  return {
    routes: routeTable({
      /** Asked again, it renews the token of the same wait. */
      'POST spaces/:spaceId/rooms/:roomId/waitroom/join'(request) {
        const room = access.room(request);
        access.visitor(room, request);
        const { name, email } = request.body;
        const isSound = typeof name === 'string' && name && (!email || (typeof email === 'string' && isEmail(email)));
        if (!isSound) throw new Refusal(400, { code: 'bad_request' });

        // The room is part of the key: one person who asks at two rooms has two separate waits.
        const key = `${room.id} ${personOf(request)}`;
        const waitId = waitIds.get(key) ?? randomUUID();
        waitIds.set(key, waitId);
        // Without this, somebody who was declined and asks again would be sent the old decision as
        // soon as they subscribe.
        decisions.delete(waitingChannel(waitId));
        const user = JSON.stringify({ waitId, name, email });
        const channels = [lobbyChannel(room.id), waitingChannel(waitId)];
        return { token: hosted.realtime.connectionToken({ user, channels }) };
      },
      'POST spaces/:spaceId/rooms/:roomId/waitroom/verify-ticket'(request) {
        sessionOf(request);
        const isValid = readTicket(hosted, access.room(request).id, request.body.ticket);
        if (!isValid) throw new Refusal(403, { code: 'waitroom_invalid_ticket' });
        return {};
      },
      'POST spaces/:spaceId/rooms/:roomId/waitroom/track-token'(request) {
        const room = access.roomModerator(request);
        const participant = hosted.calls.participantOf(personOf(request));
        if (!participant) throw new Refusal(404, { code: 'participant_not_found' });
        // The token is made out to the moderator's participant id, so a moderator who isn't a
        // participant gets the 404 above.
        return { token: hosted.realtime.subscriptionToken(participant.id, lobbyChannel(room.id)) };
      },
      'GET spaces/:spaceId/rooms/:roomId/waitroom/presence'(request) {
        const room = access.roomModerator(request);
        const everybody = Object.entries(hosted.realtime.presence(lobbyChannel(room.id)));
        return { presence: Object.fromEntries(everybody.filter(([, { user }]) => readWaitId(user))) };
      },
      'PUT spaces/:spaceId/rooms/:roomId/waitroom/accept': decide(admit).all,
      'PUT spaces/:spaceId/rooms/:roomId/waitroom/accept/:waitId': decide(admit).one,
      'PUT spaces/:spaceId/rooms/:roomId/waitroom/decline': decide(decline).all,
      'PUT spaces/:spaceId/rooms/:roomId/waitroom/decline/:waitId': decide(decline).one,
    }),
  };
};

const lobbyChannel = (roomId: string) => `waitroom:${roomId}`;
const waitingChannel = (waitId: string) => `waiting:${waitId}`;

function readWaitId(user: string): string | undefined {
  // Text such as {"waitId":"a1","name":"Ann"} gives a1. Users whose text doesn't start with a
  // brace give undefined without being parsed, and callers leave them out.
  return user.startsWith('{') ? JSON.parse(user).waitId : undefined;
}
