import type { WebSocket } from 'ws';
import { signalingPath, type Notice, type Request, type Requests, type RequestName } from '#media-client/protocol.ts';
import type { AppData, PeerRole, TrackLabel } from '#media-client/types.ts';
import { isRecord } from '#shared/schemas.ts';
import { signJwt, verifyJwt } from '../state/jwt.ts';
import type { ServiceModule } from '../http/module.ts';
import { Channel, type Marks, type Member, withMarks } from './Channel.ts';
import { createMediaControl, Refusals } from './control.ts';
import { MediaRefusal } from './refusal.ts';

export interface MediaSignaling extends ServiceModule {
  /** The token that lets one participant into the media channel of one room, once it is known who that is. */
  createJoinToken(admission: Admission, lifetimeSeconds?: number): string;
  /** The channel of a room, with what the rest of the service may do in it. */
  channel(channelId: string): Channel;
}

export interface Admission {
  participantId: string;
  channelId: string;
  role: PeerRole;
  /** What the participant may publish. */
  producePermissions: TrackLabel[];
  /** Whether the participant may change what others publish. */
  isModerator: boolean;
  /** What the service says of the participant to everybody. */
  marks?: Marks;
}

const tokenType = 'media-join';
const tokenSeconds = 10 * 60;

/** A lost network closes no socket. Browsers answer pings by themselves, also for a page that sleeps. */
const pingMs = 4000;
const toleratedPings = 2;
/** How long a place is kept for a participant whose socket broke. A closed page gives it up at once. */
const graceMs = 10_000;
/** Close codes of a page that went away by itself, as opposed to a broken network. */
const goodbyes = new Set([1000, 1001, 1005]);

/** Says who is in a call and who wants whose tracks. Sound and pictures go straight from browser to browser. */
export function createMediaSignaling(): MediaSignaling {
  const channels = new Map<string, Channel>();
  const refusals = new Refusals();

  const channelOf = (id: string) => {
    const known = channels.get(id);
    if (known) return known;
    const fresh = new Channel();
    channels.set(id, fresh);
    return fresh;
  };

  function accept(socket: WebSocket) {
    let member: Member | undefined;
    let unansweredPings = 0;
    const heartbeat = setInterval(() => {
      if (unansweredPings === toleratedPings) return socket.terminate();
      unansweredPings += 1;
      socket.ping();
    }, pingMs);
    socket.on('pong', () => (unansweredPings = 0));

    socket.on('message', (data) => {
      const request = parse(String(data));
      if (!request) return socket.close(1008);
      try {
        const result = request.name === 'join' || request.name === 'resume' ? enter(request) : act(request);
        answer({ result });
      } catch (error) {
        if (!(error instanceof MediaRefusal)) console.error(`media ${request.name}`, error);
        answer({ error: { code: error instanceof MediaRefusal ? error.code : 'refused' } });
      }

      function answer(outcome: object) {
        socket.send(JSON.stringify({ answerTo: request!.id, ...outcome }));
        if (request!.name === 'leave') socket.close(1000);
      }
    });

    socket.on('close', (code) => {
      clearInterval(heartbeat);
      if (member?.socket !== socket) return;
      if (goodbyes.has(code)) member.leave();
      else member.wait(graceMs);
    });

    function enter(request: Extract<Request, { name: 'join' | 'resume' }>) {
      if (request.name === 'resume') {
        member = [...channels.values()].flatMap((channel) => channel.memberOfSession(request.body.session))[0];
        if (!member) throw new MediaRefusal('not_joined');
        member.resume(socket, request.body.heard);
        return member.channel.state();
      }
      const admission = readJoinToken(request.body.token);
      if (!admission) throw new MediaRefusal('unauthorized');
      checkAppData(request.body.appData);
      if (refusals.take('join', admission.participantId)) throw new MediaRefusal('refused');
      member?.leave();
      member = channelOf(admission.channelId).join(
        admission,
        withMarks(request.body.appData, admission.marks ?? {}),
        socket,
      );
      return {
        peerId: member.id,
        session: member.session,
        iceServers: [],
        server: { datacenterName: request.body.preferredDC ?? 'local', nodeId: 'local-1' },
        state: member.channel.state(),
      };
    }

    function act({ name, body }: Exclude<Request, { name: 'join' | 'resume' }>) {
      if (!member?.isPresent) throw new MediaRefusal('not_joined');
      if (name === 'subscribe' && refusals.take('subscribe', member.id)) throw new MediaRefusal('refused');
      if (name === 'changeConsumer' && body.layer !== undefined && refusals.take('layer', member.id)) {
        throw new MediaRefusal('refused');
      }
      return (handlers[name] as (member: Member, body: unknown) => unknown)(member, body);
    }
  }

  return {
    createJoinToken: ({ participantId, ...admission }, lifetimeSeconds = tokenSeconds) =>
      signJwt({ type: tokenType, sub: participantId, ...admission }, lifetimeSeconds),
    channel: channelOf,
    sockets: { [signalingPath]: accept },
    control: createMediaControl(channels, channelOf, refusals),
    close: () => {
      for (const channel of channels.values()) channel.close();
    },
  };
}

type Handlers = {
  [Name in Exclude<RequestName, 'join' | 'resume'>]: (member: Member, body: Requests[Name][0]) => Requests[Name][1];
};

const handlers: Handlers = {
  leave: (member) => member.leave(),
  alive: () => {},
  sync: (member) => member.channel.state(),
  updateAppData(member, { appData }) {
    checkAppData(appData);
    member.takeAppData(appData);
  },
  publish: (member, producer) => ({ producerId: member.publish(producer) }),
  unpublish: (member, { producerId }) => member.unpublish(producerId),
  // Not its label: the permission to publish was checked for that.
  changeProducer: (member, { producerId, paused, layers }) =>
    member.changeProducer(producerId, { ...(paused !== undefined && { paused }), ...(layers && { layers }) }),
  subscribe: (member, subscription) => member.channel.subscribe(member, subscription),
  unsubscribe: (member, { consumerId }) => member.channel.unsubscribe(member, consumerId),
  changeConsumer: (member, { consumerId, ...delivery }) => member.channel.changeConsumer(member, consumerId, delivery),
  setPermission(member, { peerId, label, isAllowed }) {
    if (!member.isModerator) throw new MediaRefusal('not_permitted');
    member.channel.find(peerId).setPermission(label, isAllowed);
  },
  confirmActivity: (member) => member.confirmActivity(),
  signal: (member, { to, visit, signal, number }) => {
    if (number <= member.lastSignalNumber) return;
    member.lastSignalNumber = number;
    const receiver = member.channel.members.get(to);
    if (receiver?.visit === visit) receiver.tell({ type: 'signal', from: member.id, signal } satisfies Notice);
  },
};

function checkAppData(appData: unknown) {
  if (!isAppData(appData)) throw new MediaRefusal('refused');
}

/** Everybody reads the name; what else is in the record is the clients' own business. */
export function isAppData(value: unknown): value is AppData {
  return isRecord(value) && (value.name === undefined || typeof value.name === 'string');
}

function readJoinToken(token: string): Admission | null {
  const claims = verifyJwt(token, tokenType);
  return claims && ({ ...claims, participantId: claims.sub } as unknown as Admission);
}

function parse(text: string): Request | null {
  try {
    const request = JSON.parse(text) as Request;
    const isKnown = request.name === 'join' || request.name === 'resume' || Object.hasOwn(handlers, request.name);
    return isKnown && typeof request.body === 'object' && request.body ? request : null;
  } catch {
    return null;
  }
}
