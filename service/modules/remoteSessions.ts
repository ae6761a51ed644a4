import { randomUUID } from 'node:crypto';
import { isRoomModeratorRole } from '#shared/roles.ts';
import { Access, personOf } from '../state/access.ts';
import { Refusal, type CreateModule, type ServiceRequest } from '../http/module.ts';
import { routeTable } from '../http/table.ts';

interface Session {
  roomId: string;
  /** Who takes control or draws. */
  guestId: string;
  /** Whose screen it is. */
  hostId: string;
  /** What is drawn on. */
  demonstrationId?: string;
  /** Once accepted: the channel on which only the two talk. */
  channel?: string;
}

/** Remote control of a screen and drawing on a demonstration: each step is told to the two whom it concerns. */
export const remoteSessions: CreateModule = (hosted) => {
  const access = new Access(hosted);
  const sessions = { remoteControl: new Set<Session>(), remoteDrawing: new Set<Session>() };
  type Kind = keyof typeof sessions;

  /** The caller, who must be in the call and among those who may act in the session. */
  const callerIn = (request: ServiceRequest, ...allowed: unknown[]) => {
    const room = access.room(request);
    const caller = hosted.calls.participantOf(personOf(request));
    if (caller?.roomId !== room.id || !allowed.includes(caller.id)) throw new Refusal(403, { code: 'forbidden' });
    return caller;
  };

  /** The caller's own id, if they may moderate the call. */
  const moderatorIn = (request: ServiceRequest) => {
    const isModerator = isRoomModeratorRole(access.roomRole(access.room(request), request));
    return isModerator ? hosted.calls.participantOf(personOf(request))?.id : undefined;
  };

  const close = (kind: Kind, session: Session) => {
    sessions[kind].delete(session);
    if (session.channel) hosted.realtime.closeChannel(session.channel);
  };

  const isHere = (id: string, roomId: string) => hosted.calls.participants.get(id)?.roomId === roomId;

  const find = (kind: Kind, isWanted: (session: Session) => boolean) => {
    // Whoever leaves the call ends their sessions without a word.
    for (const session of sessions[kind]) {
      const { guestId, hostId, roomId } = session;
      if (!isHere(guestId, roomId) || !isHere(hostId, roomId)) close(kind, session);
    }
    return [...sessions[kind]].filter(isWanted);
  };

  const tell = (ids: string[], event: string, payload: object) => {
    for (const id of ids) hosted.postToParticipant(id, event, payload);
  };

  const steps = (kind: Kind, pairOf: (body: Record<string, string>) => [guestId: string, hostId: string]) => {
    const pairIn = (request: ServiceRequest) => {
      const [guestId, hostId] = pairOf(request.body);
      const { demonstrationId } = request.body;
      const isMeant = (session: Session) =>
        session.guestId === guestId && session.hostId === hostId && session.demonstrationId === demonstrationId;
      return { guestId, hostId, demonstrationId, session: find(kind, isMeant).at(0) };
    };
    return {
      request(request: ServiceRequest) {
        const { guestId, hostId, demonstrationId, session } = pairIn(request);
        const { roomId } = callerIn(request, guestId);
        if (hosted.calls.participants.get(hostId)?.roomId !== roomId) throw notFound();
        if (!session) sessions[kind].add({ roomId, guestId, hostId, demonstrationId });
        tell([hostId], `${kind}Requested`, request.body);
        return {};
      },
      /** Also without a request: whoever shares hands it over. */
      accept(request: ServiceRequest) {
        const { guestId, hostId, demonstrationId, session } = pairIn(request);
        const { roomId } = callerIn(request, hostId);
        if (hosted.calls.participants.get(guestId)?.roomId !== roomId) throw notFound();
        const accepted: Session = session ?? { roomId, guestId, hostId, demonstrationId };
        accepted.channel ??= `p2p:${randomUUID()}`;
        sessions[kind].add(accepted);
        hosted.realtime.openChannel(accepted.channel, [guestId, hostId]);
        tell([guestId, hostId], `${kind}Accepted`, { ...request.body, p2pChannel: accepted.channel });
        return {};
      },
      reject(request: ServiceRequest) {
        const { guestId, hostId, session } = pairIn(request);
        callerIn(request, hostId);
        if (session) close(kind, session);
        tell([guestId], `${kind}Rejected`, request.body);
        return {};
      },
    };
  };

  const finish = (kind: Kind, request: ServiceRequest, isWanted: (session: Session) => boolean) => {
    // One may still be asking while another was given control.
    const room = access.room(request);
    const found = find(kind, (session) => session.roomId === room.id && isWanted(session));
    if (found.length === 0) throw notFound();
    const { id: callerId } = callerIn(request, ...found.flatMap(partiesOf), moderatorIn(request));
    const isParty = found.some((each) => partiesOf(each).includes(callerId));
    // A moderator ends what goes on between others, not what somebody only asks for.
    for (const session of found.filter((each) => (isParty ? partiesOf(each).includes(callerId) : each.channel))) {
      close(kind, session);
      // The news would end the control that the one who shares has given to another.
      const isHostTold = callerId === session.hostId || session.channel || found.length === 1;
      const told = isHostTold ? partiesOf(session) : [session.guestId];
      tell(told, `${kind}Finish`, kind === 'remoteDrawing' ? request.body : {});
    }
    return {};
  };

  const control = steps('remoteControl', ({ controllerId, controlledId }) => [controllerId!, controlledId!]);
  const drawing = steps('remoteDrawing', ({ drawerId, hostId }) => [drawerId!, hostId!]);
  const place = 'POST spaces/:spaceId/rooms/:roomId';

  return {
    routes: routeTable({
      [`${place}/remote-control/request`]: control.request,
      [`${place}/remote-control/accept`]: control.accept,
      [`${place}/remote-control/reject`]: control.reject,
      [`${place}/remote-control/finish`]: (request) =>
        finish('remoteControl', request, ({ guestId, hostId }) =>
          [guestId, hostId].includes(request.body.participantId),
        ),
      [`${place}/remote-drawing/request`]: drawing.request,
      [`${place}/remote-drawing/accept`]: drawing.accept,
      [`${place}/remote-drawing/reject`]: drawing.reject,
      [`${place}/remote-drawing/finish`]: (request) =>
        finish(
          'remoteDrawing',
          request,
          ({ guestId, hostId, demonstrationId }) =>
            guestId === request.body.drawerId &&
            hostId === request.body.hostId &&
            demonstrationId === request.body.demonstrationId,
        ),
    }),
  };
};

const partiesOf = ({ guestId, hostId }: Session) => [guestId, hostId];

const notFound = () => new Refusal(404, { code: 'not_found', message: 'Participant not found' });
